import { main, type Numeric } from '@/core/endpoints'

export const BargainStatus = { running: 1, won: 2, over: 3 } as const

export interface Supporter {
  head_img?: string
  nickname?: string
  /** 1: has registered through the invitation. */
  type?: Numeric
  created_time?: string
}

/** One member's bargain for one course. */
export interface BargainActivity {
  status: Numeric
  /** Unix seconds. */
  expiration?: Numeric
  title?: string
  desc?: { value?: string }[]
  /** Per cent. */
  scale?: Numeric
  project_id: Numeric
  project_title?: string
  project_info?: { project_type?: Numeric }
  /** What has been cut off, in CNY. */
  finish_price?: Numeric
  sign_list?: Supporter[]
  share?: { title?: string; desc?: string; img?: string }
}

/** `from_id`: the member whose bargain it is; 0 for one's own. */
export const bargainInfo = main<{ project_id: Numeric; from_id: Numeric }, { data: BargainActivity }>('/ProjectNew/bargainInfo')
