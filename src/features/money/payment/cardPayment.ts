import { isOk, succeeded } from '@/core/answers'
import { live, main, type Numeric } from '@/core/endpoints'
import { pause } from '@/core/time'
import { orderLook } from './api'
import type { PayTarget } from './payCall'
import { PayType } from './payTypes'

const BANK_NEEDS_MS = 800

/**
 * Pays with a saved card, and remembers what the bank may already have taken. What it gives is true
 * once the server has confirmed the order as paid; else the person has been told.
 */
export function cardPayment() {
  let last: { sn: Numeric; code: string; bank: 'accepted' | 'unheard' } | undefined

  return async function pay({ sn, road, path }: PayTarget, bank_id: Numeric, code: string) {
    const earlier = last?.sn === sn ? last : undefined
    if (earlier?.bank === 'accepted' && earlier.code === code) return succeeded(await orderLook({ sn }))
    if (earlier?.bank === 'unheard' && isOk(await orderLook({ sn }))) return true

    last = { sn, code, bank: 'unheard' }
    const answer = await { main, live }[road]<object>(path)({ bank_id, sn, sms_code: code, pay_type: PayType.card })
    // A new code is refused for an order that the one before has paid after all.
    if (earlier && !isOk(answer) && isOk(await orderLook({ sn }))) return true
    if (!succeeded(answer)) {
      // An error page says nothing about what the bank did.
      if (answer.code !== undefined) last = earlier
      return false
    }
    last.bank = 'accepted'
    await pause(BANK_NEEDS_MS)
    return succeeded(await orderLook({ sn }))
  }
}
