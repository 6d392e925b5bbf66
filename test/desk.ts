/** The anchor at the console of a live that runs from a browser. */
import { FREE_LIVE } from '@server/world/live/seeds'
import { onTestFinished } from 'vitest'
import { pages } from '@/platform/pages'
import { type App, type Start, startApp } from './app'

export const CONSOLE = '/pages/live_broadcast/pc_livePlayer/pc_beginshow2'
export const PLAIN_CONSOLE = '/pages/live_broadcast/pc_livePlayer/pc_beginshow'
export const CONSOLE_ROOM = FREE_LIVE
export const ELSEWHERE = '/pages/customer_service/abc/abc'

export async function signInAtDesk(app: App) {
  await app.tap('验证码登录')
  await app.type('请输入手机号', '13800000003')
  await app.type('请输入验证码', '888888')
  await app.tap('登录')
  await app.wait(900)
}

/** With the free live chosen, and the device check closed. */
export async function atDesk(o: Start = {}, route: typeof CONSOLE | typeof PLAIN_CONSOLE = CONSOLE) {
  const app = await startApp(route, {}, o)
  onTestFinished(() => (pages.relaunch(ELSEWHERE), app.wait()))
  await signInAtDesk(app)
  await chooseLive(app)
  await app.tap('关闭')
  return app
}

/** Chooses the free live. */
export async function chooseLive(app: App) {
  const select = app.all('select')[0] as HTMLSelectElement
  select.selectedIndex = 1
  select.dispatchEvent(new Event('change'))
  await app.tap('立即开始直播')
  await app.wait(1500)
}

export async function onAir(o: Start = {}) {
  const app = await atDesk(o)
  await app.tap('开始直播')
  await app.tap('确定')
  return app
}
