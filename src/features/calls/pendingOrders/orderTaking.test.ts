import { confirmPending } from '@/features/counselling/booking/api'
import { ShelfState } from '@/features/counselling/offers/api'
import { allPackages, allServices } from '@server/world/counselling/counsellors'
import { pool } from '@server/world/counselling/pool'
import { bills } from '@server/world/money/wallet'
import { ANCHOR, CLIENT, COUNSELLOR, NOW, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, test, vi } from 'vitest'
import { grabOrder, PoolStatus } from './api'

const CENTRE = '/pages/min/Order_center/Order_center'
const first = () => pool()[0]!

/** The centre with one open order, the client's. */
const withOne = (mode: number, as = COUNSELLOR) =>
  startApp(CENTRE, {}, { as, world: () => void pool().splice(0, Infinity, { ...pool()[2]!, kind: mode }) })

test('the list pages and searches; a pull-down clears the search', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  const rows = () => app.all('article').length
  const counts = [rows()]
  await app.scrollToEnd()
  counts.push(rows())
  await app.type('搜索...', '林晓')
  await app.tap('搜索')
  counts.push(rows())
  await app.pullDown()
  expect([...counts, rows(), (app.find('搜索...') as HTMLInputElement).value]).toEqual([20, 24, 1, 20, ''])
})

test('a grabbed order leaves the list and waits under "我的抢单"', async () => {
  const app = await withOne(1)
  await app.tap('立即抢单')
  expect([app.all('article'), first().status]).toEqual([[], PoolStatus.toConfirm])
  await app.tap('确定')
  await app.wait(200)
  expect(app.text()).toMatch(/我的抢单.*接单时间：.*预约咨询林晓.*剩余接单时间/)
})

test("the client's open list shows at once that somebody has taken the order", async () => {
  const app = await startApp('/pages/trtcMeeting/chatList', { ist: 1 }, { as: CLIENT })
  const [before, order] = [app.text(), pool()[2]!]
  await ask(2, grabOrder, { id: order.id })
  await app.wait()
  expect([order.status, app.text() === before]).toEqual([PoolStatus.toConfirm, false])
})

test('a client who refuses a counsellor can have the money back, and gets it when nobody else is found', async () => {
  const app = await startApp('/pages/trtcMeeting/chatList', { ist: 1 }, { as: CLIENT, world: () => void pool().splice(1) })
  for (const text of ['拒绝', '确定']) await app.tap(text)
  expect(app.text()).toMatch(/前没有找到咨询师，将自动退款.*取消订单\s*加速派发/)
  await app.tap('取消订单')
  expect(app.text()).toContain('取消后 ¥650.00 将原路退回')
  await app.tap('取消')
  vi.setSystemTime(NOW + 3 * 86_400_000 + 10_000)
  await app.hide()
  await app.hide(false)
  const refunds = bills().filter(({ sn, title }) => !sn && title === '购买咨询退款')
  expect([refunds, app.text()]).toMatchObject([[{ fen: 65_000 }], expect.stringMatching(/^(?!.*取消订单).*已退款/)])
})

test.for([
  [3, PoolStatus.toConfirm],
  [4, PoolStatus.taken],
] as const)('an order of mode %i leads into its group', async ([mode, status]) => {
  const app = await withOne(mode)
  await app.tap('立即抢单')
  await app.tap('进入群聊')
  expect([app.query(), app.toast(), first().status]).toEqual([
    { conversationID: `GROUP${first().groupID}`, isTarot: '1' },
    undefined,
    status,
  ])
})

test('who comes second is told, and loses the row', async () => {
  const app = await withOne(1, ANCHOR)
  Object.assign(first(), { status: PoolStatus.taken, counsellorId: 2 })
  await app.tap('立即抢单')
  expect([app.toast(), app.all('article'), first().counsellorId]).toEqual([expect.stringContaining('已被抢走'), [], 2])
})

test('who repeats a grab whose answer was lost keeps the order, and it is placed once', async () => {
  const app = await withOne(4)
  await grabOrder({ id: first().id })
  const { consultation } = first()
  await app.tap('立即抢单')
  expect(app.text()).toContain('抢单成功')
  expect(first().consultation).toBe(consultation)
})

test.for([
  [1, '发布咨询'],
  [2, '发布套餐'],
] as const)('without an offer for mode %i the counsellor is led to %s', async ([mode, title]) => {
  const app = await withOne(mode)
  for (const offer of [...allServices(), ...allPackages()]) offer.shelf = ShelfState.off
  await app.tap('立即抢单')
  await app.wait(1200)
  expect([app.all('h1')[0]?.textContent, first().status]).toEqual([title, PoolStatus.toDispatch])
})

test('a client can’t grab; confirmed, an order is the grabber’s at the price that was paid', async () => {
  await withOne(2, CLIENT)
  expect((await grabOrder({ id: 3 })).code).toBe(0)
  Object.assign(first(), { status: PoolStatus.toConfirm, counsellorId: 3, takenAt: first().paidAt, fen: 1234 })
  await confirmPending({ id: 3 })
  expect(first().consultation).toMatchObject({ counsellorId: 3, fen: 1234, status: 2 })
})

test('from the grabbed orders a link leads to the sold ones', async () => {
  const app = await startApp('/pages/min/Order_center/Graborders', {}, { as: COUNSELLOR })
  await app.tap('我的订单')
  expect(app.text()).toMatch(/^销售订单/)
})

test('a grabbed group consultation offers its chat only once it has one', async () => {
  const app = await startApp('/pages/min/Order_center/Graborders', {}, { as: COUNSELLOR })
  expect(app.text()).toContain('待确认中...')
  pool()[3]!.groupID = 'g'
  await app.pullDown()
  expect(app.text()).toMatch(/^(?!.*待确认中).*进入群聊/)
})
