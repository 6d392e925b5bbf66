import { confirmPending } from '@/features/counselling/booking/api'
import { memberById } from '@server/world/account/members'
import { consultations } from '@server/world/counselling/consultations'
import { CLIENT, startApp } from '@test/app'
import { ask } from '@test/asking'
import { unheard } from '@test/network'
import { peer } from '@test/peers'
import { expect, test } from 'vitest'
import { reportEntry, reportExit } from '@/features/calls/room/api'
import { createRoom } from '@/features/kit/roomEntry/api'
import { ROOM_PAGE } from '@/features/kit/roomEntry/entering'

const LIST = '/pages/trtcMeeting/chatList'

test('a link-mic order gets its room at the first tap, and keeps it', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  await app.tap('连麦解读')
  const query = app.query()
  expect([app.route(), query]).toMatchObject([ROOM_PAGE, { roomId: expect.stringMatching(/^\d+$/) }])
  // By voice alone.
  expect(app.text()).toMatch(/^(?!.*开启视频)咨询室.*林晓\(我\)/)
  for (const text of ['挂断', '退出咨询室']) await app.tap(text)
  await app.wait(200)
  await app.tap('连麦解读')
  expect([app.query(), app.requests('addGroupListDataNew').length]).toEqual([query, 1])
})

test('an open list follows the other party into the room and out of it', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  const { sn } = consultations().find(({ title }) => title === '连麦解读')!
  const { number } = await ask(2, createRoom, { sn })
  await (await peer('2')).groups.join(String(number))
  for (const [report, shown] of [
    [reportEntry, true],
    [reportExit, false],
  ] as const) {
    await ask(2, report, { sn })
    await app.wait(500)
    expect(app.text().includes('已加入1人')).toBe(shown)
  }
})

test('a room that is refused is told, and nothing opens', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  for (const order of consultations()) order.secondsLeft = 0
  await app.tap('连麦解读')
  expect([app.route(), app.toast()]).toEqual([LIST, '该订单没有服务时长'])
})

test.for([
  [['加速派发'], '加急成功', /咨询师加急/],
  [['取消订单', '确定'], '取消成功', /已退款/],
  [['拒绝', '确定'], '拒绝成功', /待派发咨询师.*待派发咨询师/],
  [['确认'], '确认成功', /^(?!.*陪伴计划)/],
] as const)('%j changes its row', async ([buttons, toast, shown]) => {
  const app = await startApp(LIST, { ist: 1 }, { as: CLIENT })
  expect([app.text(), app.requests('xunlian')]).toEqual([expect.not.stringMatching(shown), []])
  for (const button of buttons) await app.tap(button)
  expect([app.toast(), app.text()]).toEqual([toast, expect.stringMatching(shown)])
})

test('a booking whose answer was lost is heard of at the next tap', async () => {
  const replies = { '/memberAgree': unheard(confirmPending) }
  const app = await startApp(LIST, { ist: 1 }, { as: CLIENT, replies })
  for (const text of ['预约时间', '03-09', '20:00-21:00', '立即预约']) await app.tap(text)
  expect(app.toast()).toBe('网络连接失败')
  app.reply('/memberAgree', 'normal')
  await app.tap('立即预约')
  expect([app.toast(), consultations()[0]]).toMatchObject(['预约成功', { booking: { slots: ['20:00-21:00'] } }])
})

test('an appointment is confirmed with its slots, once, and costs nothing more', async () => {
  const app = await startApp(LIST, { ist: 1 }, { as: CLIENT })
  await app.tap('预约时间')
  expect(app.query()).toEqual({ numss: '1', member_id: '2', daitype: '1' })

  const [coins, slot] = [memberById(1)!.coins, { id: 1, str_date: '2026-03-09', detail: '20:00-21:00' }]
  const answers = [await confirmPending({ id: 1 }), await confirmPending(slot), await confirmPending(slot)]
  expect([answers.map(({ code }) => code), memberById(1)!.coins]).toEqual([[0, 1, 0], coins])
  expect(consultations()[0]).toMatchObject({ counsellorId: 2, status: 2, booking: { slots: ['20:00-21:00'] } })
})
