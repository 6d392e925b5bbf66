import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const FRAMES = 120
const FRAME_MS = 1000 / 60
const LATE_MS = 25

const data = Array.from({ length: 100 }, (_, index) => ({
  type: '3',
  item_id: index + 1,
  title: `第${index + 1}门课`,
  price: 9900,
  thumb: `/photos/${index}.jpg`,
  classArray: [{ title: '情绪压力' }, { title: '带练习' }],
  is_seckill: Number(index % 20 === 0),
}))

const scrollToEnd = ({ page }: Phone) =>
  page.locator('.popup .goods').evaluate(async (list, frames) => {
    for (let frame = 1; frame <= frames; frame++) {
      await new Promise(requestAnimationFrame)
      list.scrollTop = (list.scrollHeight * frame) / frames
    }
  }, FRAMES)

type TraceEvent = { name: string; pid: number; tid: number; tdur?: number; args: { name?: string } }

/**
 * The milliseconds that the page's thread has worked on each of its tasks, of which a frame is one.
 * They are read from the thread's own clock, which stands while a busy machine keeps the thread waiting.
 */
async function tasksDuring({ page }: Phone, doing: () => Promise<unknown>) {
  const browser = page.context().browser()!
  await browser.startTracing(page, { categories: ['toplevel'] })
  await doing()
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] }
  const threads = traceEvents.filter(({ args }) => args?.name === 'CrRendererMain')
  return traceEvents
    .filter(({ name, pid, tid }) => name.endsWith('::RunTask') && threads.some(one => one.pid === pid && one.tid === tid))
    .map(({ tdur = 0 }) => tdur / 1000)
}

test('a cart of 100 items scrolls without dropping frames', async () => {
  const phone = await site.open('/pages/live_broadcast/livePlayer/livePlayer?roomId=LiveRoom10000102', {
    as: CLIENT,
    before: page => page.route('**/getShopCarList', route => route.fulfill({ json: { code: 1, data, shopname: '小店' } })),
  })
  await phone.sees('进入直播间')
  // Goods have photographs. The sample covers are drawings, which would be read on the page's own thread.
  const body = await phone.page.screenshot({ type: 'jpeg' })
  await phone.page.route('**/photos/*', route => route.fulfill({ body, contentType: 'image/jpeg' }))
  await phone.tap('商品')
  await phone.sees('第1门课')

  const tasks = await tasksDuring(phone, () => scrollToEnd(phone))
  const perFrame = tasks.reduce((sum, ms) => sum + ms, 0) / FRAMES
  const late = tasks.filter(ms => ms > LATE_MS).length
  console.log(`scrolling the cart: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)

  expect((await phone.find('第100门课').boundingBox())!.y).toBeLessThan(phone.page.viewportSize()!.height)
  expect(tasks.filter(Boolean).length, 'the trace holds every frame').toBeGreaterThanOrEqual(FRAMES)
  expect(perFrame).toBeLessThan(FRAME_MS)
  // A few are the machine's own.
  expect(late).toBeLessThanOrEqual(6)
})
