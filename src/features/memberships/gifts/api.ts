import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface GiftVipOption {
  /** In CNY: what activating costs, and the ordinary price. */
  txt1?: Numeric
  txt2?: Numeric
  /** Its description and its badge. */
  txt3?: string
  txt4?: string
}

/** `ispay` 1: there is a way of paying to choose. */
export const giftOptions = main<PageFields & { keywords: ''; grade_id?: Numeric }, { data: GiftVipOption[]; ispay: Numeric }>(
  '/VipGive/getVipData',
)

export const CLAIM_PAY = '/VipGive/giveVipPayOrder'

/** With a `total_price` of 0 fen the membership is active at once. */
export const claimGift = main<{ record_id?: Numeric }, { data: { sn: string; total_price: Numeric } }>(
  '/VipGive/giveVipCreateOrder',
  { once: 'untilHeard' },
)
