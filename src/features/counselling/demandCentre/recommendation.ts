import { ref } from 'vue'
import { isOk, listOf, succeeded } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { oneAtATime } from '@/core/taps'
import { pause } from '@/core/time'
import type { ReferralMessage } from '@/features/counselling/needForm/api'
import { DemandListType, needList } from '@/features/counselling/needs/api'
import { useHandedNeed } from '@/features/counselling/needs/records'
import { openClaimedNeeds } from '@/features/counselling/needs/routes'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'
import { claimNeed } from './api'

const SHOWS_AFTER = 70
const NEEDS_OPEN_AFTER = 260

/** A need that its client's app has sent to this counsellor, offered over whatever page is open. */
export function useRecommendation() {
  const page = usePage()
  const need = useHandedNeed<ReferralMessage>()
  const shown = ref(false)
  page.later(SHOWS_AFTER, () => (shown.value = true))
  page.onBack(() => true)

  function close() {
    shown.value = false
    if (pages.stack().length > 1) pages.back(1, { anim: 'zoom-fade-in', ms: 200 })
    else pages.switchTab(HOME)
  }

  let claiming = false
  /** Its client may have called it off, or another counsellor may have been quicker. */
  async function closeIfGone() {
    if (!need || claiming) return
    const open = await needList({ type: DemandListType.open, status: 0, page: 1, num: 100 })
    if (!isOk(open) || Number(open.count) > 100 || listOf(open.data).some(({ id }) => same(id, need.id))) return
    if (claiming || !page.isOnTop()) return
    void toast('该需求已被领取或已结束')
    close()
  }
  keepCurrent(closeIfGone)

  const claim = oneAtATime(async ({ id, gradetype }: ReferralMessage) => {
    claiming = true
    claiming = succeeded(await withLoading('', claimNeed({ id, gradetype })).finally(() => (claiming = false)))
    if (!claiming) return closeIfGone()
    void toast('领取成功')
    // A call or the next recommendation may have opened over it.
    if (!page.isOnTop()) return page.whenOnTop(close)
    close()
    await pause(NEEDS_OPEN_AFTER)
    openClaimedNeeds()
  })

  return { need, shown, close, claim }
}
