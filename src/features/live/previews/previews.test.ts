import { upcoming } from '@server/world/live/appointments'
import { roomOf } from '@server/world/live/lives'
import { ANCHOR, type App, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { BELOW, goLive, nothingScheduled, onPusher, sent } from '@test/livePages'
import { phone } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { calendar } from '@/platform/calendar'
import * as permissions from '@/platform/permissions'
import { cancelInteractiveShow, cancelPushedShow, ownPreviews, schedulePushedShow } from './api'

const TITLE = '请输入内容不超过10个字'

async function inInteractiveRoom(o: Start = {}) {
  const app = await startApp(BELOW, {}, { as: ANCHOR, world: nothingScheduled, ...o })
  await app.open('/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom', { type: 3, roomId: 'LiveRoom10000003' })
  await app.wait(1000)
  return app
}

const isOpen = (app: App) => app.text().includes('创建直播预告')
const reminderDays = async () => (await calendar.list()).map(({ start }) => new Date(start).getDate())

/** At the next full hour, unless one is named. */
async function announce(app: App, day: string, title: string, ...hour: string[]) {
  await app.wait(2100)
  await app.tap('预告')
  if (app.text().includes('删除预告')) await app.tap('创建预告')
  for (const text of ['时间', `${day}日`, ...hour, '确定']) await app.tap(text)
  await app.type(TITLE, title)
  await app.tap('创建预告')
}

test('the form asks for a time, then for a title, and keeps both while it is closed', async () => {
  const app = await onPusher()
  for (const text of ['预告', '创建预告']) await app.tap(text)
  expect(app.toast()).toBe('请选择时间')
  await app.back()
  await announce(app, '08', '  ')
  expect([app.toast(), sent(app, 'addEcitAppointment')]).toEqual(['请输入直播内容', []])
  await app.type(TITLE, '一二三四五六七八九十一')
  await app.back()
  for (const text of ['预告', '创建预告']) await app.tap(text)
  expect(sent(app, 'addEcitAppointment')).toMatchObject([
    { timing_his: '2026-03-08 11:00', type: '9', calendar_id_zb: '111', appointment_title: '一二三四五六七八九十' },
  ])
  await goLive(app)
  app.all('[role=radio]')[1]!.click()
  await app.tap('确定')
  await app.wait(1200)
  expect([roomOf(3)!.title, upcoming(roomOf(3)!)]).toEqual(['一二三四五六七八九十', []])
})

test.for([
  ['a pushed show', onPusher, 'AppointmentOff', 'H5_live?roomId=LiveRoom10000003'],
  ['an interactive show', inInteractiveRoom, 'deleteAppointment', 'H5trtcLiveRoom?member_id=3'],
] as const)('of two previews of %s, one is deleted with its reminder alone', async ([, enter, removal, page]) => {
  const app = await enter()
  const added = vi.spyOn(calendar, 'add')
  await announce(app, '09', '周一夜谈')
  expect([app.toast(), isOpen(app), phone.saved]).toEqual(['开始前5分钟会提醒你', false, ['Quarnivox.ics']])
  expect(added.mock.lastCall).toMatchObject([
    { title: '【Quarnivox】直播预约@陈知远', note: expect.stringContaining(`${page}点击↑`) },
  ])
  await announce(app, '10', '周二答疑')

  await app.tap('预告')
  app.reply(removal, 'refused')
  await app.tap('删除预告')
  expect([isOpen(app), await reminderDays()]).toEqual([true, [9, 10]])
  app.reply(removal, 'normal')
  await app.wait(1100)
  await app.tap('删除预告')
  expect([app.toast(), isOpen(app), await reminderDays()]).toEqual(['删除成功', false, [10]])
  await app.tap('预告')
  expect(app.all('.popup li').map(card => card.textContent)).toEqual([
    expect.stringMatching(/周二答疑.*2026-03-10 11:00.*0人已预约/),
  ])
})

test.for([
  ['a time that has passed', 'normal', '07', '开播时间必须晚于当前时间'],
  ['code 3', { code: 3, msg: '重复' }, '09', undefined],
] as const)('%s leaves the form as it is, and the calendar alone', async ([, reply, day, told]) => {
  const app = await onPusher({ replies: { addEcitAppointment: reply } })
  await announce(app, day, '夜谈', '10时')
  expect([app.toast(), (app.find(TITLE) as HTMLInputElement).value, phone.saved]).toEqual([told, '夜谈', []])
})

test('a refused calendar permission keeps the sheet closed', async () => {
  const app = await onPusher()
  vi.spyOn(permissions, 'askPermission').mockResolvedValueOnce('granted').mockResolvedValueOnce('refused')
  await app.tap('预告')
  expect(isOpen(app)).toBe(false)
  await app.tap('预告')
  expect(isOpen(app)).toBe(true)
})

test('a preview that is sent again after a lost reply is there once', async () => {
  await startApp(BELOW, {}, { world: nothingScheduled })
  const send = () => ask(3, schedulePushedShow, { timing_his: '2026-03-09 10:00', appointment_title: '夜谈' })
  expect([(await send()).code, (await send()).code, roomOf(3)!.appointments.length]).toEqual([1, 1, 1])
})

test('on iOS the calendar is not touched', async () => {
  const app = await onPusher({ search: { device: 'ios' } })
  await announce(app, '09', '夜谈')
  expect([roomOf(3)!.appointments.length, phone.saved]).toEqual([1, []])
})

test('a preview is shared with its title and time', async () => {
  const app = await onPusher()
  await announce(app, '09', '周一夜谈')
  for (const text of ['预告', '分享预约', 'Quarnivox']) await app.tap(text)
  expect(JSON.stringify(app.query())).toMatch(/周一夜谈.*2026-03-09 11:00|2026-03-09 11:00.*周一夜谈/)
})

test("nobody reads or deletes another anchor's previews", async () => {
  await startApp(BELOW)
  const read = (by: number) => ask(by, ownPreviews, { livetype: 1, roomnumber: roomOf(101)!.number })
  const named = { appointment_id: roomOf(101)!.appointments[0]!.id }
  const attempts = [await read(3), await ask(3, cancelPushedShow, named), await ask(3, cancelInteractiveShow, named)]
  expect([attempts.map(({ code }) => code), roomOf(101)!.appointments.length]).toEqual([[0, 0, 0], 1])
  expect([(await read(101)).code, (await ask(101, cancelInteractiveShow, named)).code]).toEqual([1, 1])
})
