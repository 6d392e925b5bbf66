import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { costs, openReport } from '@/features/assessments/evaluations/evaluation'
import { usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { givenIn } from '@/platform/routes'
import { createAppraisalOrder, evaluationPreview, PAY_APPRAISAL } from './api'
import { agreesToFee, testOrder } from './ordering'

/** What stands between an answered test and its report. */
export function usePreview() {
  const page = usePage<'/pages/result/index'>()
  const { id = '', istype = 0 } = givenIn(page.query)
  const which = { appraisal_id: id, istype }

  const payment = usePayment()
  const preview = useLoading(
    () => evaluationPreview(which),
    answer => answer.response_data,
    { refused: reason => toast(`错误：${reason}`) },
  )
  keepCurrent(preview.again)

  const readReport = oneAtATime(async () => {
    const test = preview.value
    if (!test) return
    if (same(test.is_active, 1)) return void openReport({ id })
    // The reload after the payment has failed: what is shown is out of date.
    if (preview.state === 'failed') return preview.again()
    if (!costs(test) || !same(test.is_pay, 0) || !(await agreesToFee(test.price))) return
    await payment.buy({
      ...testOrder(test.price),
      payapi: PAY_APPRAISAL,
      order: () => createAppraisalOrder(which),
      async paid() {
        test.is_pay = 1
        await preview.again()
        if (same(preview.value?.is_active, 1)) openReport({ id })
      },
    })
  })

  return { id, preview, payment, readReport }
}
