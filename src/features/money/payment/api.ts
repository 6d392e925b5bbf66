import { live, main, type Numeric } from '@/core/endpoints'

/** Any code but 1: the coins don't cover `price`, and `cha` is what is missing. Both in fen. */
export const coinsCover = main<{ price: number }, { cha: Numeric }>('/User/isPrice')

/** Code 3: no PIN is set. */
export const exchangePoints = main<{ pay_password: string; number: Numeric }>('/IntegralAll/exchangeRozavodByQuarni', {
  once: 'untilHeard',
})

export const cardSms = main<{ bank_id: Numeric; sn: Numeric }>('/Bspay/smssend')
/** The paths that pay the orders of the order lists. Minutes of a linked microphone are paid as they are bought. */
export const ORDER_PAY = {
  counselling: '/Subscribe/suborder_pay',
  package: '/Package/package_pay',
  course: '/Project/project_pay',
} as const

/** Code 1: the order is paid. `lapsed`: why it can't be any more. */
export const orderLook = main<{ sn: Numeric }, { lapsed: string }>('/Bspay/orderLook')

export interface RechargePackage {
  id: Numeric
  /** Coins, and so the price in CNY. */
  recharge_coin: Numeric
  give_coin: Numeric
  /** Shown, never sent. */
  vip_coin: Numeric
  /** The product in the phone's store. */
  is_new: string
}
/** `benefit` is the member's extra bonus rate, as a fraction. `zbj` 9: asked from a live room. */
export const rechargePackages = main<{ zbj?: 9 }, { data: RechargePackage[]; benefit: Numeric }>('/Vip/getRechargeListV1')
/** The packages that a consultation room offers. */
export const roomRechargePackages = live<void, { data: RechargePackage[] }>('/api/Vip/getRechargeListV2')
/** Both in fen. */
export const rechargeOrder = main<{ zbj?: 9; amount: number; amount_giving: number }, { response_data: { sn: string } }>(
  '/amount/add_amount',
)
/** `info` is the store's result as JSON text. */
export const storeReceipt = main<{ info: string }>('/amount/apple_pay', { once: true })
