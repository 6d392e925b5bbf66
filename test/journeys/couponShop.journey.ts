import { readFile } from 'node:fs/promises'
import decodeQR from 'qr/decode.js'
import { expect, test } from 'vitest'
import { COUNSELLOR, site } from './site'

const SHOP = '/pages/min/roll_package/hud'

test('a coupon is bought, the invitation that follows can be scanned, and the wallet holds the coupon', async () => {
  const phone = await site.open(SHOP, { as: COUNSELLOR })
  await phone.tap('购买')
  await phone.tap('已阅')
  await phone.tap('立即下单')
  await phone.tap('微信支付')
  await phone.tap('立即付款')
  await phone.tap('确认支付')
  await phone.sees('保存海报')
  expect(phone.requests('/Coupons/pay')).toHaveLength(1)

  const [download] = await Promise.all([phone.page.waitForEvent('download'), phone.tap('保存海报')])
  const poster = await phone.page.evaluate(
    async bytes => {
      const picture = await createImageBitmap(new Blob([Uint8Array.from(atob(bytes), letter => letter.charCodeAt(0))]))
      const { width, height } = picture
      const pen = new OffscreenCanvas(width, height).getContext('2d')!
      pen.drawImage(picture, 0, 0)
      return { width, height, data: new Uint8Array(pen.getImageData(0, 0, width, height).data) }
    },
    await readFile(await download.path(), 'base64'),
  )
  expect(decodeQR(poster)).toBe(`${site.url}/index.html#${SHOP}?from_member_id=2`)

  await phone.tap('取消')
  await phone.tap('我的优惠券')
  await phone.reaches('/pages/min/roll_package/index')
  await phone.sees('安心咨询券')
})
