import { scheduledLive } from '@server/world/live/appointments'
import { SEEDS_FROM } from '@server/world/state'
import { ANCHOR, CLIENT, NEWCOMER, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { file, phone } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { calendar } from '@/platform/calendar'
import { prase, readJson } from '@/platform/routes'
import { cancelInteractiveReservation, cancelPushedReservation, reserveInteractiveLive, reservePushedLive } from './api'

const NEWS = '/pages/live_broadcast/LiveNews/LiveNews'
const MEETING = '/pages/live_broadcast/meeting_detail/meeting_detail'
const ROOM = { roomId: 'LiveRoom10000003', member_id: 3 }
const [PUSHED, INTERACTIVE, MEETING_ID, BROWSER] = [104, 105, 106, 107].map(nth => SEEDS_FROM.live + nth) as [
  number,
  number,
  number,
  number,
]

const news = (o: Start = {}) => startApp(NEWS, ROOM, { as: CLIENT, ...o })
const bookings = (id: number) => scheduledLive(id)!.appointment.bookedBy?.length ?? 0

test.for([
  [0, PUSHED, '陈知远', 'H5_live?roomId=LiveRoom10000003'],
  [1, INTERACTIVE, '林晓', 'H5trtcLiveRoom?member_id=3'],
  [3, BROWSER, '陈知远', `meeting_detail?open_id=${BROWSER}`],
] as const)('live %i is reserved with a reminder, and given up again', async ([at, id, name, page]) => {
  const app = await news()
  const added = vi.spyOn(calendar, 'add')
  await app.tap('直播预约', at)
  expect([app.toast(), bookings(id), app.text()]).toEqual(['预约成功', 1, expect.stringContaining('1人已预约')])
  expect(added.mock.lastCall).toMatchObject([{ title: `【Quarnivox】直播预约@${name}`, link: expect.stringContaining(page) }])
  const reservation = String(scheduledLive(id)!.appointment.bookedBy![0]!.id)
  await app.tap('已预约')
  // A pushed live is given up by the id of the reservation, not by that of the live.
  expect(app.requests('/AppointmentCancel').every(({ fields }) => fields.log_id === reservation)).toBe(true)
  expect([bookings(id), app.text().includes('1人已预约')]).toEqual([0, false])
})

test('who reserves a free live reads of no price', async () => {
  const app = await news({ world: () => void (scheduledLive(PUSHED)!.appointment.price = 0) })
  await app.tap('直播预约', 0)
  expect([app.toast(), app.text()]).toEqual(['预约成功', expect.not.stringContaining('需要购买')])
})

test('who reserves a live that is sold reads its price, and can buy it at once', async () => {
  const app = await news({ world: () => void (scheduledLive(PUSHED)!.appointment.price = 990) })
  expect(app.text()).toContain('票价：¥9.90')
  await app.tap('直播预约', 0)
  expect(app.text()).toContain('需要购买，票价¥9.90')
  await app.tap('去购买')
  expect([app.query(), app.text()]).toEqual([{ open_id: String(PUSHED), istype: '4' }, expect.stringContaining('购买直播')])
})

const named = (id: number) => ({ groupid: ROOM.roomId, log_id: id, appointment_id: id })
test.for([
  [PUSHED, () => ask(1, reservePushedLive, named(PUSHED)), () => ask(1, cancelPushedReservation, named(PUSHED))],
  [
    INTERACTIVE,
    () => ask(1, reserveInteractiveLive, named(INTERACTIVE)),
    () => ask(1, cancelInteractiveReservation, named(INTERACTIVE)),
  ],
] as const)("live %i's anchor sees at once who reserves it and who gives it up", async ([, reserve, cancel]) => {
  const app = await news({ as: ANCHOR })
  const seen = []
  for (const step of [reserve, cancel]) {
    await step()
    await app.wait(500)
    seen.push(app.text().includes('1人已预约'))
  }
  expect(seen).toEqual([true, false])
})

test('a live for fans is shared by its own page, on which a friend gets in by following', async () => {
  const sharer = await news()
  for (const text of ['分享预约', 'Quarnivox']) await sharer.tap(text, text === '分享预约' ? 2 : 0)
  const { href } = readJson<{ href: string }>(sharer.query()?.share_data)!
  expect(prase(href)).toContain(`meeting_detail?open_id=${MEETING_ID}`)

  const friend = await startApp(MEETING, { open_id: MEETING_ID, live_status: 2 }, { as: NEWCOMER })
  expect(friend.text()).toMatch(/谁可以参加\s*主播的粉丝/)
  expect(friend.text()).not.toContain('135790')
  await friend.tap('关注主播，即可参加')
  expect(friend.text()).toMatch(/135790.*加入会议/)
})

test('a refused reservation is told, and leaves the calendar alone', async () => {
  const app = await news({ replies: { makeAppointment: { code: 0, msg: '预约已满' } } })
  await app.tap('直播预约', 1)
  expect([app.toast(), phone.saved]).toEqual(['预约已满', []])
})

test('a meeting opens its page, where its password stands for whom it admits', async () => {
  const app = await news()
  await app.tap('直播预约', 2)
  expect([app.route(), app.query()]).toEqual([MEETING, { open_id: String(MEETING_ID), live_status: '2' }])
  expect(app.text()).toContain('135790')
  await app.tap('复制房间号')
  expect([app.toast(), phone.copied]).toEqual(['会议号已复制到剪切板', ['10000003']])
  await app.tap('加入会议')
  expect(app.toast()).toBe('直播未开始')
})

const upload = async (o: Start = {}, name = 'slides.pdf') => {
  const app = await news({ as: ANCHOR, ...o })
  phone.willChoose(file(name, 'application/pdf'))
  await app.tap('上传课件', 0)
  return app
}

test('what is no PDF becomes no courseware, and the anchor hears why', async () => {
  const app = await upload()
  await vi.waitFor(async () => {
    await app.wait(100)
    expect(app.toast()).toBe('只支持上传PDF类型文件')
  }, 20_000)
  expect(scheduledLive(PUSHED)!.appointment.courseware).toBeUndefined()
})

test('an upload that gives no address is told, and nothing is posted', async () => {
  const app = await upload({ replies: { '/file/file/upload': { response_data: {} } } })
  expect([app.toast(), app.requests('/Courseware/courseware')]).toEqual(['上传失败', []])
})

test('courseware is shown and taken away by the anchor alone', async () => {
  const world = () => void (scheduledLive(PUSHED)!.appointment.courseware = ['/sample/slide/1.svg', '/sample/slide/2.svg'])
  const app = await news({ as: ANCHOR, world })
  expect(app.text()).not.toContain('直播预约')
  await app.tap('预览课件')
  expect(app.text() + app.all('.popup')[0]?.textContent).toContain('1 / 2')
  await app.back()
  await app.tap('删除课件')
  expect([app.toast(), scheduledLive(PUSHED)!.appointment.courseware]).toEqual(['删除成功', []])
  expect((await news({ world })).text()).not.toMatch(/课件/)
})

test('a visitor may look, and shares nothing', async () => {
  const app = await news({ as: undefined })
  await app.tap('分享预约', 0)
  expect(app.toast()).toBe('请打开APP操作')
})
