import { reactive, useTemplateRef } from 'vue'
import type { Numeric } from '@/core/endpoints'

interface OrderToPay {
  order_number: Numeric
  /** In fen. */
  payMoney: number
  /** For a page that sells several things; else it stands in the template. */
  payapi?: string
}

/**
 * A page's side of `PayTypeBox` or `PayTypeNew`:
 * `<PayTypeBox ref="paytypebox" v-bind="payment.order" payapi="/Coupons/pay" @paystatus="(_, paid) => …" />`
 */
export function usePayment(reference = 'paytypebox') {
  const box = useTemplateRef<{ open(mode?: number): void }>(reference)
  const order = reactive<OrderToPay>({ order_number: '', payMoney: 0 })

  function open(next: OrderToPay, mode?: number) {
    Object.assign(order, next)
    box.value?.open(mode)
  }

  return { order, open }
}
