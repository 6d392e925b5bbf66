import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const WATCHED_FOR = 700

/** The longest time that one frame of the picture stood, from now on. */
const longestStill = ({ page }: Phone, ms: number) =>
  page.locator('video').evaluate(async (video: HTMLVideoElement, ms) => {
    const frames = [performance.now()]
    const count = () => video.requestVideoFrameCallback(() => (frames.push(performance.now()), count()))
    count()
    await new Promise(done => setTimeout(done, ms))
    return Math.round(Math.max(...[...frames, performance.now()].slice(1).map((time, index) => time - frames[index]!)))
  }, ms)

/** From the next tap to the first frame that holds a sheet. */
const timeToSheet = ({ page }: Phone) =>
  page.evaluate(async () => {
    const tap = await new Promise<Event>(tapped => addEventListener('pointerup', tapped, { once: true, capture: true }))
    do await new Promise(requestAnimationFrame)
    while (!document.querySelector('.popup:not([inert])'))
    return Math.round(performance.now() - tap.timeStamp)
  })

test('a sheet opens within 100 ms of its first tap, and the picture behind it never stalls', { retry: 2 }, async () => {
  const phone = await site.open('/pages/live_broadcast/livePlayer/livePlayer?roomId=LiveRoom10000102', { as: CLIENT })
  await phone.sees('进入直播间')
  await phone.settle()
  const whileQuiet = await longestStill(phone, 3 * WATCHED_FOR)

  for (const button of ['礼物', '在线观众', '更多']) {
    const { x, y, width, height } = (await phone.find(button).boundingBox())!
    const measured = Promise.all([timeToSheet(phone), longestStill(phone, WATCHED_FOR)])
    await phone.page.waitForTimeout(100)
    await phone.page.touchscreen.tap(x + width / 2, y + height / 2)
    const [took, still] = await measured
    console.log(`${button}: open after ${took} ms; the picture stood ${still} ms at most, and ${whileQuiet} ms without a sheet`)
    expect(took).toBeLessThan(100)
    // What it does without a sheet is the machine's own.
    expect(still).toBeLessThan(whileQuiet + 100)
    await phone.page.keyboard.press('Escape')
    await phone.page.locator('.popup').waitFor({ state: 'detached' })
  }
})
