import { quietly } from '@/core/answers'
import { streamState } from '@/features/kit/liveEntry/api'
import { LiveEntryCode, NO_SHOW_YET, SHOW_OVER } from '@/features/live/entry/api'
import type { ViewerRoom } from '@/features/live/room/viewerRoom'
import { same } from '@/platform/basics'
import { pages, usePage } from '@/platform/pages'

const Ending = { unreadable: 1, notLive: 2, over: 3, refused: 4 } as const
const NO_SHOW: Record<string, number> = { [SHOW_OVER]: Ending.over, [NO_SHOW_YET]: Ending.notLive }

/** Who can't watch, or for whom there is nothing to watch, reads why in place of the room. */
export function useEnding({ id, entry, group }: ViewerRoom, playback: { connected: boolean }) {
  const page = usePage()
  const end = (type: number) => page.whenOnTop(() => pages.replace('/pages/live_broadcast/End-of-live/End-of-live', { type }))

  async function checkStream() {
    const answer = await quietly(streamState({ StreamName: id }))
    if (answer?.StreamState && answer.StreamState !== 'active' && !group.isOver) end(Ending.notLive)
  }

  let hasWatched = false
  entry.on('granted', () => (hasWatched = true))
  entry.on('answered', ({ verdict, code, reason }) => {
    // An anchor who is away for a moment comes back to those who watch.
    if (verdict !== 'refused') return playback.connected || checkStream()
    if (same(code, LiveEntryCode.unreadable)) return end(Ending.unreadable)
    const noShow = NO_SHOW[reason]
    // Where another live is announced, the server says only that none runs: who has watched reads that this one is over.
    end(noShow && hasWatched ? Ending.over : (noShow ?? Ending.refused))
  })
}
