import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const FRAMES = 120
const FRAME_MS = 1000 / 60

const data = Array.from({ length: 100 }, (_, index) => ({
  type: '3',
  item_id: index + 1,
  title: `第${index + 1}门课`,
  price: 9900,
  // The sample covers are drawings, which unlike photographs are read on the page's own thread: so they repeat.
  thumb: `/sample/cover/${index % 12}.svg`,
  classArray: [{ title: '情绪压力' }, { title: '带练习' }],
  is_seckill: Number(index % 20 === 0),
}))

/** Of so many frames, in which the cart is scrolled from end to end or left alone. */
const lateFrames = ({ page }: Phone, scrolling: boolean) =>
  page.locator('.popup .goods').evaluate(
    async (list, [count, scrolling]) => {
      const frames: number[] = []
      while (frames.length < count) {
        frames.push(await new Promise(requestAnimationFrame))
        if (scrolling) list.scrollTop = (list.scrollHeight * frames.length) / count
      }
      return frames.filter((time, index) => index > 0 && time - frames[index - 1]! > 25).length
    },
    [FRAMES, scrolling] as const,
  )

/** Gives the way to the milliseconds that the page's thread has worked, which a busy machine doesn't add to. */
async function workClock({ page }: Phone) {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
}

test('a cart of 100 items scrolls without dropping frames', { retry: 2 }, async () => {
  const phone = await site.open('/pages/live_broadcast/livePlayer/livePlayer?roomId=LiveRoom10000102', {
    as: CLIENT,
    before: page => page.route('**/getShopCarList', route => route.fulfill({ json: { code: 1, data, shopname: '小店' } })),
  })
  await phone.sees('进入直播间')
  await phone.tap('商品')
  await phone.sees('第1门课')

  const worked = await workClock(phone)
  const before = await worked()
  const passes = [await lateFrames(phone, true)]
  const perFrame = ((await worked()) - before) / FRAMES
  const atRest = await lateFrames(phone, false)
  while (passes.length < 3) passes.push(await lateFrames(phone, true))
  console.log(
    `late frames of ${FRAMES}: ${passes.join(', ')} scrolling, ${atRest} at rest; ${perFrame.toFixed(1)} ms of work a frame`,
  )

  expect((await phone.find('第100门课').boundingBox())!.y).toBeLessThan(phone.page.viewportSize()!.height)
  expect(perFrame).toBeLessThan(FRAME_MS * 0.75)
  // Those at rest, and a few more, are the machine's own.
  expect(Math.min(...passes)).toBeLessThanOrEqual(atRest + 6)
})
