/*
 * Backs the page where a course is earned by inviting friends or bought after all. The page's
 * query gives the course and its sharer, which the progress, the order and the claim all send. The
 * list of friends is fetched only once the progress is ready. A payment and a claim both end in
 * another load, so that the page shows the state they led to.
 */
import { listOf, quietly, succeeded } from '@/core/answers'
import { reactive, ref } from 'vue'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { shareLink } from '@/features/kit/sharing/links'
import { LOGO } from '@/features/kit/sharing/share'
import { CourseMode } from '@/features/money/checkout/purchase'
import type { Payment } from '@/features/money/payment/hosting'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { claimFree, type Invitee, inviteeList, inviteProgress, ownOrder } from './api'
import { PURCHASES, toPay } from './purchases'

const toOwnCourses = () => pages.replace('/pages/min/Organizer/order_m/order_m2', { istype: 2 })

/** Earning a course by inviting friends, or buying it after all. */
export function useInvitation(payment: Payment) {
  const page = usePage<'/pages/course/courseDetail/yxpd'>()
  const { open_id: project_id, from_member_id } = page.query
  // A link without a sharer sends `from_id` as 0; the field isn't left out.
  const course = { project_id, from_id: from_member_id || 0 }
  const progress = useLoading(
    () => inviteProgress(course),
    answer => answer.data,
  )
  const invitees = ref<Invitee[]>([])

  async function load() {
    await progress.again()
    // If the progress failed, `answer` is false and the friends listed before stay. One page of 50
    // is asked for.
    const answer = progress.state === 'ready' && (await quietly(inviteeList({ project_id, page: 1, num: 50 })))
    if (answer && succeeded(answer)) invitees.value = listOf(answer.data?.list)
  }
  keepCurrent(load)

  async function bought() {
    // Called before the reload is awaited, so that slow answers don't put off the start of the 800
    // ms.
    page.laterIfOnTop(800, toOwnCourses)
    await load()
  }

  function buy() {
    payment.quote(Number(progress.value?.price))
    return payment.buy({
      payapi: PURCHASES[CourseMode.own].payapi,
      order: () => ownOrder({ ...course, is_project_invite: 1 }),
      toPay: answer => toPay(answer.response_data),
      paid: bought,
    })
  }

  const claim = oneAtATime(async () => {
    const answer = await withLoading('加载中', claimFree(course))
    if (succeeded(answer)) void toast(answer.msg)
    // Follows a refusal too, so that the page shows the status which the server has now.
    await load()
  })

  // A function, so that it reads the progress and the member at the time of sharing. The link
  // names the sharing member, not the one they came from: member 1, who arrived through 2, shares
  // `from_member_id=1`.
  const shareData = () => ({
    title: progress.value?.title_sub,
    label: progress.value?.title,
    img_src: currentMember()?.head_img || LOGO,
    href: shareLink('/pages/login/register', { from_member_id: currentMember()?.id, project_id }),
  })

  return reactive({ progress, invitees, buy, claim, shareData })
}
