import { memberById, memberByMobile, SMS_CODE } from '@server/world/account/members'
import { Sample } from '@server/world/courses/courses'
import { owns } from '@server/world/courses/studies'
import { couponsOf } from '@server/world/money/coupons'
import { orders, settle } from '@server/world/orders/orders'
import { giftStocks, leftOf, waitingGrades } from '@server/world/promotion/gifts'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { unheard } from '@test/network'
import { expect, test } from 'vitest'
import { login, realNameGate } from '@/features/account/signIn/api'
import { ownOrder } from '@/features/courses/purchase/api'
import { PayType } from '@/features/money/payment/payTypes'
import { giveCoupon, giveCourse, giveGrade, myMembers } from './api'

const GIFTS = '/pages/min/poster/courseGifts/courseGifts'
const PHONE = '请输入手机号码'
const NOBODY = '13911112222'

const openGifts = (istype = '', as = ANCHOR) => startApp(GIFTS, { istype }, { as })
const late = (ms: number, reply: object) => () => new Promise<object>(done => setTimeout(done, ms, reply))

test('a changed number brings no answer for the one before', async () => {
  const app = await openGifts()
  await app.tap('赠送')
  app.reply('searchforMember', late(1000, { code: 1, count: 1, data: [{ id: 1, nickname: '林晓' }] }))
  await app.type(PHONE, CLIENT)
  await app.type(PHONE, '1380000000')
  await app.wait(1500)
  expect(app.text()).not.toContain('林晓')
  expect(app.all('[role=dialog] footer .btn').map(button => button.textContent)).toEqual(['取消'])
  await app.type(PHONE, '138')
  await app.tap('搜索')
  expect(app.toast()).toBe('手机号输入错误')

  await app.type(PHONE, '1380000')
  await app.tap('搜索')
  expect(app.text()).not.toContain('尚未注册')
  await app.tap('赠送')
  expect([app.toast(), app.requests('getGiveProject')]).toEqual(['手机号输入错误', []])
})

test('nothing is given out of an empty stock', async () => {
  const app = await openGifts()
  await app.tap('赠送', 1)
  expect([app.toast(), app.text().includes('用户选择')]).toEqual(['没有剩余数量', false])
})

test('of whoever is chosen by name, the record tells no number', async () => {
  const app = await openGifts()
  const { id: order_id } = giftStocks().find(({ course }) => course?.id === Sample.plain)!
  const giving = { order_id, id: order_id, type: 1 as const }
  await ask(3, giveCourse, { ...giving, member_id: 205, give_mobile: '' })
  await ask(3, giveCourse, { ...giving, member_id: 206, give_mobile: memberById(206)!.mobile })
  await app.open('/pages/min/poster/giftRecord/giftRecord', { id: order_id })
  expect(app.text()).toMatch(/一颗青柠手机号：13800000206.*接收人：北方的树(?!手机号)/)
})

test('a gift for an unregistered number waits for whoever signs in with it, and comes once', async () => {
  const app = await openGifts()
  await app.tap('赠送')
  await app.type(PHONE, NOBODY)
  expect(app.text()).toContain('用户验证码登录即可获取课程')
  await app.tap('赠送')
  expect(app.text()).toMatch(/可赠送4.*赠送成功/)
  const second = { order_id: giftStocks().find(({ course }) => course?.id === Sample.plain)!.id, give_mobile: NOBODY }
  expect(await ask(3, giveCourse, second)).toMatchObject({ code: 0, msg: '该手机号已有一份此课程待领取' })

  await app.tap('确定')
  await app.tap('赠送记录')
  expect(app.text()).toContain('接收人：尚未注册')
  const byCode = { type: 1, code: SMS_CODE } as const
  expect(await ask(undefined, login, { ...byCode, mobile: '13911113333' })).toMatchObject({ error_msg: '该手机号尚未注册' })
  await ask(undefined, login, { ...byCode, mobile: NOBODY })
  const newcomer = memberByMobile(NOBODY)!
  expect(await ask(newcomer.id, realNameGate, {})).toMatchObject({ code: 1 })
  await ask(newcomer.id, myMembers, {})
  await ask(newcomer.id, myMembers, {})
  expect(owns(newcomer.id, Sample.plain)).toBe(true)
  await app.wait(100)
  expect(app.text()).toContain(`接收人：${newcomer.nickname}`)
})

test('who owns the course already is given no second one', async () => {
  const app = await openGifts()
  for (const told of [/赠送成功/, /用户选择/]) {
    await app.tap('赠送')
    await app.type(PHONE, CLIENT)
    await app.tap('赠送')
    expect(app.text()).toMatch(told)
    if (told.test('赠送成功')) await app.tap('确定')
  }
  expect([app.toast(), leftOf(giftStocks().find(({ course }) => course?.id === Sample.plain)!)]).toEqual(['对方已拥有该课程', 4])
})

test('a gift whose answer got lost is not offered again: the list tells that it went', async () => {
  const app = await openGifts('2')
  await app.tap('赠送')
  await app.type(PHONE, CLIENT)
  app.reply('getGiveVip', unheard(giveGrade))
  await app.tap('赠送')
  await app.wait(500)
  expect(app.text()).toContain('可赠送1')
  expect(app.text()).not.toContain('用户选择')
})

test('a second membership waits beside the first, and the giver is offered the poster', async () => {
  const app = await openGifts('2')
  await app.tap('赠送', 1)
  expect(app.text()).toContain('苏静宜')
  for (const phone of [CLIENT, CLIENT]) {
    await app.type(PHONE, phone)
    await app.tap('赠送')
    await app.tap('确定')
    expect(app.text()).toContain('保存海报')
    await app.tap('取消')
    await app.wait(500)
    if (waitingGrades(1).length < 2) await app.tap('赠送', 1)
  }
  expect(waitingGrades(1).map(({ grade }) => grade.id)).toEqual([5, 5])
})

test('a membership is passed on to members of the sister service only, who can then give it', async () => {
  const app = await openGifts('2')
  await app.tap('转出')
  await app.type('请输入转出数量', '2')
  await app.type(PHONE, COUNSELLOR)
  await app.tap('转出')
  expect(app.toast()).toBe('该手机号尚未在Rozavod注册')
  await app.type(PHONE, CLIENT)
  await app.tap('转出')
  expect(app.text()).toMatch(/已送给林晓.*已转出2份黄金会员给林晓/)
  expect(giftStocks()[0]).toMatchObject({ owner: 1, copies: 2, passedOn: true })
})

test('a coupon changes its owner, and can be given only by them', async () => {
  const app = await openGifts('3')
  const own = () => couponsOf(memberById(3)!).length
  const before = own()
  await app.tap('赠送')
  await app.type(PHONE, CLIENT)
  await app.tap('赠送')
  expect([own(), couponsOf(memberById(1)!).some(({ id }) => id === 41)]).toEqual([before - 1, true])

  const giving = { id: 41, order_id: 41, give_mobile: COUNSELLOR, member_id: 0, type: 1 as const }
  expect(await ask(3, giveCoupon, giving)).toMatchObject({ code: 0 })
  expect(await ask(1, giveGrade, { ...giving, order_id: giftStocks()[0]!.id })).toMatchObject({ msg: '礼物不存在' })
  expect((await ask(1, myMembers, {})).data?.every(({ id }) => id !== 1)).toBe(true)
})

test('of two people found, the chosen one gets it', async () => {
  const app = await openGifts('3')
  const data = [1, 2].map(id => ({ id, nickname: memberById(id)!.nickname }))
  app.reply('searchforMember', { code: 1, count: 2, data })
  await app.tap('赠送')
  await app.type(PHONE, '13800')
  await app.tap('搜索')
  await app.tap(memberById(2)!.nickname)
  await app.tap('赠送')
  const has = (id: number) => couponsOf(memberById(id)!).some(coupon => coupon.id === 41)
  expect([has(1), has(2)]).toEqual([false, true])
})

test('a coupon that was given away pays no older order of its giver', async () => {
  await startApp()
  const { response_data } = await ask(2, ownOrder, { project_id: 2, bargain_id: 21 })
  const order = orders().get(response_data!.sn)!
  expect(order.fen).toBeLessThan(order.listFen!)
  await ask(2, giveCoupon, { id: 21, order_id: 21, give_mobile: CLIENT })
  expect(settle(order, PayType.coins)).toMatchObject({ text: '优惠券已使用或已过期，请重新下单' })
  expect(couponsOf(memberById(1)!).some(({ id }) => id === 21)).toBe(true)
})

test('a coupon goes to a friend as a card, but not one for own use', async () => {
  const app = await openGifts('3')
  await app.tap('赠送', 2)
  expect(app.text()).not.toContain('赠送好友')
  await app.tap('取消')
  await app.wait(500)
  await app.tap('赠送', 1)
  await app.tap('赠送好友')
  expect(app.query()).toMatchObject({ isType: '10' })
  expect(JSON.parse(app.query()!.share_data!)).toMatchObject({ couponId: 42, from_id: 3 })
})
