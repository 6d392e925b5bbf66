/** The live rooms that sell, as a viewer and as their anchor have them. */
import { memberById } from '@server/world/account/members'
import { onTestFinished } from 'vitest'
import { pages } from '@/platform/pages'
import { ANCHOR, type App, CLIENT, type Start, startApp } from './app'
import { nothingScheduled } from './livePages'
import { typePin } from './paying'

const BELOW = '/pages/min/shield/shield'

/** The client, with coins for everything, in the selling room that is always on air. Member 3 has shared it. */
export async function inSellingRoom({ world, ...o }: Start = {}) {
  const app = await startApp(BELOW, {}, { as: CLIENT, ...o, world: () => ((memberById(1)!.coins = 1_000_000), world?.()) })
  await app.open('/pages/live_broadcast/livePlayer/livePlayer', { roomId: 'LiveRoom10000102', from_member_id: 3 })
  await app.wait(1000)
  return app
}

/** The anchor on the pusher's set-up screen. */
export async function inOwnRoom(o: Start = {}) {
  const app = await startApp(BELOW, {}, { as: ANCHOR, world: nothingScheduled, ...o })
  await app.open('/pages/live_broadcast/livePusher/livePusher', { type: 2, roomId: 'LiveRoom10000003', flowNumber: 'f3' })
  await app.wait(300)
  // A page that goes ends its show, for which it needs the server.
  onTestFinished(() => (pages.relaunch(BELOW), app.wait()))
  return app
}

/** Taps a way to pay in the payment chooser of a live room. */
export async function payWithCoins(app: App) {
  await app.tap('Quarni币支付')
  await app.tap('立即支付')
  await typePin(app)
}
