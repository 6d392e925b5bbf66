import { testInvitation } from '@/features/account/registration/api'
import { addressOf } from '@/platform/http'
import { app as server } from '@server/frame'
import { memberById, tokenOf } from '@server/world/account/members'
import { latestSubmission } from '@server/world/assessments/submissions'
import { waitingOrders } from '@server/world/assessments/testOrders'
import { couponsOf, Def, grantCoupon } from '@server/world/money/coupons'
import { inboxOf } from '@server/world/chat/notices'
import { daysAgo } from '@server/world/state'
import { answerWith } from '@test/answering'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'

const DETAIL = '/pages/Populardetails/index'
const PREVIEW = '/pages/result/index'
const ORDER = '/Evaluation/creatAppraisalOrder'
const client = () => memberById(1)!

async function order(app: App) {
  for (const control of ['点击开始测试', '已阅', '立即下单']) await app.tap(control)
}

async function payWithCoins(app: App) {
  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
  await app.wait(1500)
}

test('a test is bought with the best coupon, waits, and is used up by its answers', async () => {
  const app = await startApp(DETAIL, { id: 3, isType: 2, from_member_id: 2 }, { as: CLIENT })
  await order(app)
  expect(app.requests(ORDER)[0]?.fields).toMatchObject({ appraisal_id: '3', istype: '2', from_id: '2', coupon_id: '8' })
  await payWithCoins(app)
  expect([client().coins, couponsOf(client()).some(({ id }) => id === 8)]).toEqual([50_000 - 490, false])
  expect(app.text()).toMatch(/依恋类型测试\s*已购买/)

  const [{ sn } = { sn: '' }] = waitingOrders(1)
  await app.tap('点击开始测试')
  expect(app.query()).toEqual({ id: '3', cepin: '0', chat_appraisal_id: '0', member_id: '2', istype: '2', is_pay: '1', sn })
  await answerWith(app, 'BBBBB')
  await app.wait(800)
  expect([waitingOrders(1), app.text()]).toEqual([[], expect.stringContaining('综合分析')])
})

test('reading the agreement leaves the coupon that was found', async () => {
  const app = await startApp(DETAIL, { id: 3 }, { as: CLIENT })
  for (const control of ['点击开始测试', '《服务协议》']) await app.tap(control)
  await app.back()
  expect(app.text()).toContain('已优惠¥5.00')
})

test('a coupon that covers the price leaves nothing to pay, and no PIN to type', async () => {
  const world = () => void grantCoupon(client(), { ...Def.evaluation, value: 20 })
  const app = await startApp(DETAIL, { id: 3 }, { as: CLIENT, world })
  await order(app)
  expect([app.toast(), client().coins, waitingOrders(1).length]).toEqual(['下单成功', 50_000, 1])
})

test('a pass pays for a whole test, once its owner has chosen it', async () => {
  const app = await startApp(DETAIL, { id: 3 }, { as: CLIENT })
  for (const control of ['点击开始测试', '优惠券', '测评解读次卡']) await app.tap(control)
  await app.wait(1000)
  for (const control of ['已阅', '立即下单']) await app.tap(control)
  expect([app.toast(), client().coins, waitingOrders(1).length]).toEqual(['下单成功', 50_000, 1])
})

test('a paid test is not ordered again because its page could not be reloaded', async () => {
  const app = await startApp(DETAIL, { id: 3 }, { as: COUNSELLOR })
  await order(app)
  app.reply('/Evaluation/appraisal_info', 'offline')
  await payWithCoins(app)
  await app.tap('点击开始测试')
  expect([app.requests(ORDER).length, app.text()]).toEqual([1, expect.stringContaining('1/5')])
})

test.for([
  { code: 1, msg: '库存不足' },
  { code: 0, msg: '库存不足' },
])('an order answered with %j is not paid', async reply => {
  const app = await startApp(DETAIL, { id: 3 }, { as: CLIENT, replies: { [ORDER]: reply } })
  await order(app)
  expect([app.toast(), app.text().includes('立即付款')]).toEqual(['库存不足', false])
})

test('a locked report is paid for and then opens', async () => {
  const app = await startApp(PREVIEW, { id: 8 }, { as: CLIENT })
  await app.tap('查看报告')
  expect(app.text()).toContain('需支付6.90元测评费用')
  await app.tap('确定')
  await payWithCoins(app)
  expect([client().coins, app.text()]).toEqual([50_000 - 690, expect.stringContaining('-你的总得分-16')])
})

test('the payment box shows the price of the order, not the listed one', async () => {
  const replies = { [ORDER]: { code: 200, response_data: { sn: 'A1', price: 120 } } }
  const app = await startApp(PREVIEW, { id: 8 }, { as: CLIENT, replies })
  await app.tap('查看报告')
  await app.tap('确定')
  expect(app.all('[data-order]')[0]?.textContent).toContain('1.20')
})

test.for([
  ['a second guest', 4, 1, /2注册1登录.*报告已解锁/],
  ['the first guest again', 202, 1, /1注册1登录 剩余时间.*再邀请1位/],
  ['the inviter', 1, 1, /1注册1登录 剩余时间.*再邀请1位/],
  ['a guest after the window', 4, 4, /邀请时间已结束/],
] as const)('the registration of %s', async ([, guest, daysSince, shown]) => {
  const app = await startApp(DETAIL, { id: 8 }, { as: CLIENT })
  latestSubmission(1, 8)!.at = daysAgo(daysSince)
  const body = new URLSearchParams({ access_token: tokenOf(memberById(guest)!), type: '1', member_id: '1', appraisal_id: '8' })
  await app.open(PREVIEW, { id: 8 })
  await server.request(addressOf('main', testInvitation.path), { method: 'POST', body })
  await app.wait()
  expect(app.text()).toMatch(shown)
  const { text } = inboxOf(1).notices[0]!
  expect(text.includes('好友已帮您解锁《')).toBe(guest === 4 && daysSince === 1)
})
