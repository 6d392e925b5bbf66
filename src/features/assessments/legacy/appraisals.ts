import { usePaging } from '@/core/paging'
import { oneAtATime } from '@/core/taps'
import { costs } from '@/features/assessments/evaluations/evaluation'
import { agreesToFee, testOrder } from '@/features/assessments/testOrders/ordering'
import { usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { type Appraisal, appraisalList, orderAppraisal } from './api'
import { OVERVIEW } from './routes'

const BEFORE_THANKS_MS = 800

type Sold = Pick<Appraisal, 'id' | 'is_charge' | 'is_pay' | 'price'>
export const isToBuy = (test: Sold) => costs(test) && same(test.is_pay, 0)

/** Buys a test, once for all. */
export function useAppraisalPurchase(bought: () => unknown) {
  const page = usePage()
  const payment = usePayment()
  async function buy(test: Sold) {
    if (!(await agreesToFee(test.price))) return
    await payment.buy({
      ...testOrder(test.price),
      payapi: '/Appraisal/payAppraisalOrder',
      order: () => orderAppraisal({ appraisal_id: test.id }),
      paid() {
        test.is_pay = 1
        page.later(BEFORE_THANKS_MS, () => toast('支付成功'))
        return bought()
      },
    })
  }
  return { payment, buy }
}

/** The older list, in which a test is bought before its overview opens. */
export function useAppraisals() {
  const page = usePage()
  const list = usePaging(appraisalList, { num: 10 })
  page.onLoad(list.again)
  const { payment, buy } = useAppraisalPurchase(list.again)

  const open = oneAtATime(async (row: Appraisal) => {
    if (isToBuy(row)) await buy(row)
    else pages.open(OVERVIEW, { id: row.id, appraisaltype: row.appraisal_type })
  })

  return { list, payment, open }
}
