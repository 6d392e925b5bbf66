import decodeQR from 'qr/decode.js'
import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const PROFILE = '/pages/new_counsel/consult/consult_details'

/** What the code in the lower right corner of the business card says. */
async function scan({ page }: Phone) {
  const { data, ...size } = await page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
    const [left, top, side] = [516, 716, 88].map(rpx => (rpx * canvas.width) / 660) as [number, number, number]
    const { width, height, data } = canvas.getContext('2d')!.getImageData(left, top, side, side)
    return { width, height, data: [...data] }
  })
  return decodeQR({ ...size, data: Uint8Array.from(data) })
}

test('a business card is saved as a picture, and its code opens that profile for a visitor', async () => {
  const phone = await site.open(`${PROFILE}?member_id=3`, { as: CLIENT })
  await phone.tap('名片')
  const [download] = await Promise.all([phone.page.waitForEvent('download'), phone.tap('保存海报')])
  expect(download.suggestedFilename()).toMatch(/\.(png|jpe?g)$/)

  const visitor = await site.open(new URL(await scan(phone)).hash.slice(1))
  await visitor.sees('陈知远')
  expect(await visitor.route()).toBe(PROFILE)
})
