import { quietly, succeeded } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { testInvitation } from '@/features/account/registration/api'
import { Cepin } from '@/features/account/registration/invitation'
import { costs } from '@/features/assessments/evaluations/evaluation'
import { chatOrigin, readersNote } from '@/features/assessments/evaluations/invitation'
import { useCouponChoice } from '@/features/money/coupons/choice'
import { FREE_USE } from '@/features/money/coupons/kinds'
import { Kind } from '@/features/money/coupons/kinds'
import { usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { givenIn } from '@/platform/routes'
import { autoSelectCoupon, createAppraisalOrder, evaluationDetail, logInvitationView, PAY_APPRAISAL } from './api'
import { testOrder } from './ordering'

const ANSWERING = '/pages/answer/components/appraisal/components/datiyemian'
const BY_LOGIN = 2

export const isSoldFirst = ({ buy_type }: { buy_type?: unknown }) => same(buy_type, 1)

/** A test's page: what it shows, and the way from "start" through a purchase to the questions. */
export function useTestDetail(checkout: () => { onShowBox(): unknown; onHideBox(): unknown } | null) {
  const page = usePage<'/pages/Populardetails/index'>()
  const query = givenIn(page.query)
  const { id = '', isType: istype = 0, from_member_id: inviter = 0 } = query
  const origin = chatOrigin(query)
  let { sn = '' } = query

  if (Number(inviter)) page.invitesTo({ cepin: Cepin.test, integral_id: id })
  const payment = usePayment()
  const coupon = useCouponChoice()
  const detail = useLoading(
    () => evaluationDetail({ id, cepin: origin.cepin, istype, sn }),
    answer => answer.response_data,
  )

  keepCurrent(detail.again)
  page.onShow(() => {
    if (!Number(inviter)) return
    void quietly(logInvitationView({ appraisal_id: id, member_id: inviter }))
    void quietly(testInvitation({ type: BY_LOGIN, member_id: inviter, appraisal_id: id }))
  })

  async function openCheckout() {
    coupon.reset()
    const answer = await withLoading('加载中', autoSelectCoupon({ appraisal_id: id, type: Kind.evaluation }))
    if (!succeeded(answer)) return
    const best = answer.data
    if (best && Number(best.coupon_id) > 0)
      coupon.choose(Number(best.total_price) === 0 ? FREE_USE : Number(best.coupon_price), best.coupon_id)
    checkout()?.onShowBox()
  }

  const start = oneAtATime(async () => {
    const test = detail.value
    if (!test || !signedIn()) return
    const due = Number(test.price) > 0 && same(test.is_pay, 0) && isSoldFirst(test)
    if (!due) pages.replace(ANSWERING, { id, ...origin, member_id: inviter, istype, is_pay: test.is_pay, sn })
    else if (costs(test)) await openCheckout()
  })

  function buy() {
    checkout()?.onHideBox()
    const placing = testOrder(detail.value?.price)
    return payment.buy({
      ...placing,
      payapi: PAY_APPRAISAL,
      order: () => createAppraisalOrder({ appraisal_id: id, istype, from_id: inviter, coupon_id: coupon.bargain_id }),
      toPay(answer) {
        const due = placing.toPay(answer)
        sn = String(due.sn ?? '')
        return due
      },
      paid() {
        // Should the reload fail, the next tap must not buy again.
        if (detail.value) detail.value.is_pay = 1
        return detail.again()
      },
    })
  }

  return { id, readers: readersNote(origin), detail, coupon, payment, start, buy }
}
