import { memberById } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { givenFrom, ticketPacks } from '@server/world/live/tickets'
import { holdsTicket, refundTickets } from '@server/world/orders/seats'
import { scheduledLive } from '@server/world/live/appointments'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test, vi } from 'vitest'
import { social } from '@/platform/social'
import { claimTicket, ticketLog } from './api'

const TICKETS = '/pages/min/chenh/chenh'
const CLAIM = '/pages/min/chenh/hui-i'
const [PACK, LIVE] = [9800, 9704]
const LINK = { from_member_id: 3, ziliaoid: PACK, evu_id: LIVE }

test('a pack is sent for a live that was searched and chosen', async () => {
  const app = await startApp(TICKETS, {}, { as: ANCHOR })
  await app.tap('发送门票')
  await app.tap('发放', 2)
  expect(app.toast()).toBe('暂无门票')
  await app.tap('发放')
  for (const [word, told] of [
    ['  ', '请输入主播或直播标题'],
    ['没有这个', '暂无直播'],
    ['今夜', '请选择预约'],
    ['深度', '请选择预约'],
  ] as const) {
    await app.type('主播昵称或直播标题', word)
    await app.tap('搜索')
    expect(app.toast()).toBe(told)
  }
  await app.type('选择预约', '9708')
  expect(app.text()).toContain('直播标题：深度放松工作坊')
  const share = vi.spyOn(social, 'share').mockResolvedValue(true)
  for (const text of ['分享', '微信好友']) await app.tap(text)
  expect(share.mock.calls[0]![0].link).toMatch(/hui-i\?from_member_id=3&ziliaoid=9800&evu_id=9708$/)
  share.mockRestore()
})

test('a claimed ticket leaves the pack, admits to its live, and is not given twice', async () => {
  const app = await startApp(CLAIM, LINK, { as: CLIENT })
  const given = () => givenFrom(ticketPacks()[0]!).length
  const before = given()
  await app.tap('领取')
  expect([app.toast(), given()]).toEqual(['领取成功', before + 1])
  expect(holdsTicket(memberById(1), scheduledLive(LIVE)!.appointment)).toBe(true)
  expect(app.text()).toContain('已领取')
  const again = await claimTicket({ from_member_id: 3, tid: PACK, appointment_id: LIVE })
  expect([again.msg, given()]).toEqual(['您已有该直播的门票', before + 1])
  await app.wait(1500)
  expect(app.text()).toMatch(/睡前十五分钟\s*编号：ZB9800006/)

  // The live is called off: its holder hears of it, and the ticket is back in the pack.
  refundTickets(scheduledLive(LIVE)!.appointment)
  await app.wait(100)
  expect([inboxOf(1).notices[0]!.text, given()]).toEqual(['直播“睡前十五分钟”已取消。', before])
  expect(app.text()).not.toContain('睡前十五分钟')
})

test.for([
  [{ tid: PACK, appointment_id: 9708 }, COUNSELLOR, 1],
  // What another anchor sells, a live for certain groups, an empty pack, a lapsed one, and one's own live.
  [{ tid: 9804, appointment_id: 9708 }, COUNSELLOR, 0],
  [{ tid: PACK, appointment_id: 9706 }, COUNSELLOR, 0],
  [{ tid: 9802, appointment_id: LIVE }, COUNSELLOR, 0],
  [{ tid: 9803, appointment_id: LIVE }, COUNSELLOR, 0],
  [{ tid: PACK, appointment_id: LIVE }, ANCHOR, 0],
] as const)('%o claimed by %s answers %i', async ([asked, as, code]) => {
  await startApp(TICKETS, {}, { as })
  expect((await claimTicket({ from_member_id: 3, ...asked })).code).toBe(code)
})

test('a bought ticket stands beside the claimed ones, and leads to its live', async () => {
  const app = await startApp(TICKETS, {}, { as: CLIENT })
  await app.tap('催眠师网络直播班')
  expect([app.route(), app.text()]).toEqual(['/pages/live/liveDetail/index', expect.stringContaining('观看直播')])
})

test("a pack's log is its owner's alone", async () => {
  await startApp(TICKETS, {}, { as: CLIENT })
  expect((await ticketLog({ page: 1, limit: 20, tid: PACK })).code).toBe(0)
})
