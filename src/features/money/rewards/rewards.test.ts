import { memberById } from '@server/world/account/members'
import { ANCHOR, type App, NEWCOMER, startApp } from '@test/app'
import { unheard } from '@test/network'
import { expect, test, vi } from 'vitest'
import { presidentDeposit } from './api'

const SCHOLARSHIP = '/pages/min/my/scholarship/scholarship'
const CLAIM = 'getMyAwardCollect'
const BALANCE = 1_520_000
const gained = () => memberById(3)!.amount - BALANCE

async function watchFor(app: App, ms: number) {
  app.all('video')[0]!.dispatchEvent(new Event('playing'))
  await app.wait(ms)
}

test.for([
  [SCHOLARSHIP, 3, '领取', 300, /明日可领.*\+¥3\.00/],
  [SCHOLARSHIP, 1, '领取', 1500, /明日可领.*已释放押金/],
  [SCHOLARSHIP, 4, '领取', 600, /明日可领.*\+¥6\.00.*\+¥6\.00/],
  ['/pages/min/my/scholarship/deposit', 3, '点击领取', 300, /今日可领\s*0\.00\s*基数.*-¥3\.00\s*余额：¥997\.00/],
] as const)('%s of kind %i pays after the whole time', async ([route, istype, button, fen, after]) => {
  const app = await startApp(route, { istype }, { as: ANCHOR })
  await app.tap(button)
  await app.wait(10_000)
  await watchFor(app, 5900)
  expect(gained()).toBe(0)
  await app.wait(2000)
  expect(gained()).toBe(fen)
  await app.tap('确定')
  expect(app.text()).toMatch(after)
})

test('the video rests while another page covers it', async () => {
  const app = await startApp(SCHOLARSHIP, { istype: 3 }, { as: ANCHOR })
  await app.tap('领取')
  const video = app.all('video')[0] as HTMLVideoElement
  const [play, pause] = [vi.spyOn(video, 'play').mockResolvedValue(), vi.spyOn(video, 'pause').mockReturnValue()]
  await app.open(SCHOLARSHIP, { istype: 1 })
  expect([pause.mock.calls.length, play.mock.calls.length]).toEqual([1, 0])
  await app.back()
  expect(play).toHaveBeenCalledTimes(1)
})

test('a second video on the same day plays, and earns nothing', async () => {
  const app = await startApp(SCHOLARSHIP, { istype: 1 }, { as: ANCHOR })
  await app.tap('领取')
  await watchFor(app, 7000)
  for (const text of ['确定', '明日可领']) await app.tap(text)
  expect(app.toast()).toBe('今日已领取')
  await watchFor(app, 7000)
  expect([app.toast(), gained()]).toEqual(['今日已领取，请明天再来', 1500])
})

test('a claim whose answer is lost is told as unconfirmed, and the page shows what became of it', async () => {
  const app = await startApp(SCHOLARSHIP, { istype: 1 }, { as: ANCHOR, replies: { [CLAIM]: unheard(presidentDeposit.collect) } })
  await app.tap('领取')
  await watchFor(app, 7000)
  expect(app.toast()).toBe('领取结果未确认，请在明细中核对')
  expect(app.text()).toMatch(/明日可领.*¥45\.00\s*已释放押金/)
})

test('a video that is given up sends no claim; the back key asks too', async () => {
  const app = await startApp(SCHOLARSHIP, { istype: 1 }, { as: ANCHOR })
  await app.tap('领取')
  await watchFor(app, 5000)
  await app.back()
  for (const text of ['取消', '关闭', '确定']) await app.tap(text)
  expect(app.toast()).toBe('视频没有播放完，奖励领取失败')
  await app.wait(3000)
  expect([app.requests(CLAIM).length, app.requests('getMyAwardVideo').length]).toEqual([0, 2])
})

test('time that runs out under the question is not told as a failure', async () => {
  const app = await startApp(SCHOLARSHIP, { istype: 1 }, { as: ANCHOR })
  await app.tap('领取')
  await watchFor(app, 5000)
  await app.tap('关闭')
  await app.wait(1200)
  await app.tap('确定')
  await app.wait(500)
  expect([app.toast(), gained()]).toEqual([undefined, 1500])
})

test('with nothing to claim the button explains, and no video starts', async () => {
  const app = await startApp(SCHOLARSHIP, {}, { as: NEWCOMER })
  await app.tap('领取')
  expect(app.text()).toContain('当前没有可领取的额度')
  expect(app.all('video')).toEqual([])
})
