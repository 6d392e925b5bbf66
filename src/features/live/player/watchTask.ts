import { quietly, succeeded } from '@/core/answers'
import type { ViewerRoom } from '@/features/live/room/viewerRoom'
import { rewardWatching } from '@/features/live/talk/api'
import { usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'

const TEN_MINUTES = 600_000

/** Ten unbroken minutes in the room earn points. */
export function useWatchTask({ entry, group, popups, fromMemberId }: ViewerRoom) {
  const page = usePage()
  let cancel = () => {}

  async function complete() {
    if (!hasToken()) return
    const answer = await quietly(rewardWatching({ from_id: fromMemberId || 0 }))
    if (answer && succeeded(answer) && Number(answer.integral) > 0) popups.open('orValue_code_Modal', Number(answer.integral))
  }

  entry.on('granted', () => {
    cancel()
    cancel = page.later(TEN_MINUTES, complete)
  })
  group.when('away', () => cancel())
  group.when('over', () => cancel())
}
