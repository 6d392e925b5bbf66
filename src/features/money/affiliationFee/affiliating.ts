import { listOf, succeeded } from '@/core/answers'
import { stepOn } from '@/core/current'
import type { Numeric } from '@/core/endpoints'
import { DepositKind, deposits } from '@/features/money/deposits/api'
import { amountDue } from '@/features/money/deposits/deposit'
import { usePayment } from '@/features/money/payment/hosting'
import {
  AFFILIATION_FEE,
  AFFILIATION_PAY_PATH,
  AffiliationState,
  askAffiliation,
  changeAffiliation,
} from '@/features/stores/affiliation/api'
import { agrees, withLoading } from '@/platform/feedback'

/** Joining a store for its fee, and leaving it. After either step `again` reads the list, whose rows may have ids of their own. */
export function useAffiliating(again: () => Promise<unknown>) {
  const payment = usePayment()

  async function join(store_id: Numeric, id = store_id) {
    const answer = await withLoading('', deposits({ type: DepositKind.affiliation }))
    if (!succeeded(answer)) return
    const [fee] = listOf(answer.response_data?.lists)
    // The fee may have been paid before, on the page of the deposits.
    if (amountDue(fee) === 0) {
      if (await agrees('您已交纳门店挂靠年费，确定申请挂靠当前门店吗？'))
        await stepOn(again, askAffiliation({ store_id, status: AffiliationState.waiting }))
      return
    }
    if (!(await agrees('挂靠当前门店需要缴纳500元的挂靠费，申请通过后不予退还，确定要继续操作吗'))) return
    await payment.buy({
      payapi: AFFILIATION_PAY_PATH,
      order: () => changeAffiliation({ store_id, id, status: AffiliationState.waiting }),
      toPay: answer => ({ sn: answer.response_data?.sn, fen: AFFILIATION_FEE }),
      paid: again,
    })
  }

  async function leave(store_id: Numeric, id = store_id) {
    if (await agrees('取消挂靠，挂靠费不给于退换，请您谨慎操作！'))
      await stepOn(again, changeAffiliation({ store_id, id, status: AffiliationState.ended }))
  }

  return { payment, join, leave }
}
