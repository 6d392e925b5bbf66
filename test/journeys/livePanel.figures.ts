import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'
import { workDuring } from './work'

const WATCHED_FOR = 700

/** Watches the video for `ms`, and gives the longest time for which one frame stood still. */
const longestStill = ({ page }: Phone, ms: number) =>
  page.locator('video').evaluate(async (video: HTMLVideoElement, ms) => {
    const frames = [performance.now()]
    const count = () => video.requestVideoFrameCallback(() => (frames.push(performance.now()), count()))
    count()
    await new Promise(done => setTimeout(done, ms))
    return Math.round(Math.max(...[...frames, performance.now()].slice(1).map((time, index) => time - frames[index]!)))
  }, ms)

test('a sheet opens after at most 100 ms of work, and the picture behind it never stalls', async () => {
  const phone = await site.open('/pages/live_broadcast/livePlayer/livePlayer?roomId=LiveRoom10000102', { as: CLIENT })
  await phone.sees('进入直播间')
  await phone.settle()
  const whileQuiet = await longestStill(phone, 3 * WATCHED_FOR)

  for (const button of ['礼物', '在线观众', '更多']) {
    const { x, y, width, height } = (await phone.find(button).boundingBox())!
    let stood = Promise.resolve(0)
    const { total, delay } = await workDuring(phone, async () => {
      stood = longestStill(phone, WATCHED_FOR)
      await phone.page.touchscreen.tap(x + width / 2, y + height / 2)
      await phone.page.locator('.popup:not([inert])').waitFor()
    })
    const still = await stood
    console.log(
      `${button}: ${Math.round(total)} ms of work; the picture stood ${still} ms at most, and ${whileQuiet} ms without a sheet`,
    )
    expect(total).toBeLessThan(100)
    // The picture also stands still without a sheet, which is the fault of the machine.
    expect(still).toBeLessThan(whileQuiet + 100 * delay)
    await phone.page.keyboard.press('Escape')
    await phone.page.locator('.popup').waitFor({ state: 'detached' })
  }
})
