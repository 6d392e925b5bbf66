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

/** The older list, in which a test is bought before its overview opens. */
export function useAppraisals() {
  const page = usePage()
  const payment = usePayment()
  const list = usePaging(appraisalList, { num: 10 })
  page.onLoad(list.again)

  const open = oneAtATime(async (row: Appraisal) => {
    if (!costs(row) || !same(row.is_pay, 0)) return void pages.open(OVERVIEW, { id: row.id, appraisaltype: row.appraisal_type })
    if (!(await agreesToFee(row.price))) return
    await payment.buy({
      ...testOrder(row.price),
      payapi: '/Appraisal/payAppraisalOrder',
      order: () => orderAppraisal({ appraisal_id: row.id }),
      paid() {
        row.is_pay = 1
        page.later(BEFORE_THANKS_MS, () => toast('支付成功'))
        return list.again()
      },
    })
  })

  return { list, payment, open }
}
