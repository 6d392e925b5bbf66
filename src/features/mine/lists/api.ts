import { main, type Numeric, type PageFields, rest } from '@/core/endpoints'
import type { ArticleListItem, CaseListItem } from '@/features/content/articles/api'
import type { VideoWork, Work } from '@/features/content/works/api'

export const FavouriteKind = { all: 0, post: 1, video: 2, service: 3, package: 4, course: 5, case: 6 } as const

/** `type_id`, a `FavouriteKind`, says which of the fields are filled. */
export type Favourite = ArticleListItem & Work & VideoWork & CaseListItem

export const favourites = main<{ type: number } & PageFields, { data: Favourite[]; count: Numeric }>('/Article/getMyCollection')

export const FootprintKind = { all: 0, article: 1, service: 2, package: 3, course: 4, profile: 5 } as const

export interface Footprint {
  /** The day and the time of the visit, as they are shown. */
  date: string
  time: string
  type: Numeric
  objid: Numeric
  /** Of an article: 1 for a post. */
  new?: Numeric
  thumb?: string
  title?: string
}

export const footprints = main<{ type: number } & PageFields, { list: Footprint[] }>('/User/myVistor')

export const HistoryKind = { course: 1, service: 2, live: 3 } as const

export interface HistoryRecord {
  id: Numeric
  object_id: Numeric
  created_time?: string
  title?: string
  member_name?: string
  /** A course's picture; the others have `thumb`. */
  cover_thumb?: string
  thumb?: string
  project_type?: Numeric
  class_name?: string
  /** 1 online, 2 offline */
  subscribe_type?: Numeric
  /** 1 at once, 2 by appointment */
  advisory_type?: Numeric
  order_status?: Numeric
  live_sn?: string
}

export const historyRecords = rest<
  { type: number; page: number; num: number },
  { response_data: { count: Numeric; lists: HistoryRecord[] } }
>('/history/history/history_list')

/** `ids` are joined by commas. */
export const deleteHistory = rest<{ type: number; ids: string }>('/history/history/history_del')
