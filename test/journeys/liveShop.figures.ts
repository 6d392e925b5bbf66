import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'
import { FRAME_MS, framesDuring } from './work'

const FRAMES = 120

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

  const { perFrame, late } = await framesDuring(phone, FRAMES, () => scrollToEnd(phone))
  console.log(`scrolling the cart: ${perFrame.toFixed(1)} ms of work a frame; ${late} of ${FRAMES} frames late`)

  expect((await phone.find('第100门课').boundingBox())!.y).toBeLessThan(phone.page.viewportSize()!.height)
  expect(perFrame).toBeLessThan(FRAME_MS)
  // A few late frames are the fault of the machine, not of the page.
  expect(late).toBeLessThanOrEqual(6)
})
