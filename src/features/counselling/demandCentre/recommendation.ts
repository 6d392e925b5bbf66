import { ref } from 'vue'
import { succeeded } from '@/core/answers'
import { oneAtATime } from '@/core/taps'
import { pause } from '@/core/time'
import type { ReferralMessage } from '@/features/counselling/needForm/api'
import { useHandedNeed } from '@/features/counselling/needs/records'
import { openClaimedNeeds } from '@/features/counselling/needs/routes'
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

  const claim = oneAtATime(async ({ id, gradetype }: ReferralMessage) => {
    if (!succeeded(await withLoading('', claimNeed({ id, gradetype })))) return
    void toast('领取成功')
    // A call or the next recommendation may have opened over it.
    if (!page.isOnTop()) return page.whenOnTop(close)
    close()
    await pause(NEEDS_OPEN_AFTER)
    openClaimedNeeds()
  })

  return { need, shown, close, claim }
}
