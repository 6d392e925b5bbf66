import { memberById, members } from '@server/world/account/members'
import { holdingsOf } from '@server/world/money/wallet'
import { movePoints, pointsEntries } from '@server/world/points/ledger'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { unheard } from '@test/network'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { exchangePoints } from '@/features/money/payment/api'

const HUB = '/pages/PointsMall/point'
const TASKS = '/pages/PointsMall/Integral-task'
const EXCHANGE = '/pages/PointsMall/quarnelPowerValue'
const client = () => memberById(1)!

const titles = (app: App) => app.all('nav button').map(tile => tile.textContent)

test('every movement stands in the ledger, which adds up to each balance', async () => {
  const app = await startApp('/pages/PointsMall/point-Details/point-Details', {}, { as: CLIENT })
  expect(movePoints(client(), -321, '太多')).toBeTruthy()
  movePoints(client(), -320, '全部')
  movePoints(client(), -5, '退回', { mayOwe: true })
  for (const { id, integral } of members())
    expect(pointsEntries().reduce((sum, { member, by }) => sum + (member === id ? by : 0), 0)).toBe(integral)
  await app.pullDown()
  expect(app.text()).toMatch(/退回\S* ?[-\d: ]+-5.*全部.*-320.*每日签到.*\+5/)
  expect(app.text()).not.toContain('太多')
})

test.each([
  ['an entry without a title', { title: '', mode: 2, integral: 7 }, '无', '-7'],
  ['a credit', { title: '签到', mode: '1', integral: 7 }, '签到', '+7'],
])('%s', async (_, entry, title, amount) => {
  const replies = { getMyIntegralList: { code: 1, data: [entry], count: 1, integral: 9 } }
  const app = await startApp('/pages/PointsMall/myIntegral', {}, { as: CLIENT, replies })
  expect(app.text()).toMatch(/我的Davoder ?9/)
  expect([app.find(title), app.find(amount)]).toHaveLength(2)
})

test('the exchange of sister points is offered to those who have some', async () => {
  expect(titles(await startApp(HUB, {}, { as: CLIENT }))).toEqual(['任务奖励', 'Davoder商城', '兑换Davoder', 'Davoder抽奖'])
  const other = await startApp(HUB, {}, { as: COUNSELLOR })
  expect([titles(other), other.toast()]).toEqual([['任务奖励', 'Davoder商城', 'Davoder抽奖'], undefined])
})

test('a task done elsewhere reads so on return, and its points have arrived', async () => {
  const app = await startApp(HUB, {}, { as: CLIENT })
  await app.tap('任务奖励')
  await app.tap('点击开启')
  expect(app.text()).toContain('恭喜您开出')
  await app.tap('开心收下')
  await app.tap('去完成每日签到')
  await app.tap('签')
  await app.wait(2000)
  await app.back()
  expect(app.text()).toMatch(/每日签到（1\/1）.{0,20}已完成/)
  expect(app.text()).not.toContain('点击开启')
  await app.back()
  expect(app.text()).toContain('345')
})

test('tasks are counted as numbers, and some start afresh on a tab', async () => {
  const task = (task_id: unknown, task_title: string, more: object = {}) => ({
    ...{ task_id, task_title, task_type: 2, nums1: 0, nums: 1, targeturl: '/pages/home/index' },
    ...more,
  })
  const data = [
    task(7, '多做', { nums1: '10', nums: '9' }),
    task('26', '邀请'),
    task(8, '每周', { task_type: 3 }),
    task('33', '重来', { targeturl: '/pages/home/sign-in/index' }),
  ]
  const replies = { getTaskList: { code: 1, data, count: 4 }, isOpenIntegralBox: { code: 0, msg: '无' } }
  const app = await startApp(TASKS, {}, { as: CLIENT, replies })
  expect(app.text()).toMatch(/每日任务 ?多做（10\/9）已完成 ?邀请去完成 ?重来（0\/1）去完成 ?荣誉任务$/)
  await app.tap('去完成重来')
  expect(app.routes()).toEqual(['/pages/home/sign-in/index'])
})

async function exchange(app: App, number: string) {
  await app.type('请输入', number)
  await app.tap('兑换')
  await typePin(app)
}

test('points that could not be read are not said to be none', async () => {
  const app = await startApp(EXCHANGE, {}, { as: CLIENT, replies: { getRozavodIntegral: 'offline' } })
  expect(app.text()).toContain('网络连接失败')
  app.reply('getRozavodIntegral', 'normal')
  await app.tap('重试')
  expect(app.text()).toMatch(/Rozavod积分 ?60/)
})

test('sister points become ten times as many, and too many are refused', async () => {
  const app = await startApp(EXCHANGE, {}, { as: CLIENT })
  await app.tap('兑换')
  expect(app.toast()).toBe('请输入兑换数量')
  await app.type('请输入', '5')
  expect(app.text()).toContain('可兑换Davoder 50')
  await exchange(app, '5')
  expect([app.toast(), holdingsOf(client()).sisterPoints, client().integral]).toEqual(['兑换成功', 55, 370])
  expect(app.text()).toMatch(/Rozavod积分 ?55.*可兑换Davoder 0/)
  await app.wait(1000)
  app.reply('exchangeRozavodByQuarni', unheard(exchangePoints))
  await exchange(app, '3')
  expect([app.toast(), app.text()]).toEqual(['网络连接失败', expect.stringMatching(/Rozavod积分 ?52/)])
  app.reply('exchangeRozavodByQuarni', 'normal')
  await app.wait(1000)
  await typePin(app)
  expect([app.toast(), holdingsOf(client()).sisterPoints, client().integral]).toEqual(['兑换成功', 52, 400])
  await app.wait(1000)
  await exchange(app, '1000')
  expect([app.toast(), client().integral]).toEqual(['Rozavod积分不足', 400])
})
