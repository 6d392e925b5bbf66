import { main, type Numeric } from '@/core/endpoints'

export const projectOrder = main<{ id: Numeric }, { orderno: string }>('/OfficialWebsite/projectOrder')

export const PayChannel = { wechat: 1, alipay: 2 } as const
/** As `code`: the order has been paid already. */
export const ALREADY_PAID = 2

/** `result` is the text of a QR code for WeChat, or the form that leads to Alipay. */
export const projectPay = main<{ pay_type: number; sn: string }, { result: string }>('/OfficialWebsite/projectPay')
/** A success once the order is paid. */
export const orderStatus = main<{ sn: string }>('/OfficialWebsite/orderStatus')

/** The course that was paid, a QR code that downloads the app, and that of the customer service. */
export interface PaymentResult {
  title?: string
  img1?: string
  img2?: string
}
export const paySuccess = main<{ istype: Numeric; out_trade_no: string }, { data: PaymentResult }>('/OfficialWebsite/paySuccess')
