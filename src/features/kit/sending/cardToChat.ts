import { oneAtATime } from '@/core/taps'
import { toast, withLoading } from '@/platform/feedback'
import type { Target } from '@/platform/im'
import { usePage } from '@/platform/pages'
import type { ChatCustomMessage } from './cards'
import { sendCard } from './send'

const BEFORE_LEAVING_MS = 800

/** For a page on which one card is chosen for a chat: once it has gone, the page goes back to where it came from. */
export function useCardToChat() {
  const page = usePage()
  let sent = false

  const send = oneAtATime(async (to: Target, card: ChatCustomMessage) => {
    if (sent || !(await withLoading('', sendCard(to, card)))) return
    sent = true
    void toast('分享成功', { mask: true, ms: BEFORE_LEAVING_MS })
    page.later(BEFORE_LEAVING_MS, () => page.whenOnTop(page.close))
  })
  return { send, isSent: () => sent }
}
