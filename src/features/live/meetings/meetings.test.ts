import { upcoming } from '@server/world/live/appointments'
import { roomOf } from '@server/world/live/lives'
import { ANCHOR, COUNSELLOR, startApp } from '@test/app'
import { sentTwice } from '@test/network'
import { expect, test } from 'vitest'
import { cancelPushedShow } from '@/features/live/previews/api'

const LIST = '/pages/min/chenh/listche'
const CREATE = 'makeAnAnchorAppointment'
const titles = () => upcoming(roomOf(3)!).map(({ title }) => title)

test('a meeting is created at its price, listed, and taken down', async () => {
  const app = await startApp(LIST, {}, { as: ANCHOR })
  await app.tap('创建晨会')
  for (const [act, told] of [
    [() => app.type('晨会标题', '   '), '请输入晨会标题'],
    [() => app.type('晨会标题', '周一晨会'), '请选择开播时间'],
  ] as const) {
    await act()
    await app.tap('创建晨会')
    expect(app.toast()).toBe(told)
  }
  await app.type('晨会价格', '12')
  for (const text of ['开播时间', '确认']) await app.tap(text)
  await app.tap('创建晨会')
  expect(app.requests(CREATE)).toMatchObject([
    { fields: { price: '1200', price_xian: '12', datetime: '2026-03-08 08:00', roomtypegroup: '4' } },
  ])
  await app.wait(1000)
  expect(app.text()).toMatch(/周一晨会\s*开播时间：2026-03-08 08:00\s*¥12/)

  app.reply('AppointmentOff', sentTwice(cancelPushedShow))
  for (const text of ['删除', '是']) await app.tap(text)
  expect([app.toast(), titles().includes('周一晨会')]).toEqual(['删除成功', false])
  expect(app.text()).not.toContain('周一晨会')
})

test('only a sponsor creates one, and only its owner takes it down', async () => {
  const app = await startApp('/pages/min/chenh/add', {}, { as: COUNSELLOR })
  await app.type('晨会标题', '周一晨会')
  for (const text of ['开播时间', '确认']) await app.tap(text)
  await app.tap('创建晨会')
  expect(app.toast()).toBe('仅主办方可以创建晨会')
  expect((await cancelPushedShow({ appointment_id: 9704 })).code).toBe(0)
  expect(titles()).toContain('睡前十五分钟')
})
