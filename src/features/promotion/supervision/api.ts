/** Case supervisions, which are sold as group buys. */
import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { SupervisionEnrolmentRecord } from '@/features/courses/sponsoring/DataListEnrolmentAttendance.vue'
import type { ZoneRow } from '@/features/promotion/zones/api'

/** A course that a buyer may pick: its `id` is sent as `log_id`. */
export interface SupervisionCourseChoice {
  id: Numeric
  name: string
}

export interface SupervisionGroup {
  topimg?: string
  /** 1 open, 2 ended */
  status?: Numeric
  /** Until when places are sold, and when it first meets: Unix seconds. */
  countdown?: Numeric
  opentime?: Numeric
  /** Where this holds anything, `images` are shown. */
  image?: string
  images?: string[]
  /** 1: the viewer has a place. */
  have?: Numeric
  head_img?: string
  title?: string
  name?: string
  /** In fen. A gift costs the second. */
  price?: Numeric
  original_price?: Numeric
  /** How full it is, in per cent. */
  radio?: Numeric
  /** The rules. */
  info?: string
  record?: SupervisionCourseChoice[]
  share?: { title?: string; img?: string }
  /** 2 and 3: the courses to pick from depend on who takes the place. */
  type?: Numeric
}

/** `from_id`: who has shared it. */
export const supervisionGroup = main<{ id: Numeric; from_id: Numeric }, { data: SupervisionGroup }>('/SuperviseGroup/GroupInfo')
export const groupEnrolments = main<PageFields & { sid: Numeric }, { data: SupervisionEnrolmentRecord[]; count: Numeric }>(
  '/SuperviseGroup/GroupHaveList',
)

/** What the member with that phone can pick. */
export const recipientChoices = main<{ id: Numeric; mobile: string }, { data: SupervisionCourseChoice[] }>(
  '/SuperviseGroup/getGroupRecord',
)
/** With a `mobile` it is a gift. The price is in fen. */
export const orderPlace = main<
  { sid: Numeric; from_id: Numeric; mobile: string; log_id: Numeric },
  { sn: string; price: Numeric }
>('/SuperviseGroup/GroupBuy')

export interface SupervisionGroupKind {
  name: string
  /** 0: all. */
  type: Numeric
}
export const groupKinds = main<void, { data: SupervisionGroupKind[] }>('/SuperviseGroup/groupType')

type GroupList = { data: ZoneRow[]; count: Numeric }
type GroupQuery = PageFields & { keywords: string; type?: Numeric }
/** The groups in which the member has a place, and those that they run. */
export const myGroups = main<GroupQuery, GroupList>('/SuperviseGroup/myGroup')
export const allGroups = main<GroupQuery, GroupList>('/SuperviseGroup/allGroupList')

/** Moves the place `id` to the group `new_id`; with an `fxtype` it stays, and that further course is taken. */
export const transferPlace = main<{ id: Numeric; new_id: Numeric; fxtype: Numeric }>('/SuperviseGroup/transferClass', {
  once: 'untilHeard',
})
export const markAttended = main<{ id: Numeric }>('/SuperviseGroup/joinGroup')
