import { writeOffRequests } from '@server/features/orders/writeOff'
import { decide } from '@server/reviews'
import { memberById } from '@server/world/account/members'
import { accept } from '@server/world/counselling/consultationSteps'
import {
  consultations,
  paymentOf,
  placeConsultation,
  Refund,
  seededSn,
  Status,
  takenOn,
  useUp,
} from '@server/world/counselling/consultations'
import { ratingsOf } from '@server/world/counselling/ratings'
import { billed, courseOrder } from '@server/world/courses/courseOrders'
import { courseById } from '@server/world/courses/courses'
import { bills } from '@server/world/money/wallet'
import { createOrder, settle } from '@server/world/orders/orders'
import { caseRecords } from '@server/world/orders/caseRecords'
import { Seeded } from '@server/world/orders/seeds'
import { daysAgo } from '@server/world/state'
import { ANCHOR, type App, CLIENT, COUNSELLOR, NOW, type Start, startApp } from '@test/app'
import { payInCoins } from '@test/booking'
import { unheard } from '@test/network'
import { peer } from '@test/peers'
import { describe, expect, test, vi } from 'vitest'
import { ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { CHAT } from '@/features/kit/sending/targets'
import { PayType } from '@/features/money/payment/payTypes'
import * as api from '@/features/orders/records/api'

const MINE = '/pages/min/order/index'
const SOLD = '/pages/min/order/saleOrder'
const SEARCH = '/pages/min/order/seach/index'

const stored = (id: number) => consultations().find(order => order.id === id)!
const cards = (app: App) => app.all('article').length
const open = (route: typeof MINE | typeof SOLD, query: object, as: string, o: Start = {}) =>
  startApp(route, query, { as, search: { device: 'ios' }, ...o })

/** One order's card, alone on the search page. */
async function card(id: number, as = CLIENT, o: Start = {}) {
  const app = await startApp(SEARCH, { istype: as === CLIENT ? 0 : 1 }, { as, ...o })
  await search(app, seededSn(id))
  return app
}

async function search(app: App, text: string) {
  await app.type('搜索已经购内容', text)
  app.find('搜索已经购内容').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  await app.wait()
}

async function taps(app: App, ...texts: string[]) {
  for (const text of texts) await app.tap(text)
}

describe('the lists', () => {
  test('a tap on the client’s face opens the chat with them', async () => {
    const app = await open(SOLD, {}, COUNSELLOR)
    await app.tap('联系林晓')
    expect([app.route(), app.text()]).toEqual([CHAT, expect.stringMatching(/^林晓/)])
  })

  test('the tabs count a sale at once, whichever is open', async () => {
    const app = await open(SOLD, {}, COUNSELLOR)
    const names = () => app.all('[role=tab]').map(tab => tab.textContent.trim())
    const [all = '', , packages = ''] = names()
    await app.tap(packages)
    const { serviceId } = stored(Seeded.unused)
    settle(paymentOf(placeConsultation({ clientId: 1, serviceId })), PayType.wechat)
    await app.wait()
    expect(Number(/\d+/.exec(names()[0]!)?.[0])).toBe(Number(/\d+/.exec(all)?.[0]) + 1)
  })

  test('a course that was sold below its price stands among the sales with both', async () => {
    const app = await open(SOLD, {}, COUNSELLOR)
    const course = courseById(1)!
    const sale = { ...billed(course), fen: 6900, listFen: 9900, detail: { course } }
    settle(createOrder(courseOrder, memberById(4)!, sale), PayType.wechat)
    await app.wait()
    expect(app.text()).toMatch(/21 天情绪自愈课\s*¥99\.00.*支付金额：¥69\.00/)
  })

  test('from a sold course its seller comes to the course', async () => {
    const app = await open(SOLD, {}, ANCHOR)
    await taps(app, '七天睡眠修复课', '查看详情')
    expect([app.route(), app.text()]).toEqual(['/pages/course/courseDetail/index', expect.stringContaining('七天睡眠修复课')])
  })

  test.for([
    [MINE, CLIENT, 'my_order_list', ['1', '4', '2', '6']],
    [SOLD, COUNSELLOR, 'sale_order_list', ['1', '3', '2', '5']],
  ] as const)('%s counts its kinds, and asks for each by its own number', async ([route, as, path, types]) => {
    const app = await open(route, {}, as)
    const names = app.all('[role=tab]').map(tab => tab.textContent.trim())
    for (const name of names.slice(1)) await app.tap(name)
    expect(app.requests(path).map(({ fields }) => fields.type)).toEqual(types)
    expect(names.at(-1)).toBe(`连麦(${cards(app)})`)
  })

  test.for([
    [{}, false, false],
    [{ order_info: 9 }, true, false],
    [{ hexiao: 1 }, true, true],
    [{ order_info: 6 }, true, true],
    [{ hexiao: 1, order_info: 16 }, true, false],
  ] as const)('%j: the cases have a tab %s, and show %s', async ([query, ...expected]) => {
    const text = (await open(MINE, query, CLIENT)).text()
    expect([text.includes('现场个案'), text.includes('剩余服务次数：6次')]).toEqual(expected)
  })

  test('the search keeps its word across the tabs, and a pull-down drops it', async () => {
    const app = await startApp(SEARCH, { istype: 2 }, { as: COUNSELLOR })
    await search(app, '连麦')
    expect([cards(app), app.text().includes('暂无内容')]).toEqual([0, true])
    await app.tap('销售订单')
    expect(app.requests('mySaleAllOrder')[0]?.fields.keyword).toBe('连麦')
    await app.pullDown()
    await app.wait(500)
    expect(cards(app)).toBe(10)
  })
})

describe('an order that waits', () => {
  const standing = () => {
    const { status, booking, sn } = stored(Seeded.waiting)
    const back = bills().filter(bill => bill.sn === sn && bill.member === 1)
    return [status, back.reduce((sum, { fen }) => sum + fen, 0), takenOn(2, booking!.date).includes(booking!.slots[0]!)]
  }
  const REFUNDED = [Status.refunded, 64_000, false]

  test('is accepted', async () => {
    const app = await card(Seeded.waiting, COUNSELLOR)
    await app.tap('接受')
    expect([app.toast(), standing()]).toEqual(['接单成功', [Status.paid, 0, true]])
    expect(app.text()).toMatch(/订单金额：¥650\.00\s*待完成.*支付金额：¥640\.00.*咨询室/)
  })

  test.for([
    [COUNSELLOR, ['拒绝', '确定'], '操作成功'],
    [CLIENT, ['取消订单', '确定'], '取消成功'],
  ] as const)('is refunded once when %s taps %j', async ([as, texts, told]) => {
    const app = await card(Seeded.waiting, as)
    await taps(app, ...texts)
    expect([app.toast(), app.text().includes('已退款')]).toEqual([told, true])
    await api.decideOrder({ order_id: Seeded.waiting, status: api.Decision.reject })
    await api.cancelOrder({ order_id: Seeded.waiting })
    expect(standing()).toEqual(REFUNDED)
    expect(bills().filter(bill => bill.sn === seededSn(Seeded.waiting))).toMatchObject([{ direction: 'in', fen: 64_000 }])
  })

  test('stops counting down on its open page when the counsellor accepts elsewhere', async () => {
    const app = await card(Seeded.waiting)
    expect(app.text()).toContain('剩余接单时间')
    accept(stored(Seeded.waiting))
    await app.wait()
    expect(app.text()).toMatch(/^(?!.*剩余接单时间).*结束咨询/)
  })

  test('turns into a refunded one when its time runs out on the open page', async () => {
    const app = await card(Seeded.waiting, CLIENT, { world: () => void (stored(Seeded.waiting).acceptBy = NOW / 1000 + 3) })
    await app.wait(6000)
    expect([app.text(), standing()]).toEqual([expect.stringMatching(/^(?!.*剩余接单时间).*已退款/), REFUNDED])
  })

  test('and has been accepted meanwhile is not cancelled, which would forfeit it', async () => {
    const app = await card(Seeded.waiting)
    stored(Seeded.waiting).status = Status.paid
    await app.tap('取消订单')
    expect([app.toast(), app.all('[role=alertdialog]'), app.text()]).toEqual([
      '订单状态已变化',
      [],
      expect.stringContaining('结束咨询'),
    ])
  })

  test('past its deadline is refunded, and the card that still offers it is refused', async () => {
    const app = await card(Seeded.waiting, COUNSELLOR)
    vi.setSystemTime(NOW + 86_400_000)
    await app.tap('接受')
    expect([app.toast(), app.text().includes('待完成'), standing()]).toEqual(['订单状态已变化，请刷新后再试', false, REFUNDED])
  })
})

test.for([
  [CLIENT, () => api.decideOrder({ order_id: Seeded.waiting, status: api.Decision.accept })],
  [CLIENT, () => api.cancelOrder({ order_id: Seeded.booked })],
  [CLIENT, () => api.finishConsultation({ id: Seeded.waiting })],
  [CLIENT, () => api.finishConsultation({ id: Seeded.underReview })],
  [CLIENT, () => api.deleteOrder({ type: 1, ids: Seeded.booked })],
  [CLIENT, () => api.evaluateOrder({ order_id: Seeded.booked, type: 1, attitude: 5, ability: 5, degree: 5, evaluate: '' })],
  [COUNSELLOR, () => api.finishConsultation({ id: Seeded.booked })],
  [COUNSELLOR, () => api.decideOrder({ order_id: Seeded.booked, status: api.Decision.reject })],
  [ANCHOR, () => api.decideOrder({ order_id: Seeded.waiting, status: api.Decision.accept })],
] as const)('the server refuses %s a step of another party or state (%$)', async ([as, step]) => {
  await startApp(SEARCH, {}, { as })
  expect((await step()).code).toBe(0)
})

describe('a paid order', () => {
  test('is finished only on "确定", pays the counsellor once, and is then evaluated', async () => {
    const app = await card(Seeded.unused)
    useUp(stored(Seeded.unused), 60)
    await taps(app, '结束咨询', '取消')
    expect(app.requests('closure_order')).toEqual([])
    await app.wait(600)
    await taps(app, '结束咨询', '确定')
    expect(app.text()).toMatch(/已完成.*去评价/)
    expect(app.text()).not.toMatch(/咨询室|结束咨询/)
    await api.finishConsultation({ id: Seeded.unused })
    expect(memberById(2)!.amount).toBe(268_000 + 24_000)

    await app.tap('已完成')
    expect(app.query()).toEqual({ selectType: '0', type: '1' })
    expect(app.text()).toMatch(/订单金额¥320\.00\s*优惠金额¥20\.00\s*支付金额¥300\.00/)
    await app.tap('5星', 0)
    await app.tap('4星', 1)
    await app.tap('提交')
    expect(app.toast()).toBe('您的评价对我们至关重要，请花几秒钟完成星级评价')
    await app.tap('3星', 2)
    await app.type('如果您有任何建设或想法，我们非常乐意倾听', '很温和')
    await app.tap('提交')
    expect(ratingsOf(2)).toContainEqual(expect.objectContaining({ attitude: 5, ability: 4, degree: 3, texts: ['很温和'] }))

    await app.back()
    await search(app, seededSn(Seeded.unused))
    await app.wait(900)
    await taps(app, '去评价', '提交')
    expect(app.toast()).toBe('请输入内容')
    await app.type('如果您有任何建设或想法，我们非常乐意倾听', '还会再来')
    app.reply('subscribeEvaluate', unheard(api.evaluateOrder))
    await app.tap('提交')
    expect(app.text()).toMatch(/我的评价.*评价：很温和\s*追评：还会再来/)
    // Nobody sends the same words a second time.
    await app.tap('提交')
    expect(app.toast()).toBe('请输入内容')
    expect(app.requests('subscribeEvaluate').at(-1)?.fields).toMatchObject({ attitude: '5', ability: '4', degree: '3' })
  })

  test('a package is finished after its own question', async () => {
    const app = await card(Seeded.bundle)
    await app.tap('完成')
    expect(app.text()).toMatch(/还剩2小时30分钟，完成后不能再使用/)
    await app.tap('确定')
    expect([app.toast(), stored(Seeded.bundle).status]).toEqual(['操作成功', Status.finished])
  })

  test.for([
    [Seeded.unused, CLIENT, '文字', CHAT, /^苏静宜/],
    [Seeded.unused, COUNSELLOR, '文字', CHAT, /^林晓/],
    [Seeded.linkMic, CLIENT, '咨询室', ROOM_PAGE, /^(?!.*开启视频).*林晓\(我\)/],
    [Seeded.finished, CLIENT, '再次下单', '/pages/counsel/onlineCounsel/onlineCounselDetail', /陪你走出情绪低谷¥650/],
    [Seeded.usedUpBundle, CLIENT, '再次下单', '/pages/set-meal/set-meal', /情绪减压 · 4 次陪伴计划¥2040/],
    [Seeded.bundle, COUNSELLOR, '请及时填写个案记录', '/pages/min/an/add', /^添加个案记录/],
    [Seeded.booked, CLIENT, '去改签', '/pages/counsel/onlineCounsel/selectCounselTime-new', /11:00-12:00已排期/],
  ] as const)('on %i, %s taps %s and reaches %s, which shows %s', async ([id, as, button, route, shown]) => {
    const app = await card(id, as)
    await app.tap(button)
    expect([app.route(), app.text()]).toEqual([route, expect.stringMatching(shown)])
  })

  test('a privilege is ordered again where its counsellor offers it', async () => {
    const app = await startApp(SEARCH, { istype: 0 }, { as: '13800000201' })
    await search(app, seededSn(452))
    await app.tap('再次下单')
    expect([app.route(), app.query(), app.text()]).toEqual([
      '/pages/min/qy/qy',
      { member_id: '101', istype: '2' },
      expect.stringContaining('未开通'),
    ])
  })

  test('under review, it leads nowhere', async () => {
    const app = await card(Seeded.underReview)
    await app.tap('文字')
    expect([app.toast(), app.route()]).toEqual(['退款审核中', SEARCH])
  })

  test('"咨询室" reads the clock at the tap', async () => {
    const app = await card(Seeded.booked)
    vi.setSystemTime(NOW + 4 * 86_400_000)
    await app.tap('咨询室')
    expect(app.toast()).toBe('已超过约定时间')
  })
})

test.for([
  ['used up, but still renewable', 600, 300, Status.paid, 0, 0],
  ['used up', 600, 601, Status.finished, 2400, 0],
  ['half used', 300, 86_400, Status.paid, 0, 0],
  ['half used and expired', 300, 28 * 86_400, Status.finished, 2400, 0],
  ['never used and expired', 0, 28 * 86_400, Status.refunded, 0, 3000],
] as const)('a link-mic order that is %s', async ([, talked, secondsLater, ...expected]) => {
  await startApp(SEARCH, {}, { as: CLIENT })
  useUp(stored(Seeded.linkMic), talked)
  vi.setSystemTime(Date.now() + secondsLater * 1000)
  for (const page of [1, 2]) await api.orderLists.buyer.all({ page, num: 10 })
  const received = (member: number) =>
    bills()
      .filter(bill => bill.sn === seededSn(Seeded.linkMic) && bill.member === member)
      .reduce((sum, { fen }) => sum + fen, 0)
  expect([stored(Seeded.linkMic).status, received(2), received(1)]).toEqual(expected)
})

test('an unpaid order is deleted, and stays away', async () => {
  const app = await card(Seeded.unpaid)
  await taps(app, '删除', '确定')
  expect([app.toast(), cards(app), app.requests('del_order')[0]?.fields]).toMatchObject([
    '删除成功！',
    0,
    { type: '1', ids: '305' },
  ])
  await search(app, seededSn(Seeded.unpaid))
  expect(cards(app)).toBe(0)
})

test('a seller reads the price, and what was paid of it', async () => {
  expect((await card(Seeded.unused, COUNSELLOR)).text()).toMatch(/订单金额：¥320\.00.*支付金额：¥300\.00/)
})

test('an unpaid order whose price holds no longer stays, and says why', async () => {
  const app = await card(Seeded.unpaid, CLIENT, { world: () => void (stored(Seeded.unpaid).firstOrderSaving = 1000) })
  const lapsed = /^(?!.*去支付).*首单优惠已使用，请重新下单/
  expect(app.text()).toMatch(lapsed)
  await app.tap('服务名称：和焦虑好好相处')
  expect(app.text()).toMatch(lapsed)
})

test('an unpaid order is paid on its page, which then shows it as paid', async () => {
  const app = await card(Seeded.unpaid)
  await app.tap('去支付')
  expect(app.text()).toContain('订单状态待付款')
  const order = paymentOf(stored(Seeded.unpaid))
  await app.tap(`去支付 ¥${(order.fen / 100).toFixed(2)}`)
  expect(app.text()).toContain('咨询师现在不在线')
  await app.tap('确定')
  expect(app.all('[data-order]').map(box => box.dataset.order)).toEqual([order.sn])
  settle(order, PayType.wechat)
  await app.back()
  await app.back()
  await app.tap('服务名称：和焦虑好好相处')
  expect(app.text()).toMatch(/^(?!.*去支付).*订单状态待完成/)
})

test('who closes the payment box is told where the order waits; who pays there is led on as after an immediate payment', async () => {
  const world = () => void (stored(Seeded.unpaid).fen = paymentOf(stored(Seeded.unpaid)).fen = 9900)
  const app = await startApp(MINE, {}, { as: CLIENT, world })
  await peer('2')
  await app.tap('去支付', 1)
  const pay = () => app.tap('去支付 ¥99.00')
  await pay()
  await app.tap('关闭')
  expect(app.toast()).toBe('订单已保留\n可在“我的订单”中继续支付')
  await pay()
  await payInCoins(app)
  expect(app.toast()).toBe('支付成功')
  await app.wait(1200)
  expect(app.text()).toMatch(/您现在可以联系TA了.*立即拨打/)
  await app.tap('稍后联系')
  expect([app.routes(), app.text()]).toEqual([[MINE], expect.stringMatching(/剩余服务时长.*剩余服务时长/)])
})

test('an unpaid order that can be paid no more stands in no list', async () => {
  const world = () => void (stored(Seeded.unpaid).status = Status.cancelled)
  expect(cards(await card(Seeded.unpaid, CLIENT, { world }))).toBe(0)
})

test('the open page of an order follows what the platform decides', async () => {
  const app = await card(Seeded.underReview)
  await app.tap('服务名称：和焦虑好好相处')
  expect(app.text()).toMatch(/订单状态退款审核中.*申请售后审核中$/)
  decide('afterSale', 1)
  await app.wait()
  expect(app.text()).toMatch(/^(?!.*(待完成|申请售后)).*订单状态已退款/)
})

test("the seller's case-record rows wait for the probe, and follow it", async () => {
  const world = () => void caseRecords().set(Seeded.finished, { id: 77, at: daysAgo(1), notes: { info: '首次来访，独居' } })
  const app = await card(Seeded.finished, COUNSELLOR, { world, replies: { isCaseRecord: 'offline' } })
  await app.tap('林晓')
  expect(app.text()).not.toMatch(/[已未]填写|本次个案记录/)
  app.reply('isCaseRecord', 'normal')
  await app.hide()
  await app.hide(false)
  await app.tap('编辑本次个案记录')
  expect(app.text()).toMatch(/^修改个案记录.*首次来访，独居/)
})

describe('a write-off', () => {
  test('is not agreed while a refund is under review, which would leave the sessions as they are', async () => {
    const world = () => {
      stored(Seeded.onSite).refund = Refund.underReview
      writeOffRequests().push({ ...writeOffRequests()[0]!, id: 5, applicant: 1, outcome: 'open' })
    }
    const app = await open(MINE, { hexiao: 1 }, COUNSELLOR, { world })
    await taps(app, '核销申请', '同意', '确定')
    expect([app.toast(), writeOffRequests().at(-1)?.outcome]).toEqual(['退款审核中', 'open'])
  })

  test('that was applied for, on the way from the package’s order, waits for the other party', async () => {
    const app = await open(MINE, {}, CLIENT)
    await taps(app, '套餐(3)', '去核销', '核销', '提交', '核销申请')
    expect(app.text()).toContain('待确认')
    expect(app.all('.application button')).toEqual([])
  })

  test.for([
    [2, ['同意', '确定'], '剩余服务次数：4次', Status.paid],
    [6, ['同意', '确定'], '已完成', Status.finished],
    [2, ['拒绝', '提交'], '剩余服务次数：6次', Status.paid],
  ] as const)('of %i and %j leave %s', async ([times, texts, shown, status]) => {
    const world = () => writeOffRequests().push({ ...writeOffRequests()[0]!, id: 5, applicant: 1, times, outcome: 'open' })
    const app = await open(MINE, { hexiao: 1 }, COUNSELLOR, { world })
    await taps(app, '核销申请', texts[0])
    if (texts[0] === '拒绝') await app.type('请填写拒绝理由，拒绝时必填。', '次数不符')
    await app.tap(texts[1])
    expect(app.all('.application button')).toEqual([])
    await app.back()
    expect([app.text().includes(shown), stored(Seeded.onSite).status]).toEqual([true, status])
  })
})
