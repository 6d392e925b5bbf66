import { toFen } from '@/core/money'
import { encrypt, prase, readJson } from '@/platform/routes'

/** What the partner's shop asks to be paid. Only the partner knows its other fields. */
export interface PaymentRecord {
  /** In CNY. */
  money: number | string
}

/** What the cashier's `infos` holds: the payment data as the partner's shop has posted them. */
export const infosOf = (data: unknown) => encrypt(typeof data === 'string' ? data : JSON.stringify(data ?? null))

/** The payment in `infos`, or nothing where it holds none. */
export function readInfos(infos = '') {
  const { pay_data } = readJson<{ pay_data?: string }>(prase(infos) ?? '') ?? {}
  const record = readJson<PaymentRecord>(pay_data)
  return record && toFen(record.money) > 0 ? record : undefined
}
