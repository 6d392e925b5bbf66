import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { grantGrade, heldGrade, SOLD_GRADES } from '@server/world/memberships/memberships'
import { orders, settle } from '@server/world/orders/orders'
import { waitingGrades } from '@server/world/promotion/gifts'
import { daysAgo } from '@server/world/state'
import { CLIENT, NEWCOMER, type Start, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { PayType } from '@/features/money/payment/payTypes'
import { claimGift } from './api'

const GIFT = '/pages/min/zs-vip/zs-vip'
const RECEIVER = 208

const openPaidGift = (o: Start = {}) =>
  startApp(GIFT, { grade_id: 5, title: '畅学会员', record_id: 2 }, { as: '13800000208', ...o })

test('a free gift is active at once and used up', async () => {
  const app = await startApp(GIFT, { grade_id: 1, title: '黄金会员', record_id: 1 }, { as: NEWCOMER })
  expect(app.text()).not.toContain('选择支付方式')
  await app.tap('立即领取')
  expect([app.toast(), heldGrade(4)?.grade.id, waitingGrades(4)]).toEqual(['激活成功', 1, []])
  await app.tap('已激活')
  await app.wait(1000)
  expect([app.text(), app.requests('/giveVipCreateOrder').length]).toEqual([expect.stringMatching(/^会员免费专区/), 1])
})

test.for<[Start, string]>([
  [{ as: CLIENT }, '错误：礼物不存在或已被领取'],
  [{ world: () => grantGrade(RECEIVER, SOLD_GRADES[0]!, 30) }, '错误：您已是更高等级的会员，到期后可领取'],
  [{ replies: { giveVipPayOrder: 'offline' } }, '错误'],
  [{ replies: { giveVipPayOrder: { code: 0, msg: '通道维护中' } } }, '通道维护中'],
])('a claim that fails leaves the gift waiting: %j', async ([o, said]) => {
  const app = await openPaidGift(o)
  await app.tap('立即领取')
  expect([app.toast(), waitingGrades(RECEIVER)[0]?.id]).toEqual([said, 2])
})

test('what was given before a block still arrives', async () => {
  const world = () => block(2, 4)
  const app = await startApp(GIFT, { grade_id: 1, title: '黄金会员', record_id: 1 }, { as: NEWCOMER, world })
  await app.tap('立即领取')
  expect([app.toast(), heldGrade(4)?.grade.id]).toEqual(['激活成功', 1])
})

test('of two orders for one gift only one can be paid', async () => {
  await openPaidGift()
  const claims = [await claimGift({ record_id: 2 }), await claimGift({ record_id: 2 })]
  for (const { data } of claims) settle(orders().get(data!.sn)!, PayType.coins)
  expect([memberById(RECEIVER)!.coins, heldGrade(RECEIVER)?.end]).toEqual([2000 - 990, daysAgo(-365)])
})

test('on Android the chosen app pays, and a payment that was left can be made again', async () => {
  const app = await openPaidGift()
  expect(app.text()).toMatch(/免费观看.*9.9元激活/)
  await app.tap('支付宝支付')
  await app.tap('立即领取')
  await app.tap('放弃支付')
  expect(app.text()).toContain('未能成功支付')
  await app.tap('确定')
  await app.tap('立即领取')
  await app.tap('确认支付')
  expect([app.toast(), heldGrade(RECEIVER)?.grade.id]).toEqual(['支付成功!', 5])
  expect(app.requests('/giveVipPayOrder')[1]).toMatchObject({ method: 'GET', fields: { pay_type: '2' } })
  await app.wait(1000)
  expect(app.route()).toBe('/pages/min/my/myWallet')
})

/** The payment app takes the money, and its answer is lost. */
const paidUnheard = () => {
  for (const order of orders().values()) if (order.member === RECEIVER && order.status === 'unpaid') settle(order, PayType.wechat)
  return Promise.reject(new TypeError('fetch failed'))
}

test('a claim whose payment went unheard is looked up, and told as paid', async () => {
  const app = await openPaidGift({ replies: { '/local/pay/wxpay': paidUnheard } })
  await app.tap('立即领取')
  await app.tap('确认支付')
  expect([app.toast(), heldGrade(RECEIVER)?.grade.id]).toEqual(['支付成功!', 5])
})

test('where the look-up fails too, the next claim tells that the gift is paid, and orders nothing', async () => {
  const app = await openPaidGift({ replies: { '/local/pay/wxpay': paidUnheard, orderLook: 'offline' } })
  await app.tap('立即领取')
  await app.tap('确认支付')
  expect(app.text()).toContain('如已扣款请勿重复支付')
  await app.tap('确定')
  app.reply('orderLook', 'normal')
  await app.tap('立即领取')
  await app.tap('知道了')
  expect([app.toast(), app.requests('/giveVipCreateOrder').length]).toEqual(['支付成功!', 1])
})

test.for([
  ['优惠专区', '会员免费专区'],
  ['会员中心', '会员明细'],
] as const)('on iOS coins pay, and "%s" leads on to %s', async ([button, shown]) => {
  const app = await openPaidGift({ search: { device: 'ios' } })
  expect(app.text()).not.toContain('选择支付方式')
  await app.tap('立即领取')
  await typePin(app)
  await app.wait(2000)
  expect(app.text()).toContain('激活成功')
  await app.tap(button)
  expect([app.text(), memberById(RECEIVER)!.coins]).toEqual([expect.stringContaining(shown), 2000 - 990])
})
