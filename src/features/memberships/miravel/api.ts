import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ContentBlock, Reach } from '@/features/content/articles/api'
import type { MemberCommissionRow } from '@/features/promotion/referrals/api'

export interface MiravelPlan {
  id: Numeric
  title?: string
  /** In fen: of the whole plan, and of one day. */
  total_price?: Numeric
  price?: Numeric
}

export interface MiravelMemberInfo {
  isvip?: Numeric
  /** A whole line, as the server words it. */
  endtime?: string
  /** The member's recommendation: its link's headline and summary, and the line on its poster. */
  txt1?: string
  txt2?: string
  txt3?: string
}

export const miravelPlans = main<void, { list: MiravelPlan[]; iscoupons: Numeric; member_info: MiravelMemberInfo }>(
  '/ActiveVip/getActiveVipList',
)

export const MIRAVEL_PAY = '/ActiveVip/vipPay'

/** `from_id` is who recommended it; `price` is in fen. */
export const orderMiravel = main<{ vip_id: Numeric; from_id: Numeric; coupons_id: Numeric }, { sn: string; price: Numeric }>(
  '/ActiveVip/vipOrder',
)

export interface MiravelCentre {
  head_img?: string
  nickname?: string
  /** Fans, follows and articles. */
  fensi?: Numeric
  count?: Numeric
  attention?: Numeric
  /** The member has taken a first step. */
  is_new?: Numeric | boolean
  nav?: Reach
}
export const miravelCentre = main<void, { data: MiravelCentre }>('/Article/HeartCenter')

export interface InsightRow extends Reach {
  id: Numeric
  json?: ContentBlock[]
  member?: { nickname?: string }
  created_time?: string
}
/** The member's forwarded copies. `vip` 1: a Miravel member asks. */
export const insights = main<PageFields, { data: InsightRow[]; count: Numeric; vip: Numeric }>('/Article/insights')

export interface TipListRow extends MemberCommissionRow {
  /** 1: the article's title stands in its first block. */
  new?: Numeric
  json?: ContentBlock[]
  title?: string
  created_time?: string
  member_id?: Numeric
}
/** `type` is a `Brought`; `price` is the sum of all rows, in fen. */
export const broughtByArticles = main<
  PageFields & { type?: Numeric; article_id: Numeric; keywords?: '' },
  { title: string; price: Numeric; count: Numeric; list: TipListRow[] }
>('/ActiveVip/tiplist')

/** `prices` is the sum of all rows, in fen. */
export const commissions = main<PageFields, { prices: Numeric; count: Numeric; list: MemberCommissionRow[] }>(
  '/ActiveVip/getPromotionList',
)
