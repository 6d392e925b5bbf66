import { memberById } from '@server/world/account/members'
import { couponsOf } from '@server/world/money/coupons'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { loginStorage } from '@/platform/login'

const PAGE = '/pages/min/voucher/voucher'
const SMALL = '线下课新学员代金券'

test('a claimed voucher is held once, and is chosen with its worth in CNY', async () => {
  const app = await startApp(PAGE, {}, { as: COUNSELLOR })
  expect(app.text()).toContain('已领完')
  await app.tap('立即领取')
  expect(app.text()).toContain('感谢您的领取')
  await app.back()
  expect(app.text()).toMatch(new RegExp(`${SMALL}.*?已领取`))

  await app.open(PAGE, { type: 3, id: 7 })
  await app.tap(SMALL)
  const held = couponsOf(memberById(2)!).find(({ definition }) => definition.title === SMALL)!
  expect([loginStorage.get('coupon_num'), loginStorage.get('bargain_id'), app.routes().length]).toEqual([10, held.id, 1])
  expect(app.requests('getUsableCoupons')[0]?.fields.id).toBe('7')
})

test("one's own vouchers lead to those on offer, and show what was claimed there", async () => {
  const app = await startApp(PAGE, { type: 2 }, { as: CLIENT })
  for (const text of ['立即领取', '立即领取']) await app.tap(text)
  await app.back()
  await app.back()
  expect(app.text()).toMatch(new RegExp(`我的代金券.*${SMALL}\\s*未使用\\s*¥10\\.00`))
})

test('with nothing on offer there is neither box nor badge', async () => {
  const app = await startApp(PAGE, { type: 2 }, { as: CLIENT, replies: { 'Voucher/getCouponsRule': { code: 1, data: [] } } })
  expect(app.text()).not.toMatch(/立即领取|领券/)
})
