import { PayType } from '@/features/money/payment/payTypes'
import { memberById } from '@server/world/account/members'
import { scheduledLive, upcoming } from '@server/world/live/appointments'
import { roomOf } from '@server/world/live/lives'
import { type Order, settle } from '@server/world/orders/orders'
import { daysAgo } from '@server/world/state'
import { orderTicket } from '@server/world/orders/seats'
import { ANCHOR, COUNSELLOR, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { sentTwice, unheard } from '@test/network'
import { expect, onTestFinished, test } from 'vitest'
import { liveList } from '@/features/kit/liveEntry/api'
import { enterInteractiveRoom, enterPushedRoom } from '@/features/live/entry/api'
import { ownInteractiveRoom } from '@/features/live/portal/api'
import { cancelPushedShow, ownPreviews } from '@/features/live/previews/api'
import { scheduledLiveDetail } from '@/features/live/products/api'
import {
  appointmentsToBegin,
  beginOrScheduleShow,
  beginPushedShow,
  closeInteractiveShow,
  closePushedShow,
} from '@/features/live/show/api'
import { pages } from '@/platform/pages'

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

/** The set-up of a paid meeting for which somebody has a ticket, opened from the list. */
async function setUpMeeting(o: Start = {}) {
  const world = () => {
    const meeting = { ...scheduledLive(9704)!.appointment, id: 1, title: '周一晨会', price: 990, roomtypegroup: 4 }
    roomOf(3)!.appointments = [meeting]
    settle(orderTicket({ live: meeting, anchorId: 3 }, memberById(1)!) as Order, PayType.wechat)
  }
  const app = await startApp(LIST, {}, { as: ANCHOR, world, ...o })
  onTestFinished(() => (pages.relaunch(LIST), app.wait()))
  await app.tap('开播')
  await app.wait(1000)
  return app
}

test('a paid meeting begins from its list under its own name, and its buyers come in', async () => {
  const app = await setUpMeeting()
  await app.tap('收费')
  expect((app.find('请输入用户支付的金额') as HTMLInputElement).value).toBe('9.9')
  await app.tapMask()
  await app.tap('开始视频直播')
  expect(app.text()).toContain('“周一晨会”定于2026-03-08 20:00开播')
  await app.tap('确定')
  await app.wait(1200)
  const room = roomOf(3)!
  const entry = async (member: number) => (await ask(member, enterPushedRoom, { GroupId: room.number })).ErrorCode
  expect([room.show!.title, await entry(1), await entry(2)]).toEqual(['周一晨会', 0, 2])
  expect((await ask(2, liveList, { keywords: '周一晨会' })).count).toBe(1)

  // The next show has neither the title nor the price of the meeting.
  await ask(3, closePushedShow, { GroupId: room.number })
  expect([(await ask(3, ownInteractiveRoom, undefined)).data?.title, room.access.coins]).toEqual(['陈知远的直播间', 0])
})

test('a meeting whose begin was not answered goes on', async () => {
  const app = await setUpMeeting({ replies: { begin_to_show: unheard(beginPushedShow) } })
  await app.tap('开始视频直播')
  await app.tap('确定')
  await app.wait(1200)
  const { show } = roomOf(3)!
  expect([app.toast(), app.text()]).toEqual(['网络连接失败', expect.stringMatching(/直播还在进行.*后自动结束/)])
  app.reply('begin_to_show', 'normal')
  await app.tap('继续直播')
  await app.wait(130_000)
  expect([roomOf(3)!.show === show, show!.ticketHolders.has(1)]).toEqual([true, true])
})

test('of all lives that the server lists, the one begins that was chosen', async () => {
  const live = { roomtype: 0, roomtypegroup: 0, timing_his: '2026-03-07 10:00' }
  const data = [
    { ...live, appointment_id: 7, appointment_title: '早课' },
    { ...live, appointment_id: 1, appointment_title: '周一晨会', roomtypegroup: 4 },
  ]
  const app = await setUpMeeting({ replies: { getMyAppointment: { code: 1, data } } })
  await app.tap('开始视频直播')
  await app.wait(1200)
  expect(app.requests('begin_to_show')).toMatchObject([{ fields: { appointment_id: '1' } }])
})

test('at a computer a paid meeting has a room of its own, to which its page leads its buyers', async () => {
  await startApp(
    LIST,
    {},
    { world: () => void Object.assign(scheduledLive(9704)!.appointment, { price: 1200, roomtypegroup: 4 }) },
  )
  const meeting = scheduledLive(9704)!.appointment
  settle(orderTicket({ live: meeting, anchorId: 3 }, memberById(1)!) as Order, PayType.wechat)
  const offered = async () =>
    (await ask(3, ownPreviews, { livetype: 2 })).data?.find(({ appointment_id }) => appointment_id === meeting.id)
  const GroupId = (await offered())!.roomnumber!
  const begin = () => ask(3, beginOrScheduleShow, { state: 1, GroupId, appointment_id: meeting.id })
  const enter = async (by: number) => (await ask(by, enterInteractiveRoom, { groupid: 0, appointment_id: meeting.id })).code

  expect((await begin()).code).toBe(1)
  expect([await enter(1), await enter(2)]).toEqual([1, 66])
  expect((await ask(1, scheduledLiveDetail, { appointment_id: meeting.id })).data).toMatchObject({
    roomnumber: GroupId,
    roomtypegroup: 99,
  })
  expect((await ask(2, liveList, { keywords: meeting.title })).count).toBe(1)

  // An anchor runs one live at a time, and a meeting is held once.
  const other = { ...meeting, id: 1, roomtypegroup: 4, roomNumber: undefined, show: undefined }
  roomOf(3)!.appointments.push(other)
  const rows = (await ask(3, ownPreviews, { livetype: 2 })).data!
  const room = rows.find(({ appointment_id }) => appointment_id === 1)!.roomnumber!
  const again = async () => (await ask(3, beginOrScheduleShow, { state: 1, GroupId: room, appointment_id: 1 })).msg
  expect(await again()).toContain('还在进行')
  await ask(3, closeInteractiveShow, { roomnumber: GroupId })
  await ask(3, beginPushedShow, { GroupId: roomOf(3)!.number, appointment_id: 1 })
  expect(await again()).toContain('还在进行')
  other.at = roomOf(3)!.show!.begunAt = daysAgo(0.1)
  await ask(3, closePushedShow, { GroupId: roomOf(3)!.number })
  expect(await again()).toBe('该直播已结束')
})

test('with either kind of show a meeting is offered', async () => {
  await startApp(LIST, {}, { world: () => void (scheduledLive(9704)!.appointment.roomtypegroup = 4) })
  const offered = async (livetype: 1 | 2) =>
    (await ask(3, appointmentsToBegin, { livetype, roomnumber: roomOf(3)!.number })).data?.map(
      ({ appointment_id }) => appointment_id,
    )
  expect([await offered(1), await offered(2)]).toEqual([[9704], [9704]])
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
