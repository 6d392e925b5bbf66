import { main, mirror, type Numeric, type PageFields } from '@/core/endpoints'
import type { ProfileEdit } from './profileFields'

interface InGroup {
  group_id: string
}

/** `person` "1" shows it on the owner's page, "2" doesn't. `number` is its id. */
export const createGroup = mirror<{ Name: string; FaceUrl: string; maxMemberNum: number; person: '1' | '2' }, { number: string }>(
  '/api/addGroupListData',
  { once: 'untilHeard' },
)
/** One field at a time. */
export const editGroup = mirror<InGroup & ProfileEdit>('/api/editGroupListData')
export const dissolveGroup = mirror<InGroup>('/api/delGroupListData', { once: 'untilHeard' })

export const Qun = { joined: 1, notJoined: 3 } as const

export interface UserRow {
  member_id: Numeric
  nickname: string
  head_img: string
  /** 0: the caller doesn't follow them. */
  is_gzh?: Numeric
  /** 0: not in the group that was asked about. */
  is_into?: Numeric
}

/** `member_id` is the owner's, `number` the group's id. */
export interface GroupRow extends UserRow {
  number: string
  qun: Numeric
  /** 1: the caller has asked to join. */
  waits?: Numeric
}

export interface GroupLists {
  my_chat: GroupRow[]
  add_chat: GroupRow[]
  wei_chat: GroupRow[]
}

type Search = InGroup & PageFields & { keywords: string }
type Found = GroupLists & { data: UserRow[]; count: Numeric }

/** The caller's mutual followers, and groups. */
export const contacts = mirror<Search, Found>('/api/getEachOther')
export const searchContacts = mirror<Search, Found>('/api/searchUserData')

/** Tells the mirror of those whom messaging has let in. */
export const membersEntered = mirror<InGroup & { stuff_id: Numeric | string[] }>('/api/intoGroupListDataUser')
export const removeMember = mirror<InGroup & { member_id: Numeric }>('/api/kickGroupPart')
export const leaveGroup = mirror<InGroup>('/api/exitGroupPart', { once: 'untilHeard' })

/** One field at a time. `gnickname` is the name card; `is_call` 1 notifies of new messages, 2 doesn't. */
export const editMember = mirror<
  InGroup & { member_id: Numeric; Role?: 'Admin' | 'Member'; gnickname?: string; is_call?: 1 | 2 }
>('/api/editGroupPerson')

export const recordTip = mirror<InGroup & { MsgContent: string }>('/api/sayMsgGroupRecord')
/** Records the tip for several who were invited at once; the mirror writes its text. */
export const recordJoinTips = mirror<InGroup & { to_member_all: string[] }>('/api/sayMsgGroupRecordAll')
export const recordRewrite = mirror<InGroup & { MsgContent: string; info: string; ID: string }>('/api/editGroupMessage')

export const clearGroupHistory = mirror<InGroup>('/api/delGroupRecord')
export const clearPairHistory = mirror<{ to_account: string }>('/api/clearTwoChat')

/** Takes a coupon from the member who has given it away in a chat. */
export const takeGivenCoupon = main<{ id: Numeric }>('/Coupons/subMemberCoupon', { once: true })

export interface CheckInRow {
  head_img: string
  name: string
  create_time: string
  url_image: string
}

/** `date` is empty for all days. */
export const groupCheckIns = main<
  InGroup & PageFields & { keywords: ''; date: string },
  { data: CheckInRow[]; count: Numeric; count_clock: Numeric }
>('/GroupWatermark/myStat')
