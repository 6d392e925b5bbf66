import { isOk, quietly, succeeded } from '@/core/answers'
import { live, main, type Numeric } from '@/core/endpoints'
import { pause } from '@/core/time'
import { orderLook } from './api'
import { doubt, dropDoubt, isPaid, wasPaidUnheard } from './doubts'
import type { PayTarget } from './payCall'
import { PayType } from './payTypes'

const BANK_NEEDS_MS = 800

/**
 * Pays with a saved card, and sends no code twice that the bank has accepted. What it gives is true
 * once the server has confirmed the order as paid; else the person has been told.
 */
export function cardPayment() {
  let accepted: { sn: Numeric; code: string } | undefined

  return async function pay({ sn, road, path }: PayTarget, bank_id: Numeric, code: string) {
    if (accepted?.sn !== sn || accepted.code !== code) {
      if (await wasPaidUnheard(sn)) return true
      doubt(sn)
      const asked = { main, live }[road]<object>(path)({ bank_id, sn, sms_code: code, pay_type: PayType.card })
      const answer = await quietly(asked)
      // The request may have paid without a reply, and a refusal may answer its repeat by the browser.
      if (!(answer && isOk(answer)) && (await isPaid(sn))) return true
      if (!succeeded(await asked)) return false
      accepted = { sn, code }
      await pause(BANK_NEEDS_MS)
    }
    if (!succeeded(await orderLook({ sn }))) return false
    dropDoubt(sn)
    return true
  }
}
