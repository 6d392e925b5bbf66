import { main, type Numeric } from '@/core/endpoints'

/** `is_up`: what buying a grade means to this member. Anything else is a first purchase. */
export const Step = { upgrade: 1, renewal: 2 } as const

export interface VipGrade {
  grade_id: Numeric
  grade_title?: string
  is_up?: Numeric
}

export interface VipPerk {
  power_thumb?: string
  mold_title?: string
  power_data?: string
  /** 2: locked */
  power_status?: Numeric
  url?: string
}

export interface VipGradeTab extends VipGrade {
  grade_bg?: string
  /** Empty unless the member holds the grade. */
  endtime?: string
  power_txt?: string
  vip_power?: VipPerk[]
  /** The invitation's words. */
  txt?: string
  /** 1: the member may buy it. */
  xx?: Numeric
}

export const gradeTabs = main<void, { data: VipGradeTab[]; is_birthday: Numeric }>('/Vip/getVipPowerListV1')
export const plainGrades = main<void, { data: VipGrade[] }>('/Vip/getVipGradeV1')
export const perkTitles = main<void, { data: { title?: string }[] }>('/Vip/getVipPowerV1')

export interface VipPlan {
  id?: Numeric
  /** How long the plan runs. */
  title?: string
  /** Both in CNY, ready to show. */
  total_price?: Numeric
  scribe_price?: Numeric
  /** In fen. */
  pay_price?: Numeric
}

export interface VipUpgradeQuote {
  news: VipPlan
  /** In CNY, ready to show. */
  payprice: Numeric
  pay_price: Numeric
}

export const UPGRADE_QUOTED = 2
/** The grade's plans; or, with the code `UPGRADE_QUOTED`, what the step up from the member's own grade costs. */
export const gradePlans = main<{ grade_id: Numeric }, { data: VipPlan[] } & VipUpgradeQuote>('/Vip/getVipTypeDataV1')

export interface VipGiftQuote {
  title: string
  /** The price of one membership, in fen. */
  price: Numeric
  iscoupons: Numeric
  is_coupon: Numeric
}
export const giftQuote = main<{ number: 1; grade_id: Numeric }, VipGiftQuote>('/VipGive/getGiveVipPrice')

export const VIP_PAY = '/vip/vipPay'
export const GIFTS_PAY = '/VipGive/payGiveVip'

/** `price` is in fen. */
type Placed = { sn: string; price: Numeric }

/** `id` is a plan's. */
export const orderVip = main<
  { id?: Numeric; small_shop_id: Numeric; is_up: 0 | 1; from_user_id?: Numeric; coupons_id?: Numeric },
  { response_data: Placed }
>('/Vip/addVipOrderV1')

export const orderGifts = main<
  { grade_id: Numeric; small_shop_id: Numeric; number: number; coupons_id: Numeric },
  { data: Placed }
>('/VipGive/payGiveVipOrder')

/** Its amounts are in CNY, ready to show; "0.00" is none. */
export interface VipOrderRecord {
  sn: string
  grade_id?: Numeric
  grade_title?: string
  vip_type?: string
  price?: string
  /** 1 from before there were grades, 2 a current one */
  is_old?: Numeric
  birthday?: string
  bargain_price?: string
  days?: Numeric
  pay_time?: string
}
export const vipOrders = main<{ page: number; pageSize: number }, { data: VipOrderRecord[] }>('/Vip/getVipOrderListV1')
