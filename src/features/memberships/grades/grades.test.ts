import { memberById } from '@server/world/account/members'
import { gradeById, grantGrade, heldGrade, planById } from '@server/world/memberships/memberships'
import { couponOf } from '@server/world/money/coupons'
import { orders, settle } from '@server/world/orders/orders'
import { giftStocks } from '@server/world/promotion/gifts'
import { promotions } from '@server/world/promotion/promotionOrders'
import { daysAgo } from '@server/world/state'
import { ANCHOR, type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { payInCoins } from '@test/booking'
import { checkOut } from '@test/paying'
import { describe, expect, test, vi } from 'vitest'
import { viaLive } from '@/core/endpoints'
import { formatTime } from '@/core/time'
import { doubt } from '@/features/money/payment/doubts'
import { PayType } from '@/features/money/payment/payTypes'
import { storage } from '@/platform/storage'
import { gradePlans, orderVip } from './api'

const GRADES = '/pages/vipinfo/index/index'
const ORDERS = '/pages/vipinfo/index/order'
const COUPON = { id: 19, title: '会员开通券' }
const rich = (id: number) => () => void (memberById(id)!.coins = 100_000)
const ordered = (app: App) => app.requests('/addVipOrderV1').at(-1)?.fields

describe('the grades page', () => {
  test('a friend who isn’t a member yet reads what it is about, and signs in to buy', async () => {
    const app = await startApp(GRADES, { from_user_id: 2 })
    await app.wait(600)
    expect([app.route(), app.text()]).toEqual([GRADES, expect.stringMatching(/会员专属特权.*咨询折扣.*¥/)])
    await app.tap('开通会员')
    await app.wait(500)
    expect(app.query()).toMatchObject({ from_member_id: '2' })
  })

  test('a grade bought with a coupon shows on the Mine tab, on its card and among the orders', async () => {
    const app = await startApp(GRADES, { from_user_id: 2, small_shop_id: 'null' }, { as: CLIENT })
    await app.tap('下一个等级')
    expect(app.text()).toMatch(/¥198\/年\s*原价248/)
    await app.tap('开通会员')
    await checkOut(app, COUPON.title)
    expect(ordered(app)).toMatchObject({ id: '11', is_up: '0', from_user_id: '2', small_shop_id: '0', coupons_id: '19' })
    expect(couponOf(memberById(1)!, COUPON.id)).toBeDefined()
    await payInCoins(app)
    await app.wait(1000)
    expect([app.route(), memberById(1)!.coins]).toEqual(['/pages/min/index', 50_000 - 18_800])
    expect(couponOf(memberById(1)!, COUPON.id)).toBeUndefined()
    expect(promotions()[0]).toMatchObject({ promoter: { id: 2 }, fen: 1880 })
    expect(app.text()).toMatch(/Quarni黄金会员\s*有效期至 2027-03-07/)

    await app.open(GRADES)
    expect(app.text()).toContain('有效期至：2027-03-07')
    await app.tap('会员明细')
    expect(app.text()).toMatch(/黄金会员一年.*支付金额188.00.*代金券：10.00.*会员天数：365/)
  })

  test.for([
    ['升级会员', 1, { id: '21', is_up: '1' }, 28_951, 2, 365],
    ['会员续费', 0, { id: '11', is_up: '0' }, 19_800, 1, 565],
  ] as const)('%s of a gold member with 200 days left', async ([button, turns, fields, fen, grade, days]) => {
    const app = await startApp(GRADES, {}, { as: COUNSELLOR, world: rich(2) })
    if (turns) await app.tap('下一个等级')
    expect(app.text()).toMatch(button === '会员续费' ? /¥198\/年\s*原价248/ : /¥289.51\s*升级差价，只付一次/)
    await app.tap(button)
    await checkOut(app)
    await payInCoins(app)
    expect(ordered(app)).toMatchObject(fields)
    expect(memberById(2)!.coins).toBe(100_000 - fen)
    expect(heldGrade(2)).toMatchObject({ grade: { id: grade }, end: daysAgo(-days) })
  })

  test('after a refused purchase the own grade is read again, and the picked plan stays', async () => {
    const app = await startApp(GRADES, {}, { as: CLIENT })
    await app.tap('下一个等级')
    // Bought on another phone.
    grantGrade(1, gradeById(1)!, 365)
    app.reply('/addVipOrderV1', 'refused')
    await app.tap('开通会员')
    await checkOut(app)
    expect([app.toast(), !!app.find('会员续费')]).toEqual(['服务繁忙', true])
  })

  test('a late plan of the grade before is dropped, and a refused one leaves nothing to order', async () => {
    const plan = (id: number, total_price: number) => ({ code: 1, data: [{ id, total_price, pay_price: total_price * 100 }] })
    const late = () => new Promise(done => setTimeout(done, 1000, plan(21, 398)))
    const app = await startApp(GRADES, {}, { as: CLIENT, replies: { getVipTypeDataV1: late } })
    app.reply('getVipTypeDataV1', plan(11, 198))
    await app.tap('下一个等级')
    await app.wait(1000)
    expect(app.text()).toContain('¥198/年')

    app.reply('getVipTypeDataV1', { code: 0, msg: '暂停销售' })
    await app.tap('下一个等级')
    expect(app.text()).toContain('暂停销售返回')
    expect(app.text()).not.toMatch(/198|开通会员/)
  })

  test('a lower grade is not for sale, but can be given', async () => {
    const app = await startApp(GRADES, { small_shop_id: 2 }, { as: ANCHOR })
    await app.tap('下一个等级')
    expect(app.text()).not.toMatch(/开通会员|会员续费|\/年/)
    expect(await orderVip({ id: 11, small_shop_id: 0, is_up: 0 })).toMatchObject({ msg: '您已是更高等级的会员' })
    await app.tap('赠送好友')
    await app.tap('增加个数')
    await app.tap('增加个数')
    await checkOut(app)
    await payInCoins(app)
    expect(app.requests('/payGiveVipOrder')[0]?.fields).toMatchObject({ grade_id: '1', number: '3', small_shop_id: '2' })
    expect([memberById(3)!.coins, giftStocks()[0]!.copies]).toEqual([86_000 - 3 * 19_800, 3])
    await app.wait(1000)
    expect(app.text()).toMatch(/可赠送\s*3/)
  })

  test('a birthday brings its greeting and its saving', async () => {
    const app = await startApp(GRADES, {}, { as: CLIENT, world: () => void (memberById(1)!.birthday = '1994-03-07') })
    await app.tap('查看')
    await app.tap('开通会员')
    await checkOut(app)
    await payInCoins(app)
    await app.open(ORDERS)
    expect(app.text()).toMatch(/支付金额318.40.*生日优惠：79.60/)
  })
})

describe('the server', () => {
  test('takes one coupon for one order, also where two were placed with it', async () => {
    const app = await startApp(GRADES, {}, { as: CLIENT })
    await app.tap('开通会员')
    await checkOut(app, COUPON.title)
    couponOf(memberById(1)!, COUPON.id)!.used = true
    await payInCoins(app)
    expect([app.toast(), heldGrade(1)]).toEqual(['优惠券已使用或已过期，请重新下单', undefined])
  })

  test.for([
    ['a month of gold after a year of the study grade', 5, 13, 2500, 30 + 365 / 2],
    ['a month of diamond after a year of gold', 1, 23, 5000, 30 + (365 * 198) / 398],
  ] as const)('sells %s at its own price, and adds what that year is worth', async ([, held, id, fen, days]) => {
    await startApp(ORDERS, {}, { as: CLIENT, world: () => grantGrade(1, gradeById(held)!, 365) })
    const { response_data } = await orderVip({ id, small_shop_id: 0, is_up: 0 })
    settle(orders().get(response_data!.sn)!, PayType.coins)
    expect(response_data?.price).toBe(fen)
    expect(heldGrade(1)).toEqual({ grade: planById(id)!.grade, end: daysAgo(-days) })
  })

  test('renews a year to the same date, also over a leap day', async () => {
    await startApp(ORDERS, {}, { as: CLIENT })
    for (const year of [2027, 2028]) {
      grantGrade(1, gradeById(1)!, 365)
      expect(formatTime(heldGrade(1)!.end)).toBe(`${year}-03-07`)
    }
  })

  test('sells in a live room too, takes no coupon of another kind, and lets a grade run out', async () => {
    await startApp(ORDERS, {}, { as: COUNSELLOR })
    const order = { id: 21, small_shop_id: 0, is_up: 0 } as const
    expect(await viaLive(orderVip)(order)).toMatchObject({ response_data: { price: 28_951 } })
    expect(await orderVip({ ...order, coupons_id: 22 })).toMatchObject({ msg: '该优惠券不可用' })
    vi.setSystemTime(daysAgo(-201) * 1000)
    expect(await gradePlans({ grade_id: 2 })).toMatchObject({ code: 1 })
    expect(heldGrade(2)).toBeUndefined()
  })
})

describe('the link-mic pages', () => {
  test('order the card that is picked, without a coupon', async () => {
    const app = await startApp('/pages/vipinfo/index/index-free', {}, { as: CLIENT })
    await app.tap('一个月')
    expect(app.text()).toMatch(/未开通会员.*开通会员即享.*¥25\s*共减¥6/)
    await app.tap('开通会员')
    expect(ordered(app)).toMatchObject({ id: '13', is_up: '0' })
    expect(ordered(app)).not.toHaveProperty('coupons_id')
    await payInCoins(app)
    expect(heldGrade(1)?.end).toBe(daysAgo(-30))
  })

  test('order the plan that was shown at the tap, however long the order takes to go out', async () => {
    const slowly = () => new Promise(done => setTimeout(done, 100, { code: 0 }))
    const app = await startApp('/pages/vipinfo/index/index-free', {}, { as: CLIENT, replies: { orderLook: slowly } })
    doubt('Q1')
    await app.tap('一个月')
    await app.tap('开通会员')
    app.find('一年').closest('button')!.click()
    await app.wait(100)
    expect(ordered(app)).toMatchObject({ id: '13' })
  })

  test("tell the member's own end, and quote an upgrade without a saving", async () => {
    const app = await startApp('/pages/vipinfo/index/index-new', {}, { as: COUNSELLOR })
    await app.tap('一个月')
    await app.tap('钻石会员')
    expect(app.text()).toMatch(/2026-09-23到期.*已享受以下权益.*¥289.51\s*升级差价，只付一次\s*升级会员/)
    await app.tap('升级会员')
    expect(ordered(app)).toMatchObject({ id: '21', is_up: '1' })
  })
})

test('without titles only the first plan is offered, which runs for a year', async () => {
  const data = [198, 59].map((total_price, id) => ({ id, total_price, pay_price: total_price * 100 }))
  const replies = { getVipTypeDataV1: { code: 1, data } }
  const app = await startApp('/pages/vipinfo/index/index-free', {}, { as: CLIENT, replies })
  expect(app.all('[aria-pressed]').map(card => card.textContent)).toEqual(['一年¥198'])
})

test('an old order shows neither days nor a birthday saving, and only an empty page ends the list', async () => {
  const old = { sn: 'A1', is_old: 1, price: '99.00', birthday: '5.00', bargain_price: '0.00', days: 30, pay_time: '2020-01-01' }
  const app = await startApp(ORDERS, {}, { as: CLIENT, replies: { getVipOrderListV1: { code: 1, data: [old] } } })
  expect(app.text()).not.toMatch(/生日优惠|代金券|会员天数/)
  app.reply('getVipOrderListV1', { code: 1, data: [] })
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect(app.requests('getVipOrderListV1').at(-1)?.fields).toMatchObject({ page: '2', pageSize: '10' })
  expect(app.requests('getVipOrderListV1')).toHaveLength(2)
})

test('the binding form checks its fields in order, and never says that it has bound anything', async () => {
  const app = await startApp('/pages/vipinfo/w-bd-vip', {}, { as: CLIENT, stored: { confirm_agreement: 1 } })
  for (const [said, field, text] of [
    ['会员账号不能为空', '请输入会员账号', 'B100'],
    ['手机号不能为空', '请输入手机号', '123'],
    ['手机号输入错误', '请输入手机号', CLIENT],
    ['验证码不能为空', '请输入验证码', '88888888'],
  ] as const) {
    await app.tap('绑定')
    expect(app.toast()).toBe(said)
    await app.type(field, text)
  }
  await app.tap('绑定')
  expect(app.toast()).toBe('暂未开放')
  await app.tap('登录注册代表同意')
  await app.tap('登录注册代表同意')
  expect(storage.get('confirm_agreement')).toBe(0)
})
