import { succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { BargainCode, joinBargain } from './api'

/** Takes part in a course's bargain, and leads to it: a moment after the member has `joined`, at once where they had before. */
export function useBargain() {
  const page = usePage()
  const open = (open_id: Numeric) => page.isOnTop() && pages.open('/pages/min/poster/Bargain-price/Bargain-price', { open_id })

  return oneAtATime(async (id: Numeric, joined?: () => unknown) => {
    const answer = await joinBargain({ project_id: id })
    if (same(answer.code, BargainCode.joined)) return void open(id)
    if (!succeeded(answer)) return
    joined?.()
    void toast('参与成功', { icon: 'success' })
    page.later(600, () => open(id))
  })
}
