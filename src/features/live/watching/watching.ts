import { shallowRef } from 'vue'
import { isOk, quietly, succeeded } from '@/core/answers'
import { browserLiveState, BrowserLiveState } from '@/features/live/entry/api'
import { useViewerStage } from '@/features/live/interactive/viewerStage'
import { type LiveDetail, scheduledLiveDetail } from '@/features/live/products/api'
import { useViewerRoom } from '@/features/live/room/viewerRoom'
import { tellPoorLine } from '@/features/live/stage/media'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { rtc } from '@/platform/rtc'
import { bindSharer } from './api'
import type { ViewerForm } from './forms'

/** A viewer's stay in a room that is anchored from a browser, also before the live begins. */
export function useWatching({ host, cameraAtFirst, leavesAfterEnd }: ViewerForm) {
  const page = usePage()
  const { roomId, appointment_id, HostID, share_id } = page.query
  const room = useViewerRoom(host, { roomId, anchorId: HostID, appointmentId: appointment_id, shareId: share_id })
  const { anchor, entry, group } = room

  const media = rtc.room('live')
  const soundBlocked = shallowRef(false)
  tellPoorLine(media)
  media.on('reconnecting', () => toast('当前网络状态不佳', { momentary: true }))
  media.on('autoplayBlocked', () => (soundBlocked.value = true))

  /** Nothing where the server hasn't said. */
  async function isOnAir() {
    const state = await quietly(browserLiveState({ type: 2, group_id: group.id }))
    group.heed(state)
    return state && isOk(state) ? same(state.data, BrowserLiveState.onAir) : undefined
  }

  const viewing = useViewerStage(room, media, {
    cameraAtFirst,
    isOver: async () => (await isOnAir()) === false,
    ended() {
      void toast('直播已关闭')
      page.later(leavesAfterEnd, () => room.showEnded())
    },
  })
  entry.on('granted', async () => {
    await room.arrival
    if (room.isInFront) await viewing.watchShow()
  })
  group.when('away', () => viewing.stage.stepDown())
  // Hardly any live begins at the second for which it was announced.
  group.when('poll', async () => {
    if (entry.state === 'waiting' && (await isOnAir()) && entry.state === 'waiting') await entry.enter()
  })

  // The anchor's card comes with the group, which may not exist before the live begins.
  entry.on('answered', () => anchor.card ?? anchor.load())
  if (Number(share_id)) void quietly(bindSharer({ from_id: share_id! }))

  /** The live as it was announced. */
  const live = shallowRef<LiveDetail>()
  async function loadLive() {
    const answer = await quietly(scheduledLiveDetail({ appointment_id: appointment_id! }))
    if (answer && succeeded(answer)) live.value = answer.data
  }
  if (appointment_id) void loadLive()

  return { room, ...viewing, soundBlocked, live }
}
