import { listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { same } from '@/platform/basics'
import { DepositKind, type DepositRecord, deposits, SecurityDepositState } from './api'

/** What one kind of deposit or fee requires, and what the member has paid of it. */
export const useDeposit = (type: Numeric) =>
  useLoading(
    () => deposits({ type }),
    answer => listOf(answer.response_data?.lists)[0],
  )

const missing = ({ price, my_amount = 0 }: DepositRecord) => Number(price) - Number(my_amount)
export const amountDue = (record?: DepositRecord) => record && Math.abs(missing(record))

export const isFee = (type: Numeric) => Number(type) >= DepositKind.firstFee

/** Whether a deposit can be paid or returned. `state` is that of the online deposit, unknown until the server has told it. */
export function actionOf(type: Numeric, record: DepositRecord, state?: Numeric) {
  if (isFee(type)) return 'pay'
  if (!same(type, DepositKind.online)) return missing(record) > 0 ? 'pay' : 'return'
  if (same(state, SecurityDepositState.unpaid)) return 'pay'
  return same(state, SecurityDepositState.returnable) ? 'return' : undefined
}
