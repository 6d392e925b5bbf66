import { memberById, PIN } from '@server/world/account/members'
import { consultationsOf } from '@server/world/counselling/consultations'
import { isEnrolled } from '@server/world/courses/enrolments'
import { offlineCourseById } from '@server/world/courses/offlineCourses'
import { owns } from '@server/world/courses/studies'
import { shelfOf } from '@server/world/live/shelves'
import { vipGrades } from '@server/world/money/buyers'
import { couponsOf, Def } from '@server/world/money/coupons'
import { orders } from '@server/world/orders/orders'
import { daysAgo } from '@server/world/state'
import { ANCHOR, type App, NEWCOMER, type Start } from '@test/app'
import { ask } from '@test/asking'
import { typePin } from '@test/paying'
import { inSellingRoom, payWithCoins } from '@test/shopping'
import { describe, expect, test } from 'vitest'
import { inCny, toFen } from '@/core/money'
import { md5 } from '@/platform/md5'
import { orderTicket } from './api'

const [COURSE, CONSULTATION, PACKAGE, TICKET, PLATFORM_COURSE, MEMBERSHIP, CLASS, POINTS, COUPON] = [0, 1, 2, 3, 4, 5, 6, 7, 8]

const client = () => memberById(1)!
const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)
const popup = (app: App) => app.all('[role=dialog]')[0]?.textContent.replace(/\s+/g, '')
const lastOrder = () => [...orders().values()].at(-1)!
const inBox = (app: App) => app.all('[data-order]').map(box => [box.dataset.order, box.textContent.trim()])
const cartOf = (item: object) => ({
  '/getShopCarList': { code: 1, data: [{ title: '好物', price: 10_000, item_id: 4, ...item }] },
})

async function pick(app: App, place: number) {
  await app.tap('商品')
  await app.tap('购买', place)
  return app
}
const buying = async (place: number, o?: Start) => pick(await inSellingRoom(o), place)

const fromShop = { is_live: '2', small_shop_id: '102', bargain_id: '0', is_seckill: '0' }
const course = { ...fromShop, live_member_id: '102', from_id: '3' }
const hasBought = (kind: 'serviceId' | 'packageId') => () =>
  consultationsOf(client()).some(order => order.counsellorId === 102 && order.id > 10_000 && order[kind] && order.paidAt)

test.for<[number, string, string, object, () => unknown]>([
  [COURSE, '/Project/create_order', '/Project/project_pay', { ...course, project_id: '4' }, () => owns(1, 4)],
  [PLATFORM_COURSE, '/Project/create_order', '/Project/project_pay', { ...course, project_id: '7' }, () => owns(1, 7)],
  [CONSULTATION, '/Subscribe/create_order', '/suborder_pay', { ...fromShop, num: '1', remarks: '3600' }, hasBought('serviceId')],
  [PACKAGE, '/Package/create_order', '/package_pay', { ...fromShop, zone: '0', num: '1', sale_id: '0' }, hasBought('packageId')],
  [MEMBERSHIP, '/addVipOrderV1', '/vipPay', { id: '13', small_shop_id: '0', coupons_id: '0' }, () => vipGrades().has(1)],
  [
    CLASS,
    '/addOrderDataV1',
    '/payClassDataV1',
    { from_id: '3', minge_222: '0' },
    () => isEnrolled(client(), offlineCourseById(302)!),
  ],
  [POINTS, '/createVip', '/payVip', { id: '1' }, () => client().integral === 520],
  [COUPON, '/Coupons/create', '/Coupons/pay', { id: '5', from_id: '' }, () => couponsOf(client())[0]!.definition === Def.course],
])('item %i of the cart is ordered at %s, paid at %s, and owned', async ([place, orderPath, payPath, fields, isOwned]) => {
  const app = await buying(place)
  expect(isOwned()).toBeFalsy()
  const shown = /共计:(¥[\d.]+)/.exec(popup(app)!)![1]
  await app.tap('立即下单')
  const { sn, fen } = lastOrder()
  expect([shown, inBox(app)]).toEqual([inCny(fen), [[sn, shown]]])
  await (place === POINTS ? typePin(app) : payWithCoins(app))
  expect(client().coins).toBe(1_000_000 - fen)
  expect([sent(app, orderPath), sent(app, payPath).length, app.toast(), popup(app)]).toMatchObject([
    [fields],
    1,
    '支付成功',
    undefined,
  ])
  expect(isOwned()).toBeTruthy()
})

test('iOS, which shows no coupons, is sold none', async () => {
  const app = await buying(COUPON, { search: { device: 'ios' } })
  expect([app.toast(), popup(app)]).toEqual(['ios暂不支持购买', undefined])
})

describe('the popup', () => {
  const vip = (isvip: number, isfirst: number) => ({
    code: 1,
    data: { isvip, isfirst, firstzk: 5, rebate: [9, 8, 7].map(rebate_bili => ({ rebate_bili })) },
  })

  test.for<[object, object, string]>([
    [{ type: 3, is_vip: 1, iscoupons: 1 }, vip(1, 1), '优惠券未选择会员8折优惠节省¥20.00共计:¥80.00已优惠¥20.00'],
    [{ type: 3, is_vip: 0 }, vip(1, 1), '共计:¥100.00'],
    [{ type: 3, is_vip: 1 }, vip(0, 0), '首单5折优惠优惠¥50.00共计:¥50.00已优惠¥50.00'],
    [{ type: 3, is_vip: 1, iscoupons: 1, is_seckill: 1 }, vip(1, 0), '共计:¥100.00'],
    [{ type: 2 }, vip(0, 0), '共计:¥100.00'],
    [{ type: 2, item_id: 938 }, vip(1, 1), '会员7折优惠节省¥30.00推荐人手机号共计:¥70.00已优惠¥30.00'],
    [{ type: 1 }, vip(0, 1), '共计:¥100.00'],
    [{ type: 9, iscoupons: 1, minge: 1 }, vip(1, 0), '使用名额X1初阶名额'],
  ])('for %j', async ([item, buyer, rows]) => {
    const app = await buying(0, { replies: { ...cartOf(item), '/isVip': buyer } })
    expect(popup(app)).toBe(`确认订单好物¥100.00${rows}立即下单`)
  })

  test.for([
    [ANCHOR, COURSE],
    [NEWCOMER, COURSE],
    [ANCHOR, PACKAGE],
    [NEWCOMER, PACKAGE],
    [ANCHOR, CONSULTATION],
    [NEWCOMER, PLATFORM_COURSE],
  ] as const)("%s's first order of item %i costs what the popup has shown", async ([as, place]) => {
    const app = await buying(place, { as })
    const [, shown] = /共计:(¥[\d.]+)/.exec(popup(app)!)!
    await app.tap('立即下单')
    expect(inBox(app).map(([, asked]) => asked)).toEqual([shown])
  })

  test('without a price nothing is quoted, and the order tells it', async () => {
    const app = await buying(0, { replies: cartOf({ type: 3, is_vip: 1, price: null }) })
    expect(popup(app)).toBe('确认订单好物立即下单')
    await app.tap('立即下单')
    expect(inBox(app)).toEqual([[lastOrder().sn, inCny(lastOrder().fen)]])
  })

  test("a first order's coupons have to fit what is left to pay", async () => {
    const app = await buying(COURSE, { as: NEWCOMER })
    const [, shown] = /共计:¥([\d.]+)/.exec(popup(app)!)!
    await app.tap('优惠券')
    expect(app.query()).toEqual({ type: '4', price: String(toFen(shown)) })
  })

  test('a longer consultation with a coupon is ordered as it was shown, and the next purchase starts without both', async () => {
    const app = await buying(CONSULTATION)
    await app.tap('增加时长')
    await app.tap('优惠券')
    expect(app.query()).toEqual({ type: '1', price: '186000' })
    await app.tap('安心咨询券')
    await app.wait(1000)
    expect(popup(app)).toContain('优惠券50元共计:¥1810.00已优惠¥50.00')
    await app.tap('立即下单')
    expect([sent(app, '/Subscribe/create_order'), popup(app)]).toMatchObject([
      [{ num: '2', ready_second: '7200', bargain_id: '2' }],
      expect.stringContaining('¥1810.00'),
    ])
    await app.back()
    await app.wait(1000)
    await pick(app, CONSULTATION)
    expect([popup(app), (app.find('时长') as HTMLInputElement).value]).toEqual([
      expect.stringContaining('未选择共计:¥930.00'),
      '60',
    ])
  })

  test('an order waits for its shop, and a late reply for one purchase leaves the next alone', async () => {
    let arrive = () => {}
    const held = new Promise<void>(done => (arrive = done))
    const late = (reply: object) => () => held.then(() => reply)
    const app = await buying(COURSE, { replies: { '/isVip': late(vip(1, 1)), '/GetLiveShopId': late({ small_shop_id: 55 }) } })
    await app.back()
    app.reply('/isVip', vip(0, 1))
    app.reply('/GetLiveShopId', late({ small_shop_id: 66 }))
    await pick(app, PACKAGE)
    await app.tap('立即下单')
    expect(sent(app, '/Package/create_order')).toEqual([])
    app.reply('/Package/create_order', { code: 0, msg: '稍后再试' })
    arrive()
    await app.wait()
    expect([sent(app, '/Package/create_order'), popup(app)!.includes('会员')]).toMatchObject([[{ small_shop_id: '66' }], false])
  })

  test.for([
    [0, '已售罄', 'livePlayer', true],
    [3, '已售罄', 'livePlayer', false],
    [9, undefined, 'vipinfo', true],
  ] as const)('an order answered with code %i says %s and ends on %s', async ([code, toast, route, stays]) => {
    const app = await buying(COURSE, { replies: { '/create_order': { code, msg: '已售罄' } } })
    await app.tap('立即下单')
    expect([app.toast(), app.route()]).toEqual([toast, expect.stringContaining(route)])
    await (code === 9 ? app.back() : app.wait(600))
    expect(!!popup(app)?.includes('立即下单')).toBe(stays)
  })
})

describe('a flash sale that ends', () => {
  const entry = () => shelfOf(102)[COURSE]!
  const world = () => (entry().sale = { id: 1, fen: 990, pieces: 5, minutes: 2, orders: [] })
  const end = () => (entry().sale!.endsAt = daysAgo(1))

  test('before the order: the buyer is told the price that holds', async () => {
    const app = await buying(COURSE, { world })
    expect(popup(app)).toContain('共计:¥9.90')
    end()
    await app.tap('立即下单')
    const { sn, fen } = lastOrder()
    expect([app.text(), inBox(app)]).toEqual([expect.stringContaining(`本单现在应付 ${inCny(fen)}`), []])
    await app.tap('继续支付')
    expect(inBox(app)).toEqual([[sn, inCny(fen)]])
  })

  test('before the payment: nothing is paid', async () => {
    const app = await buying(COURSE, { world })
    await app.tap('立即下单')
    expect([app.toast(), lastOrder().fen]).toEqual([undefined, 990])
    end()
    await payWithCoins(app)
    expect([app.toast(), client().coins, owns(1, 4)]).toEqual(['秒杀已结束，请重新下单', 1_000_000, false])
  })
})

test('an order that comes after its purchase was left for another opens no box', async () => {
  let arrive = () => {}
  const held = new Promise<void>(done => (arrive = done))
  const placed = () => held.then(() => ({ code: 1, response_data: { sn: 'Q1', price: 100 } }))
  const app = await buying(COURSE, { replies: { '/Project/create_order': placed } })
  await app.tap('立即下单')
  // Past the masks, as a keyboard can.
  app.all('[aria-label=商品]')[0]!.click()
  await app.wait()
  app.all('.goods .btn')[PACKAGE]!.click()
  await app.wait()
  arrive()
  await app.wait()
  expect([inBox(app), popup(app)]).toEqual([[], expect.stringContaining('陪伴计划')])
})

describe('a live ticket', () => {
  const givePin = async (app: App, pin = PIN) => (await app.type('密码', pin), app.tap('确定'))

  test('needs a name and a city', async () => {
    const app = await buying(TICKET, {
      world: () => Object.assign(client(), { province_name: '', city_name: '', area_name: '' }),
    })
    await app.tap('立即下单')
    expect(app.toast()).toBe('请选择城市')
    await app.type('请输入姓名', ' ')
    await app.tap('立即下单')
    expect([app.toast(), sent(app, '/create_order')]).toEqual(['请输入姓名', []])
  })

  test('is paid with the PIN, its holder and the picked region, and is sold once', async () => {
    const app = await buying(TICKET)
    await app.tap('城市')
    await app.tap('确定')
    await app.tap('立即下单')
    await givePin(app, '000000')
    expect([app.toast(), popup(app)]).toEqual(['输入的支付密码不正确！', expect.stringContaining('请输入支付密码')])
    await givePin(app)
    expect([app.toast(), popup(app), client().coins]).toEqual(['支付成功', undefined, 1_000_000 - 1900])
    expect(sent(app, '/LiveOrder/create_order')).toMatchObject([{ live_id: '2', bargain_id: '', from_member_id: '102' }])
    expect(sent(app, '/live_pay')[1]).toMatchObject({ pay_password: md5(PIN), name: '林晓', province_id: '1', area_id: '3' })

    await app.wait(2000)
    await app.tap('商品')
    expect(app.all('.popup li')[TICKET]!.textContent).toMatch(/已购买$/)
    expect((await ask(1, orderTicket, { live_id: 2 })).msg).toBe('您已购买该直播')
  })

  test('is paid with a PIN only by who has one: others are shown the way to it at once', async () => {
    const app = await buying(TICKET, { as: NEWCOMER })
    await app.type('请输入姓名', '小雨')
    for (const text of ['城市', '确定', '立即下单', '确定']) await app.tap(text)
    expect([app.route(), app.query()]).toEqual(['/pages/min/set/payPassword', {}])
  })

  test.for([{ code: -1 }, { code: -9 }, { msg: '' }])('answered with %j is not paid', async reply => {
    const app = await buying(TICKET, { replies: { '/live_pay': reply } })
    await app.tap('立即下单')
    await givePin(app)
    expect(sent(app, '/live_pay')).toMatchObject([{ province_id: '', city_id: '', area_id: '' }])
    expect([app.toast() === '支付成功', lastOrder().status]).toEqual([false, 'unpaid'])
  })
})
