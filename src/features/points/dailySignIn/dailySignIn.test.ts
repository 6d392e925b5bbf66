import { CLIENT, NEWCOMER, startApp } from '@test/app'
import { expect, onTestFinished, test, vi } from 'vitest'
import { settings } from '@/platform/settings'
import { signedToday } from './api'
import { blanksOf, daysOf, moved } from './calendar'

const ROUTE = '/pages/home/sign-in/index'
const MARKS = { signed: 'x', missed: 'm', today: 'T', plain: '.' }

test.each([
  ['the first of a month', { year: 2026, month: 3 }, [], 1, 'T.....', 31, 0],
  ['the current month', { year: 2026, month: 3 }, ['2026-03-02', '2026-3-3', '2026-02-04'], 5, 'mxxmT.', 31, 0],
  ['the same month of another year', { year: 2025, month: 3 }, ['2025-03-01'], 5, 'x.....', 31, 6],
  ['a leap February', { year: 2024, month: 2 }, [], 5, '......', 29, 4],
])('%s', (_, month, signed, today, marks, length, blanks) => {
  const days = daysOf(month, signed, new Date(2026, 2, today))
  expect(
    days
      .slice(0, 6)
      .map(day => MARKS[day.state])
      .join(''),
  ).toBe(marks)
  expect([days.length, blanksOf(month)]).toEqual([length, blanks])
})

test('before January comes December', () => {
  expect(moved({ year: 2026, month: 1 }, -1)).toEqual({ year: 2025, month: 12 })
})

test('signing today brings points, once', async () => {
  const app = await startApp(ROUTE, {}, { as: CLIENT })
  expect((await signedToday()).response_data).toBe(0)
  await app.tap('签')
  expect(app.text()).toMatch(/325\s*Davoder.*已坚持打卡15天.*连续签到数4天/)
  expect(app.text()).toMatch(/\+\s*5/)
  expect(app.toast()).toBeUndefined()
  expect(app.all('.today')).toHaveLength(0)
  expect((await signedToday()).response_data).toBe(1)
})

test('where it is still yesterday for the servers, that day is signed', async () => {
  const { timeZone } = settings
  onTestFinished(() => void (settings.timeZone = timeZone))
  settings.timeZone = 'America/Los_Angeles'
  const app = await startApp(ROUTE, {}, { as: NEWCOMER })
  expect(app.all('.today')[0]!.textContent).toBe('6签')
})

test('a page that stays open over the end of a month offers the new day', async () => {
  const app = await startApp(ROUTE, {}, { as: CLIENT })
  await app.hide()
  vi.setSystemTime('2026-04-01T10:00')
  await app.hide(false)
  expect(app.text()).toMatch(/连续签到数0天.*2026 年 4 月.*1签/)
})

test('missed days are made up until the cards are used', async () => {
  const app = await startApp(ROUTE, {}, { as: NEWCOMER })
  for (let card = 0; card < 3; card++) await app.tap('补')
  expect(app.toast()).toBe('签到成功2026-03-03')
  await app.tap('补')
  expect(app.toast()).toBe('补签次数已用完')
  expect(app.all('.signed')).toHaveLength(3)
  expect(app.text()).toContain('可补签次数 0')
})

test('last month shows its own figures and takes no taps', async () => {
  const app = await startApp(ROUTE, {}, { as: CLIENT })
  await app.tap('上个月')
  expect(app.requests('/get_member_sign_list').map(({ fields }) => fields.month)).toEqual(['2026-3', '2026-2'])
  expect(app.text()).toContain('本月累积打卡8天')
  expect([app.all('.signed').length, app.all('button.day').length]).toEqual([8, 0])
})

test('back on this month without a connection, its signed days are not offered for a make-up', async () => {
  const app = await startApp(ROUTE, {}, { as: CLIENT })
  await app.tap('上个月')
  app.mood('offline')
  await app.tap('下个月')
  expect([app.all('.signed').length, app.toast()]).toEqual([5, '网络连接失败'])
})
