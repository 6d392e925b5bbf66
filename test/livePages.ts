/** The app's member on the pages of a live room. */
import { roomOf } from '@server/world/live/lives'
import { roomNumberFor } from '@server/world/live/seeds'
import { onTestFinished } from 'vitest'
import { h } from 'vue'
import { PUSHED } from '@/features/live/group/group'
import More from '@/features/live/panel/More.vue'
import type { ViewerHost } from '@/features/live/room/hosts'
import type { PopupName } from '@/features/live/room/popups'
import { useViewerRoom, type ViewerRoom } from '@/features/live/room/viewerRoom'
import { pages } from '@/platform/pages'
import { ANCHOR, type App, CLIENT, showPart, type Start, startApp } from './app'

export const BELOW = '/pages/min/shield/shield'
export const PLAYER_PAGE = '/pages/live_broadcast/livePlayer/livePlayer'

export const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)

/** The client in that anchor's pushed show, once header and bar have come. */
export async function onPlayer(anchorId = 102, o: Start = {}) {
  const app = await startApp(BELOW, {}, { as: CLIENT, ...o })
  await app.open(PLAYER_PAGE, { roomId: roomNumberFor(anchorId), member_id: anchorId })
  await app.wait(1000)
  return app
}

export async function goLive(app: App) {
  await app.tap('开始视频直播')
  await app.wait(1200)
}

/** For a start that offers no scheduled live. */
export const nothingScheduled = () => void (roomOf(3)!.appointments = [])

/** The anchor in their own room, at the set-up or on air. */
export async function onPusher({ live, query, ...o }: Start & { live?: boolean; query?: object } = {}) {
  const app = await startApp(BELOW, {}, { as: ANCHOR, world: nothingScheduled, ...o })
  const address = { roomId: roomNumberFor(3), flowNumber: 'f3', definition: 4, ...query }
  await app.open('/pages/live_broadcast/livePusher/livePusher', address)
  await app.wait(300)
  // A page that goes ends its show, for which it needs the server.
  onTestFinished(() => (pages.relaunch(BELOW), app.wait()))
  if (live) await goLive(app)
  return app
}

/** The panel alone, in a viewer's room with these values. */
export async function withPanel(host: ViewerHost, anchorId = 102) {
  let room!: ViewerRoom
  const page = { setup: () => ((room = useViewerRoom(host, { roomId: roomNumberFor(anchorId) })), () => h(More)) }
  const world = () => (roomOf(anchorId)!.show!.kind = host.kind === PUSHED ? 'pushed' : 'interactive')
  const app = await showPart(page, { as: CLIENT, world })
  await app.wait(1000)
  return { app, room, open: (name: PopupName) => (room.popups.toggle(name, true), app.wait()) }
}
