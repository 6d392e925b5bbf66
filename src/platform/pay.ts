/** The payment apps and the phone's store. Here the local server plays their part, and a test sheet the person's. */
import { PlatformError } from './basics'
import { testSheet } from './feedback'
import { http } from './http'
import { onLocalServer } from './settings'

export type Provider = 'wxpay' | 'alipay'

export interface PayResult {
  ok: boolean
  /** What the payment provider says about the payment. */
  result: unknown
}

export interface Product {
  id: string
  title: string
  price: string
}

const names = { wxpay: '微信支付', alipay: '支付宝支付', store: '应用内购买' }

async function attempt(at: keyof typeof names, form: object): Promise<PayResult> {
  const chosen = await testSheet(names[at], { 确认支付: 'pay', 模拟失败: 'failed', 放弃支付: 'left' })
  if (chosen !== 'pay') return { ok: false, result: { reason: chosen ?? 'left' } }
  const { body } = await http.send({ url: `/local/pay/${at}`, form })
  return { ok: (body as { paid?: unknown } | null)?.paid === true, result: body }
}

export const pay = {
  /** Whether any payment app can open here. */
  hasApps: onLocalServer,

  /** `order` is the server's order text, unchanged. Leaving the payment app gives `ok` false. */
  request: (provider: Provider, order: unknown) => attempt(provider, { order: JSON.stringify(order) }),

  async products(ids: string[]) {
    if (!onLocalServer()) throw new PlatformError('unavailable', `当前环境不支持${names.store}`)
    const { body } = await http.send({ url: '/local/pay/products', form: { ids } })
    return Array.isArray(body) ? (body as Product[]) : []
  },

  /** The result is the receipt: nothing is credited until the server has it. */
  buy: (product: string, orderNumber: string) => attempt('store', { product, username: orderNumber }),

  /** The test store ends every purchase at once, so it never has one to finish. */
  async finishPending() {},

  /** The payee's consent to a transfer from the merchant. */
  async confirmTransfer(transfer: { mchId: string; appId: string; package: string }) {
    if (!(await testSheet('微信确认收款', { 确认收款: true, 暂不收款: false }))) return false
    const { body } = await http.send({ url: '/local/pay/transfer', form: transfer })
    return (body as { paid?: unknown } | null)?.paid === true
  },
}
