import { consultations, seededSn, Status } from '@server/world/counselling/consultations'
import { ask as asMember } from '@test/asking'
import { ANCHOR, COUNSELLOR, type Start, startApp } from '@test/app'
import { peer } from '@test/peers'
import { cancelOrder } from '@/features/orders/records/api'
import { expect, test } from 'vitest'

const PAGE = '/pages/live/isNowCall'
const BELOW = '/pages/min/shield/shield'
const sn = seededSn(470)
const statusOf = () => consultations().find(order => order.sn === sn)?.status

async function ask(query: object = {}, start: Start = {}) {
  const app = await startApp(BELOW, {}, { as: COUNSELLOR, ...start })
  const client = await peer('1')
  await app.open(PAGE, { call: 1, order_number: sn, is_now_call: 1, fromUserID: 1, product_id: 88, ...query })
  return { app, told: () => client.heard.received.map(({ payload }) => (payload as { text?: string }).text) }
}

test.for([
  [['确认'], 2, Status.paid, '/pages/home/index'],
  [['取消', '确定'], 99, Status.refunded, BELOW],
] as const)('%j tells the client, also once the time has run out', async ([buttons, verdict, status, route]) => {
  const { app, told } = await ask()
  await app.wait(62_000)
  expect(app.text()).toMatch(/[^\d-]0秒.*用户留言\s*无留言/)
  for (const button of buttons) await app.tap(button)
  await app.wait(2000)
  expect(told()).toEqual([`roomId=&userID=2&is_now_call=${verdict}&product_id=88&order_number=${sn}`])
  expect([statusOf(), app.routes()]).toEqual([status, [route]])
})

test.for<[string, object, Start, string | undefined, number]>([
  ['another counsellor', {}, { as: ANCHOR }, '订单不存在', Status.waiting],
  ['a client whom messaging lacks', { fromUserID: 99_999 }, {}, '用户不在线5', Status.paid],
  ['a route that wants no answer', { is_now_call: 0 }, {}, undefined, Status.paid],
])('nothing is sent for %s', async ([, query, start, toast, status]) => {
  const { app, told } = await ask(query, start)
  await app.tap('确认')
  expect([app.toast(), told(), statusOf()]).toEqual([toast, [], status])
})

test('the question closes by itself when its client calls the order off', async () => {
  const { app } = await ask()
  await asMember(201, cancelOrder, { order_id: 470 })
  await app.wait()
  expect([app.toast(), app.text()]).toEqual(['该订单已取消', expect.not.stringContaining('是否接单')])
  await app.wait(2000)
  expect(app.route()).toBe(BELOW)
})

test('after a lost connection the question is back', async () => {
  const { app } = await ask({}, { replies: { '/accept_suborder': 'offline' } })
  await app.tap('确认')
  app.reply('/accept_suborder', 'normal')
  await app.tap('确认')
  expect(statusOf()).toBe(Status.paid)
})
