import { PayType } from '@/features/money/payment/payTypes'
import { memberById } from '@server/world/account/members'
import { courses } from '@server/world/courses/courses'
import { orderOf, refund, settle } from '@server/world/orders/orders'
import { creditTo } from '@server/world/promotion/referrals'
import { decide } from '@server/reviews'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'
import { ownOrder } from '@/features/courses/purchase/api'
import { activityInvitees, invitees, promotionOrders } from './api'

const ORDERS = '/pages/min/generalization/generalization'
const INVITEES = '/pages/min/invitedDetail/index'

async function buyCourse(buyerId: number, from_id?: number) {
  const buyer = memberById(buyerId)!
  const course = courses().find(one => one.price > 5000 && one.teacherId > 100 && !one.insidersOnly)!
  const { response_data } = await ask(buyerId, ownOrder, { project_id: course.id, ...(from_id && { from_id }) })
  const order = orderOf(buyer, response_data!.sn)!
  settle(order, PayType.wechat)
  return order
}
const rowOf = async (memberId: number, sn: string) => {
  const { data, shouyi } = await ask(memberId, promotionOrders, { page: 1, limit: 100, type: 0 })
  return { ...data?.find(row => row.sn === sn), shouyi: Number(shouyi) }
}

test('a share is paid out once the platform has passed it, and a refund takes it back', async () => {
  const app = await startApp(ORDERS, {}, { as: COUNSELLOR })
  const promoter = memberById(2)!
  const order = await buyCourse(1)
  const share = Math.floor(order.fen / 10)
  const before = await rowOf(2, order.sn)
  expect(before).toMatchObject({ type: 3, is_issue: 1, dprice: (share / 100).toFixed(2), dcreated_time: '' })
  const had = promoter.amount
  expect(decide('promotion', order.id)).toBe(true)
  const passed = await rowOf(2, order.sn)
  await app.wait()
  expect(app.all('li')[0]!.textContent).toContain(order.sn)
  expect([passed.is_issue, promoter.amount - had]).toEqual([4, share])
  expect(passed.shouyi - before.shouyi).toBeCloseTo(share / 100)
  refund(order)
  expect(await rowOf(2, order.sn)).toMatchObject({ is_issue: 5, dprice: '0.00', shouyi: before.shouyi })
  expect(promoter.amount).toBe(had)
})

test('whoever shared the link comes before the buyer’s referrer, and nobody earns by themself', async () => {
  await startApp(ORDERS, {}, { as: COUNSELLOR })
  const linked = await buyCourse(1, 3)
  expect([(await rowOf(3, linked.sn)).type, (await rowOf(2, linked.sn)).type]).toEqual([3, undefined])
  const own = await buyCourse(201, 201)
  expect([(await rowOf(201, own.sn)).type, (await rowOf(1, own.sn)).type]).toEqual([undefined, 3])
})

test('the list tells each order’s state, and hides a share that is lost', async () => {
  const app = await startApp(ORDERS, { istype: 3 }, { as: COUNSELLOR })
  expect(app.requests('/mySonOrder')[0]?.fields).toMatchObject({ type: '3', limit: '20' })
  const cards = app.all('li').map(card => card.textContent!)
  expect(cards.find(text => text.includes('已退款'))).not.toMatch(/分成/)
  expect(cards.find(text => text.includes('已发放'))).toMatch(/购买人：山间\.\.\..*分成费用.*分成时间/)
  await app.open(ORDERS, { istype: 5 })
  expect(app.requests('/mySonOrder').at(-1)?.fields.type).toBe('0')
})

test('one looks down the own chain of invitees, and nowhere else', async () => {
  const app = await startApp(INVITEES, {}, { as: COUNSELLOR })
  await app.tap('查看下级3')
  expect(app.query()).toEqual({ ids: '1' })
  expect(app.all('li')).toHaveLength(3)
  await app.tap('13800000201')
  expect(phone.opened).toEqual(['tel:13800000201'])
  expect((await ask(1, invitees, { page: 1, num: 20, from_member_id: 2 })).code).toBe(0)

  await app.open(INVITEES, { integral_id: 6600, from_member_id: 2 })
  await app.tap('查看下级2')
  expect([app.query(), app.all('li').length]).toEqual([{ integral_id: '6600', from_member_id: '204' }, 2])

  const asked = { page: 1, num: 20, from_member_id: 204, integral_id: 6600 }
  const numbers = async (viewer: number) =>
    (await ask(viewer, activityInvitees, asked)).response_data?.list.map(({ mobile }) => mobile)
  expect(await numbers(2)).toEqual(['13800000209', '13800000210'])
  expect(await numbers(1)).toEqual(['138****209', '138****210'])
})

test('the export holds the own invitees, and a name in it is no formula', async () => {
  const world = () => {
    creditTo('1', Object.assign(memberById(210)!, { nickname: '=HYPERLINK("x")' }))
  }
  const app = await startApp(INVITEES, {}, { as: CLIENT, world })
  let table = ''
  const { createObjectURL } = URL
  URL.createObjectURL = file => {
    void (file as Blob).text().then(text => (table = text))
    return createObjectURL(file)
  }
  await app.tap('导出')
  URL.createObjectURL = createObjectURL
  expect(phone.saved).toEqual(['我的推广.csv'])
  expect(table).toContain(`"'=HYPERLINK(""x"")"`)
  const [sent] = app.requests('/my_promote_csv')
  expect([sent!.method, Object.keys(sent!.fields)]).toEqual(['POST', ['member_id', 'access_token']])
})

test('income that nobody has told yet is no 0', async () => {
  const app = await startApp('/pages/MyDistribution/record', {}, { as: COUNSELLOR, mood: 'offline' })
  const figures = () => app.all('.income b').map(figure => figure.textContent)
  expect(figures()).toEqual(['--', '--'])
  app.mood('normal')
  await app.tap('重试')
  expect(figures()).toEqual(['9.89', '0.00'])
})
