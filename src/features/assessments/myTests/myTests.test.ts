import { catchUp } from '@server/frame'
import { revoke, sayInGroup } from '@server/messaging/chats'
import { quit } from '@server/messaging/groups'
import { dealtTarot } from '@server/samples/readings'
import { memberById } from '@server/world/account/members'
import { reading, readings } from '@server/world/assessments/readings'
import { testOrder } from '@server/world/assessments/testOrders'
import { bills } from '@server/world/money/wallet'
import { createOrder, refund, settle } from '@server/world/orders/orders'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { describe, expect, test, vi } from 'vitest'
import { completeReading, refundReading } from '@/features/assessments/readingOrders/api'
import { PayType } from '@/features/money/payment/payTypes'

const MINE = '/pages/Myevaluation/index'
const DETAIL = '/pages/Myevaluation/tl_order_detail'
const client = () => memberById(1)!

function buyTarot() {
  const detail = { kind: 91, question: '要不要换工作', material: [dealtTarot(18, 2)] }
  settle(createOrder(reading, client(), { title: '新的解读', fen: 1990, detail }), PayType.coins)
}

async function withNewReading() {
  const app = await startApp(MINE, { tabIndex: 1 }, { as: CLIENT, world: buyTarot })
  const { id: order_id, detail } = readings()[0]!
  return { app, order: { order_id, group_id: detail.groupID! } }
}

describe('a reading', () => {
  test('is cancelled after a question, and its money comes back once', async () => {
    const { app, order } = await withNewReading()
    expect(await completeReading(order)).toMatchObject({ code: 0 })
    for (const text of ['取消', '再等等']) await app.tap(text)
    expect(client().coins).toBe(48_010)
    for (const text of ['取消', '取消并退款']) await app.tap(text)
    expect(app.text()).not.toContain('新的解读')
    expect(await refundReading(order)).toMatchObject({ code: 0 })
    expect(client().coins).toBe(50_000)
    await app.open(DETAIL, order)
    expect(app.text()).toContain('退款金额19.90 元')
  })

  test('takes five answers, and none once it is cancelled, on the counsellor’s open screen either', async () => {
    const app = await startApp(MINE, {}, { as: COUNSELLOR, world: buyTarot })
    const order = readings()[0]!
    await app.open('/TUIKit/TUI-Chat/chat', { conversationID: `GROUP${order.detail.groupID}`, isTarot: 1 })
    for (let left = 5; left; left--) {
      await app.type(`剩余发送条数${left}条`, '先别急着决定。')
      app.find(`剩余发送条数${left}条`).dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
      await app.wait()
    }
    expect(app.find('发送次数已用完')).toBeTruthy()
    refund(order)
    await app.wait()
    expect(app.find('订单已结束')).toBeTruthy()
  })

  test('once answered can only be finished, which pays the counsellor once', async () => {
    const { app, order } = await withNewReading()
    const before = memberById(2)!.amount
    await app.tap('立即测评')
    expect(app.query()).toEqual({ conversationID: `GROUP${order.group_id}`, isTarot: '1' })
    sayInGroup(2, order.group_id, '先别急着决定。')
    await app.back()
    expect(await refundReading(order)).toMatchObject({ code: 0 })
    await app.tap('完成')
    expect(app.requests('/agreeTarotOrder')).toEqual([])
    await app.tap('确定')
    expect(await completeReading(order)).toMatchObject({ code: 0 })
    expect(memberById(2)!.amount - before).toBe(1592)
    for (const text of ['已完成', '新的解读']) await app.tap(text)
    expect(app.text()).toMatch(/支付金额19\.90 元咨询内容要不要换工作塔罗牌\s*月亮 \+ 逆位/)
  })

  test.for([
    ['has left its group', (groupID: string) => quit('2', groupID)],
    ['has taken the answer back', (groupID: string) => revoke('2', sayInGroup(2, groupID, '发错了').ID)],
  ] as const)('is still refunded when the counsellor %s', async ([, act]) => {
    const { order } = await withNewReading()
    act(order.group_id)
    expect([(await completeReading(order)).code, (await refundReading(order)).code, client().coins]).toEqual([0, 1, 50_000])
  })

  test.for([
    ['answered, pays its counsellor', '先别急着决定。', ['2 +1592', '1 -1990']],
    ['not answered, comes back', '', ['1 +1990', '1 -1990']],
  ] as const)('that nobody ends, %s', async ([, answer, moved]) => {
    const { order } = await withNewReading()
    const { sn } = readings()[0]!
    if (answer) sayInGroup(2, order.group_id, answer)
    vi.setSystemTime(Date.now() + 31 * 86_400_000)
    catchUp()
    catchUp()
    const own = bills().filter(bill => bill.sn === sn)
    expect(own.map(({ member, direction, fen }) => `${member} ${direction === 'in' ? '+' : '-'}${fen}`)).toEqual(moved)
  })

  test('takes its points back when it is cancelled, even those that are spent', async () => {
    const { order } = await withNewReading()
    client().integral = 0
    await refundReading(order)
    expect(client().integral).toBe(-5)
  })

  test.for([COUNSELLOR, ANCHOR])('is neither finished nor cancelled by %s', async as => {
    await startApp(MINE, {}, { as, world: buyTarot })
    const { id: order_id, detail } = readings()[0]!
    const order = { order_id, group_id: detail.groupID! }
    expect(await refundReading(order)).toMatchObject({ code: 0 })
    sayInGroup(2, order.group_id, '先别急着决定。')
    expect(await completeReading(order)).toMatchObject({ code: 0 })
  })

  test.for([
    [CLIENT, true],
    [COUNSELLOR, true],
    [ANCHOR, false],
  ] as const)('is read by %s: %s', async ([as, reads]) => {
    const app = await startApp(DETAIL, { order_id: 490 }, { as })
    expect(app.text().includes('渐渐疏远')).toBe(reads)
  })

  test.for([
    { connect: '问题', tarot: '[{' },
    { connect: '', tarot: '[{"thumb":"/a.png"}]' },
  ])('shows only its facts with %o', async subject => {
    const data = { id: 1, sn: 'Q1', appraisal_id: 91, pay_price: 0, refund_price: '0.00', ...subject }
    const app = await startApp(DETAIL, { order_id: 1 }, { as: CLIENT, replies: { '/Tarot/getDetail': { code: 1, data } } })
    expect(app.text()).toMatch(/订单号Q1$/)
  })
})

test.for([
  [0, '睡眠质量评估', '/pages/Personalreport/index', /睡眠质量评估-你的总得分-19/],
  [0, '高敏感特质测试', '/pages/result/index', /^测试报告高敏感特质测试/],
  [1, '依恋类型测试', '/pages/Populardetails/index', /^心理测试依恋类型测试.*开始测试/],
] as const)('in tab %i, "%s" opens %s', async ([tabIndex, title, route, shown]) => {
  const world = () => settle(createOrder(testOrder, client(), { title, fen: 990, detail: { testId: 3 } }), PayType.coins)
  const app = await startApp(MINE, { tabIndex }, { as: CLIENT, world })
  await app.tap(title)
  expect([app.route(), app.text()]).toEqual([route, expect.stringMatching(shown)])
})
