import { memberById, memberByMobile } from '@server/world/account/members'
import { couponsOf } from '@server/world/money/coupons'
import { fetchCoupon } from '@server/world/promotion/gifts'
import { type App, CLIENT, startApp } from '@test/app'
import { ask } from '@test/asking'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { takeGivenCoupon } from '@/features/chat/groups/api'
import { claimCoupon } from '@/features/money/coupons/api'
import { WALLET } from '@/features/money/coupons/spending'
import { claimVoucher } from '@/features/money/vouchers/api'
import { LOGIN } from '@/platform/pageTable'
import { orderCoupon } from './api'

const SHOP = '/pages/min/roll_package/hud'
const sent = (app: App, path: string) => app.requests(path).map(({ fields }) => fields)

async function confirm(app: App) {
  await app.tap('已阅')
  await app.tap('立即下单')
}

test('a free coupon comes in the envelope, once, and then stands in the wallet below', async () => {
  const app = await startApp(WALLET, {}, { as: CLIENT })
  await app.tap('领券中心')
  expect(app.requests('/tantantan')).toEqual([])
  expect(sent(app, '/coupons_sell_list')[0]).not.toHaveProperty('from_id')
  await app.tap('领取')
  await confirm(app)
  expect(app.text()).toContain('10元优惠券')
  await app.tap('关闭')
  expect((app.find('已领取') as HTMLButtonElement).disabled).toBe(true)
  await app.back()
  expect(app.route()).toBe(WALLET)
  expect(app.text()).toContain('晚安关怀券')
})

test.for([
  ['a free coupon', () => ask(4, orderCoupon, { id: 13, buy_type: 1 }), '每人限领一张'],
  ["a counsellor's trial", () => ask(4, claimCoupon, { id: 10, from_id: 101 }), '您已领取过该优惠券'],
  ['a voucher', () => ask(4, claimVoucher, { id: 41 }), '已领取该代金券，使用后可再次领取'],
] as const)("%s that was claimed and given away can't be claimed again", async ([, claim, refusal]) => {
  await startApp()
  await claim()
  const [coupon] = couponsOf(memberById(4)!)
  await ask(4, takeGivenCoupon, { id: coupon!.id })
  fetchCoupon(coupon!, 4, memberById(1)!)
  expect([(await claim()).msg, couponsOf(memberById(4)!)]).toEqual([refusal, []])
})

test('an invited member gives a coupon to somebody who must be registered first', async () => {
  const app = await startApp(SHOP, { from_member_id: 2 }, { as: CLIENT })
  expect(app.all('img[src$="invitation.svg"]')).toHaveLength(1)
  await app.back()

  // A centre coupon: its kind is 2, which in a service means a booking.
  await app.tap('购买', 3)
  await app.type('推荐人手机号', '13800000003')
  await app.tap('赠送')
  await confirm(app)
  expect(app.toast()).toBe('请输入正确的手机号')
  await app.type('赠送人手机号', '13900000009')
  await app.tap('立即下单')
  await app.tap('确认注册')
  const order = { id: '7', mobile: '13800000003', seek_mobile: '13900000009', buy_type: '2', from_id: '2' }
  expect(sent(app, '/Coupons/create')).toMatchObject([{ ...order, is: '0' }])
  expect(sent(app, '/Coupons/createWap')).toMatchObject([{ ...order, is: '1' }])

  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
  expect(couponsOf(memberByMobile('13900000009')!)).toHaveLength(1)
  await app.wait(2000)
  expect([...new Set(sent(app, '/coupons_sell_list').map(fields => fields.from_id))]).toEqual(['2', '0'])
  expect(app.text()).toContain('保存海报')
})

test('iOS buys nothing', async () => {
  const app = await startApp(SHOP, {}, { as: CLIENT, search: { device: 'ios' } })
  await app.tap('领取')
  expect(app.toast()).toBe('ios暂不支持购买')
  expect(app.text()).not.toContain('立即下单')
})

test('a visitor who wants to share is sent to sign in', async () => {
  const app = await startApp(SHOP)
  await app.tap('分享')
  expect(app.text()).not.toContain('保存海报')
  await app.wait(500)
  expect(app.route()).toBe(LOGIN)
})
