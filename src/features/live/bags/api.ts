import { live, type Numeric } from '@/core/endpoints'

/** Who may take part. */
export const Participants = { everybody: 1, fans: 2 } as const

/** By the code that a request carries. */
export const COUNTDOWN_MINUTES: Record<string, number> = { 1: 3, 2: 10 }

/** What a member may have to do to take part, in the order in which they travel. */
export const METHODS = { follow: '关注主播', share: '分享直播间', comment: '一键发表评论' } as const

export const LONGEST_COMMENT = 20

export interface ParticipationMethod {
  t: string
  check: 0 | 1
  /** The comment to post; it counts only in that method's row. */
  txt: string
}

export const offerLuckyBag = live<{
  /** 1 an interactive room, 0 a pushed-stream room */
  types: 0 | 1
  roomnumber: string
  record_id: Numeric
  /** Whole coins for each winner. */
  per_price: string
  win_count: string
  participant_type: number
  /** The three `ParticipationMethod`s as JSON. */
  participant_data: string
  countdown: Numeric
}>('/lives/LiveLuckybag/addLuckybag', { once: 'untilHeard' })

/** As it stands for the member who asks. Flags are 1 or 0. */
export interface LuckyBagDetail {
  join_count?: Numeric
  win_count?: Numeric
  /** Whole coins. */
  total_price?: Numeric
  share_required?: Numeric
  is_shared?: Numeric
  follow_required?: Numeric
  is_follow?: Numeric
  comment_required?: Numeric
  is_commented?: Numeric
  comment_keyword?: string
  is_host?: Numeric
  is_joined?: Numeric
}

export const luckyBagDetail = live<{ lucky_id: Numeric }, { data: LuckyBagDetail }>('/lives/LiveLuckybag/getLuckybag')

/** The `code` of `joinLuckyBag` for a bag that takes nobody any more. */
export const BAG_IS_OVER = 2

export const joinLuckyBag = live<{ lucky_id: Numeric; record_id: Numeric }>('/lives/LiveLuckybag/joinLuckybag')
