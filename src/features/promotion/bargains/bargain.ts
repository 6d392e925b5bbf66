import { reactive, ref } from 'vue'
import { isOk, succeeded } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { currentMember, signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { bargainHelp, HelpCode } from '@/features/account/registration/api'
import { Cepin } from '@/features/account/registration/invitation'
import { joinBargain } from '@/features/courses/coursePage/api'
import { useBargain } from '@/features/courses/coursePage/bargain'
import { shareLink } from '@/features/kit/sharing/links'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { bargainInfo, BargainStatus } from './api'

/** What the help box offers: to cut for the friend, then a bargain of one's own. */
const Help = { cut: 1, ownBargain: 2 } as const

/** The bargain of the page's `from_member_id`, or one's own; `invite` opens the help box. */
export function useBargainPage(invite: () => unknown) {
  const page = usePage<'/pages/min/poster/Bargain-price/Bargain-price'>()
  const { open_id: project_id = '', from_member_id = 0, hdf } = page.query
  const isHelper = same(hdf, 9)
  if (isHelper) page.invitesTo({ cepin: Cepin.bargain, integral_id: project_id })
  const help = ref<number>(Help.cut)

  const activity = useLoading(
    () => bargainInfo({ project_id, from_id: from_member_id }),
    answer => answer.data,
  )
  function askForHelp() {
    help.value = Help.cut
    invite()
  }
  let asked = false
  keepCurrent(async () => {
    await activity.again()
    if (asked || !isHelper || !same(activity.value?.status, BargainStatus.running)) return
    asked = true
    page.later(100, askForHelp)
  })

  function helped() {
    help.value = Help.ownBargain
    void activity.again()
  }
  events.on('bargain_helped', helped)

  const cut = oneAtATime(async () => {
    if (!signedIn()) return
    const answer = await withLoading('加载中', bargainHelp({ project_id, member_id: from_member_id }))
    if (isOk(answer)) void toast('砍价成功', { icon: 'success' })
    else if (same(answer.code, HelpCode.done)) void toast(answer.msg)
    else return void succeeded(answer)
    helped()
  })

  const ownBargain = useBargain()
  const startAgain = oneAtATime(async () => {
    // A helper gets a bargain of their own, instead of starting the friend's anew.
    if (isHelper) return ownBargain(project_id)
    if (await stepOn(activity.again, joinBargain({ project_id }))) void toast('参与成功', { icon: 'success' })
  })

  /** Whoever passes it on invites to the same bargain, not to one of their own. */
  function invitation() {
    const { status, share } = activity.value ?? {}
    if (!currentMember()) return void toast('请登录')
    if (same(status, BargainStatus.won)) return void toast('活动已完成')
    if (same(status, BargainStatus.over)) return void toast('活动已结束')
    const owner = isHelper ? from_member_id : currentMember()!.id
    const href = shareLink(page.route, { open_id: project_id, from_member_id: owner, hdf: 9 })
    return { title: share?.desc, label: share?.title, img_src: share?.img, href }
  }

  return reactive({ isHelper, help, activity, askForHelp, cut, startAgain, invitation })
}
