import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { MemberStripRow, Tags } from '@/features/kit/people/api'

/** A service or a package, with its counsellor. */
export interface CounsellorServiceRow {
  id: Numeric
  member_id?: Numeric
  member?: {
    member_id?: Numeric
    name?: string
    head_img?: string
    grade?: Numeric
    iscoupons?: Numeric
    avgscore?: string
    /** The experience, as text; "-" or 0 when there is none. */
    sale_time?: Numeric
    belvaneimg?: string
  }
  title?: string
  /** In fen, but in the discount zone in CNY. */
  price?: Numeric
  /** In fen. */
  price_new?: Numeric
  /** The discount zone's price, in CNY. */
  price_now?: Numeric
  typech?: string
  is_order?: Numeric
  /** 1 a service, 2 a package */
  is_type?: Numeric
  tag_arr?: Tags
  help_count?: Numeric
  yellowVip?: Numeric
  /** The latest review. */
  ping?: { head_img?: string; nickname?: string; addtime?: string; evaluate?: string } | ''
}

export interface TeacherRow {
  id: Numeric
  name?: string
  head_img?: string
  grade?: Numeric
  is_attention?: Numeric
  verify_types_list?: { name: string }[]
  project_list?: string
}

/** `istype` 6: all teachers. Without paging, all arrive together. */
export const facultyList = main<
  Partial<PageFields<'num'>> & { istype?: Numeric; keywords?: string },
  { data: TeacherRow[]; count: Numeric; title: string }
>('/ProjectNew/facultyList', { uncoded: true })

export interface RankedStore {
  id: Numeric
  thumb?: string
  name?: string
  store_code?: string
  /** People served. */
  count?: Numeric
}

export interface RankedCounsellor {
  /** The member's. */
  id: Numeric
  name?: string
  head_img?: string
  grade?: Numeric
  tag_arr?: Tags
}

interface RankingFields {
  type: number
  num: number
  page?: number
}

export const StoreRanking = { busiest: 1, bestLiked: 2 } as const
export const storeRanking = main<RankingFields, { response_data: RankedStore[] }>('/Ranking/store_ranking')

export const Period = { week: 5, month: 6, quarter: 7 } as const
export const memberRanking = main<RankingFields, { response_data: RankedCounsellor[] }>('/Ranking/member_ranking')

export const WorksMenu = { posts: 1, courses: 4, offers: 5 } as const
export const Pattern = { counsellor: 1, member: 2 } as const

/** An entry in the menu of a profile's works, or of the creator centre, where it has an icon and a route. */
export interface MenuEntry {
  menu_id: Numeric
  menu_name: string
  /** 0: not for this member yet. */
  is_open: Numeric
  menu_ico?: string
  menu_url?: string
}

/** Any member's public profile. */
export interface CounsellorProfile {
  member_id?: Numeric
  nickname?: string
  /** As a counsellor. */
  name?: string
  head_img?: string
  sign?: string
  /** The self-introduction, the fields of expertise, and the groups of clients. */
  t_content?: string
  course?: string
  goodgroupinfo?: string[]
  tag_arr?: Tags
  verify_types?: Numeric[]
  grade?: Numeric
  /** The lowest price of this grade, in CNY. */
  grade_price?: Numeric
  /** 1: the yellow V */
  yellow?: Numeric
  is_sale?: Numeric
  /** A short badge text. */
  ajia?: string
  /** "0.00" without evaluations. */
  avgscore?: string
  /** The address of a badge, while the member is on air. */
  is_live?: string
  roomnumber?: string
  /** For the room's next show: 0 there is none, 1 booked, 2 not booked. */
  appointment?: Numeric
  log_id?: Numeric
  calendar_id_yh?: Numeric
  /** 0 can't be followed, 1 followed, 2 not followed */
  is_follow?: Numeric
  fensi?: Numeric
  attention?: Numeric
  collection?: Numeric
  help_count?: Numeric
  sale_time1?: { num?: Numeric; txt?: string }
  /** "-" for none. */
  sale_time?: string
  /** 1 the viewer's own, 2 another's */
  isme?: Numeric
  /** 2: in a consultation just now */
  is_free?: Numeric
  /** 2: accepts orders by hand */
  isauto?: Numeric
  shopinfo?: object | ''
  /** 1: bound to a shop for retail */
  bangshop?: Numeric
  pattern?: Numeric
  menu?: MenuEntry[]
  /** Only of the caller's own: the pictures behind the creator centre's head, and the address of an icon. */
  bgimage?: string
  bgimage_sm?: string
  sex?: string
}

/** Without `member_id`, the caller's own, with the creator centre's `menu`. */
export const counsellorProfile = main<{ member_id?: Numeric }, { data: CounsellorProfile }>('/AppMember/getIdentity')

/** A course among a member's works. */
export interface TaughtCourse {
  id: Numeric
  project_type?: Numeric
  title?: string
  /** In fen. */
  price?: Numeric
  images?: string[]
  tagarr?: { id?: Numeric; tag_name: string }[]
}

/**
 * Posts, courses, or services and packages, by `type_id`. `adverts` is the server's own marker: each request hands back
 * that of the reply before. `item_id` asks for one offer, whoever's: its id, "_", and 1 for a service or 2 for a package.
 */
export const memberWorks = main<
  { member_id?: Numeric; type_id: Numeric; page?: number; limit?: number; adverts?: string; item_id?: string },
  { data: object[]; count: Numeric; adverts: string }
>('/Case/getAllProjectV1')

/** A fresh batch with each call. */
export const suggestedMembers = main<void, { data: MemberStripRow[] }>('/AppMember/getSuggestBeautiful')
