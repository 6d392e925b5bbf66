import { computed } from 'vue'
import { keepCurrent, stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { knownAmount, toFen } from '@/core/money'
import { currentMember, NotLoggedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { shareLink } from '@/features/kit/sharing/links'
import { LOGO, type ShareData } from '@/features/kit/sharing/share'
import { usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { agrees, toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import {
  claimMaterial,
  materialDetail,
  orderMaterial,
  PAY_MATERIAL,
  proofToReview,
  ProofState,
  provenMaterial,
  reviewProof,
} from './api'
import { LIBRARY, NEW_DETAIL, OldForm, OWN_MATERIALS } from './opening'

/** A material of the new form, and the ways to get it. */
export function useMaterial() {
  const page = usePage()
  const { id = '', from_id = '' } = page.query
  page.invitesTo({ information_id: id })
  const detail = useLoading(
    () => materialDetail({ id }),
    answer => answer.info,
  )
  keepCurrent(detail.again)

  const claim = oneAtATime(async () => {
    const claiming = claimMaterial({ id, type: detail.value?.claimable_type ?? '' })
    if (!(await stepOn(detail.again, claiming))) return
    void toast((await claiming).msg, { icon: 'success' })
    page.laterIfOnTop(100, () => pages.replace(OWN_MATERIALS))
  })

  const payment = usePayment()
  function buy() {
    const price = knownAmount(detail.value?.price)
    payment.quote(price && toFen(price))
    return payment.buy({
      payapi: PAY_MATERIAL,
      order: () => orderMaterial({ id, from_id }),
      toPay: ({ data }) => ({ sn: data?.sn, fen: data?.price }),
      paid: () => page.isOnTop() && pages.replace(LIBRARY),
    })
  }

  function invitation(): ShareData | undefined {
    if (!currentMember()) return void NotLoggedIn()
    const { title, images_2 } = detail.value ?? {}
    return {
      title: '送你一份实操心理成长资料包，点击链接免费领取',
      label: title,
      img_src: images_2 || LOGO,
      href: shareLink(NEW_DETAIL, { id, from_id: from_id || currentMember()?.id }),
    }
  }
  return { detail, claim, payment, buy, invitation }
}

/** The values of the old form's `type`. */
export const View = { review: 9, proven: 8, titled: 7 } as const

/** A material of the old form: as an invitation, within the app, or with a proof that waits for its sharer's word. */
export function useInvitedMaterial() {
  const page = usePage()
  const { id = 0, uid = 0, activity_id, type } = page.query
  const is = (view: keyof typeof View) => same(type, View[view])
  const inApp = same(activity_id, OldForm.inApp)
  if (inApp || is('review') || is('proven') || is('titled')) page.setTitle('资料详情')

  const asked = { id, bdid: id, member_id: uid }
  async function ask() {
    if (!is('review')) return is('proven') ? provenMaterial(asked) : materialDetail(asked)
    const answer = await proofToReview(asked)
    return Object.assign(answer, { info: answer.data })
  }
  const detail = useLoading(ask, answer => answer.info)
  keepCurrent(detail.again)

  const decide = oneAtATime(async (status: 1 | 2) => {
    if (status === ProofState.rejected && !(await agrees('确定拒绝吗？对方可以重新提交截图。'))) return
    const { bdid = id } = detail.value ?? {}
    if (await stepOn(detail.again, reviewProof({ id: bdid, status }))) void toast('操作成功')
  })
  const undecided = computed(() => is('review') && same(detail.value?.status, ProofState.waiting))

  return { id, uid, inApp, invited: same(activity_id, OldForm.invitation), reviewed: is('review'), detail, decide, undecided }
}
