import { expect, test } from 'vitest'
import { scanPoster } from './posters'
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

  expect(await scanPoster(phone, '保存海报')).toBe(`${site.url}/index.html#${SHOP}?from_member_id=2`)

  await phone.tap('取消')
  await phone.tap('我的优惠券')
  await phone.reaches('/pages/min/roll_package/index')
  await phone.sees('安心咨询券')
})
