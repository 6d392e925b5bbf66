import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { CounsellorServiceRow } from '@/features/counselling/counsellors/api'

export interface RelativeRecord {
  id: Numeric
  name?: string
  mobile?: string
  /** 0: it isn't shown. */
  is_self?: Numeric
  /** 1: takes part in the camp already. */
  checked?: Numeric
}

/** `hid` is the camp for which relatives are chosen. */
export const myRelatives = main<PageFields & { hid: Numeric }, { data: RelativeRecord[]; count: Numeric }>(
  '/BelvStyle/getMyBelvStyleData',
)
export const removeRelative = main<RelativeRecord>('/BelvStyle/delMyBelvStyleData')

type Entry = { id: Numeric; name: string; mobile: string }
export const addRelative = main<Entry>('/BelvStyle/addMyBelvStyleData')
export const editRelative = main<Entry>('/BelvStyle/editMyBelvStyleData')

/** `value`: the ids of all the member's relatives who take part in the camp, joined by ",". */
export const signIntoCamp = main<{ id: Numeric; value: string }>('/HealingCamp/sign')

/** Counselling at the relatives' price. */
export const relativesServices = main<PageFields & { keywords: string }, { data: CounsellorServiceRow[]; count: Numeric }>(
  '/BelvStyle/getActivitySubscribe',
)
