import { reactive } from 'vue'
import { quietly, reasonOf, succeeded } from '@/core/answers'
import { NO_CONNECTION } from '@/core/loading'
import { throttle } from '@/core/taps'
import { TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import { getLiveAddress } from '@/features/live/entry/api'
import type { ViewerRoom } from '@/features/live/room/viewerRoom'
import { PlatformError } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { streams } from '@/platform/streams'

const RESTART_EVERY = 3000
const RESTART_AFTER = 1000

/** Plays the room's stream once the entry is granted. A page that `waits` does so only after the room's "Preview". */
export function usePlayback(room: ViewerRoom, { waits }: { waits: boolean }) {
  const page = usePage()
  const player = streams.player()
  const playback = reactive({ playing: false, failure: '', start, show: (view: HTMLElement | null) => player.show(view) })
  let wanted = !waits

  async function start() {
    playback.failure = ''
    const answer = await quietly(getLiveAddress({ type: 1, roomnumber: room.id }))
    if (room.group.isOver) return
    if (!answer) return void (playback.failure = NO_CONNECTION)
    if (!succeeded(answer) || !answer.data?.flv) return void (playback.failure = reasonOf(answer))
    try {
      await player.play(answer.data.flv)
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      playback.failure = error.message
    }
  }

  const restart = throttle(() => {
    wanted = true
    page.later(RESTART_AFTER, () => room.entry.enter())
  }, RESTART_EVERY)

  room.entry.on('granted', () => wanted && start())
  if (waits) room.group.hear('Preview', restart)
  room.group.when('over', () => player.stop())

  player.on('playing', () => (playback.playing = true))
  player.on('lag', () => toast('请检查网络连接是否正常'))
  player.on('noData', () => toast('主播当前网络不佳'))
  player.on('autoplayBlocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))
  player.on('disconnected', () => room.leave())
  return playback
}
