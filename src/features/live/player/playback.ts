import { reactive } from 'vue'
import { quietly, reasonOf, succeeded } from '@/core/answers'
import { NO_CONNECTION } from '@/core/loading'
import { throttle } from '@/core/taps'
import { TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import { streamAddresses } from '@/features/live/entry/api'
import type { ViewerRoom } from '@/features/live/room/viewerRoom'
import { PlatformError } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { type StreamPlayer, streams } from '@/platform/streams'
import { useGivingWay } from './givingWay'

export const CUT_OFF = '直播画面已中断'
const RESTART_EVERY = 3000
const RESTART_AFTER = 1000

interface Playback {
  /** Only the room's "Preview" begins it. */
  waits?: boolean
  player?: StreamPlayer
  /** Which of a stream's addresses the player takes. */
  plays?: 'flv' | 'webrtc'
  /** Called when the stream has gone for good. Without this function, the viewer leaves the room. */
  lost?: () => unknown
}

/** Plays the room's stream for as long as the entry lets the viewer watch. */
export function useStreamPlayback(room: ViewerRoom, { waits, player = streams.player(), plays = 'flv', lost }: Playback = {}) {
  const page = usePage()
  const playback = reactive({
    connected: false,
    playing: false,
    failure: '',
    start,
    stop,
    show: (view: HTMLElement | null) => player.show(view),
  })
  let wanted = !waits

  async function start() {
    playback.failure = ''
    const answer = await quietly(streamAddresses({ type: 1, roomnumber: room.id }))
    if (room.group.isOver) return
    if (!answer) return void (playback.failure = NO_CONNECTION)
    const address = succeeded(answer) && answer.data?.[plays]
    if (!address) return void (playback.failure = reasonOf(answer))
    const { webrtc = '' } = answer.data ?? {}
    try {
      // An older iPhone plays no FLV.
      await player.play(address).catch(error => {
        if (error.code !== 'unavailable' || !webrtc || webrtc === address) throw error
        return player.play(webrtc)
      })
      playback.connected = true
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      playback.failure = error.message
    }
  }

  function stop() {
    player.stop()
    playback.connected = playback.playing = false
  }

  const restart = throttle(() => {
    wanted = true
    playback.connected = false
    page.later(RESTART_AFTER, () => room.entry.comeBack())
  }, RESTART_EVERY)

  room.entry.on('granted', () => wanted && !playback.connected && start())
  room.entry.on('answered', ({ verdict }) => verdict !== 'granted' && stop())
  if (waits) room.group.hear('Preview', restart)
  room.group.when('over', () => player.stop())

  useGivingWay(stop, () => room.entry.comeBack())

  player.on('playing', () => (playback.playing = true))
  player.on('lag', () => toast('请检查网络连接是否正常', { momentary: true }))
  player.on('noData', () => toast('主播当前网络不佳', { momentary: true }))
  player.on('autoplayBlocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))
  // The show is over, or goes on under new terms: the entry knows.
  player.on('closed', () => {
    stop()
    room.entry.comeBack()
  })
  player.on('disconnected', lost ?? (() => (void toast(CUT_OFF), room.leave())))
  return playback
}
