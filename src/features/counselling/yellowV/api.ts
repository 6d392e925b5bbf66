import { main, type Numeric } from '@/core/endpoints'

export interface YellowDiamondPlan {
  id: Numeric
  thumb?: string
  /** Three texts: under the heading of the basic conditions, under the real-name row, and above the badge. */
  txt1?: string
  txt2?: string
  txt3?: string
  /** `is` 1: the member meets it. */
  text?: { icon?: string; title?: string; is?: Numeric }[]
  /** 1: the real-name check has passed. */
  shiming?: Numeric
  /** What the badge brings. */
  icon?: { icon?: string; title?: string }[]
}
export const yellowDiamondPlan = main<void, { response_data: YellowDiamondPlan }>('/YellowDiamond/yellowDiamondList')

/** Code 1: the member has the badge, until `endtime`. */
export const yellowDiamondHolding = main<void, { endtime: string }>('/YellowDiamond/userIdentity')

export const orderYellowDiamond = main<{ y_id: Numeric }, { response_data: { sn: string; total_price: Numeric } }>(
  '/YellowDiamond/creatOrder',
)
export const YELLOW_PAY_PATH = '/YellowDiamond/payOrder'
