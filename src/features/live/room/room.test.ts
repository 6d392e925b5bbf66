import { groupById } from '@server/messaging/groups'
import { closeShow, roomOf } from '@server/world/live/lives'
import { luckyBags, publishBag } from '@server/world/live/luckyBags'
import { GATES_OPEN, watchingShow } from '@test/live'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PUSHED_CODES, pushedRoad } from '@/features/live/entry/roads'
import { PlatformError } from '@/platform/basics'
import { events } from '@/platform/events'
import { im, ImCode } from '@/platform/im'
import { PLAYER } from './hosts'

const ANY_PAGE = '/pages/min/my/myWallet'
const isInGroup = () => groupById('LiveRoom10000003').members.has('1')

test('a ban that comes before the gate opens is told once it does, and the room is left in three seconds', async () => {
  const { app, announce, room } = await watchingShow({ gateOpen: false })
  await app.wait(5900)
  await announce({ type: 'close', news: '违规' })
  expect(room.ban.text).toBeUndefined()
  await app.wait(100)
  await app.wait(2000)
  await announce({ type: 'close', news: '违规' })
  expect([room.ban.text, room.ban.secondsLeft, app.routes().length]).toEqual(['违规', 1, 2])
  await app.wait(1000)
  expect([app.routes().length, isInGroup()]).toEqual([1, false])
})

test('under another page the viewer is out of the group, and comes back to the chat as it was', async () => {
  const { app, announce, room } = await watchingShow()
  await announce('之前的话')
  await app.open(ANY_PAGE)
  expect([isInGroup(), app.requests('exit_room').length]).toEqual([false, 1])

  await app.back()
  expect([isInGroup(), app.requests('goHoure').length, room.chat.rows.at(-1)?.content, room.group.ready]).toEqual([
    true,
    2,
    '之前的话',
    false,
  ])
})

test('the server hears of each leaving, also while messaging is down', async () => {
  const { app } = await watchingShow()
  const joining = vi.spyOn(im.groups, 'join').mockRejectedValue(new PlatformError(ImCode.lineDown, ''))
  onTestFinished(() => joining.mockRestore())
  for (const times of [1, 2]) {
    await app.open(ANY_PAGE)
    expect(app.requests('exit_room')).toHaveLength(times)
    await app.back()
    await app.wait(1000)
  }
})

test.for(['the button', 'the back key'])('%s leaves once, and nothing of the room runs on', async how => {
  const { app, act, room } = await watchingShow()
  const told = vi.fn()
  onTestFinished(events.on('room_update', told))
  if (how === 'the button') await act(() => [room.leave(), room.leave()])
  else await app.back()
  const [counted, asked] = [vi.spyOn(im.groups, 'onlineCount'), app.requests('').length]
  await app.wait(20_000)
  expect(told).toHaveBeenCalledExactlyOnceWith({ roomId: room.id, online_in: 2 })
  expect([app.routes().length, isInGroup(), app.requests('exit_room').length]).toEqual([1, false, 1])
  expect([counted.mock.calls.length, app.requests('').length]).toEqual([0, asked])
  counted.mockRestore()
})

test('a login that another device has taken ends the stay', async () => {
  const { app } = await watchingShow()
  vi.spyOn(im.groups, 'onlineCount').mockRejectedValueOnce(new PlatformError(ImCode.loginInvalid, ''))
  await app.wait(4000)
  expect([app.toast(), app.routes().length]).toEqual(['你在别的地方已登录', 1])
})

test('a join that failed is made up for', async () => {
  vi.spyOn(im.groups, 'join').mockRejectedValueOnce(new PlatformError(ImCode.lineDown, ''))
  const { app, room } = await watchingShow({ gateOpen: false })
  expect(isInGroup()).toBe(false)
  await app.wait(9000)
  expect([isInGroup(), room.anchor.card?.id]).toEqual([true, 3])
})

test('whoever had to pay first finds what was said and begun meanwhile', async () => {
  const { act, room } = await watchingShow({ world: () => void (roomOf(3)!.access.coins = 10), gateOpen: false })
  await room.entry.order()
  roomOf(3)!.show!.lines.push({ id: 'said', memberId: 3, text: '先听我说完', at: 0 })
  publishBag(roomOf(3)!, { coins: 1, places: 1, seconds: 300 })
  await act(() => room.entry.pay('123456'))
  expect(room.chat.rows.map(({ content }) => content)).toContain('先听我说完')
  expect(room.luckyBag!.bag).toMatchObject({ lucky_id: luckyBags()[0]!.id })
})

test.for([
  [{ password: '123456' }, 'password'],
  [{ coins: 10 }, 'pay'],
  [{ groups: ['2'] }, 'refused'],
] as const)('whoever %j keeps out is never in the group', async ([access, state]) => {
  const world = () => void Object.assign(roomOf(3)!.access, access)
  const { app, room } = await watchingShow({ world, gateOpen: false })
  expect([room.entry.state, isInGroup()]).toEqual([state, false])
  await app.wait(GATES_OPEN)
  expect(isInGroup()).toBe(false)
})

test('whoever was in the room reads that it is over, also where the entry says so first', async () => {
  const { app, act, room } = await watchingShow()
  closeShow(roomOf(3)!)
  await act(() => room.entry.enter())
  await app.wait(600)
  expect(app.route()).toBe('/pages/live_broadcast/End-of-live/End-of-live')
})

test('whoever stands at the door of a live that ends is told, and led away', async () => {
  const { app, anchor, room } = await watchingShow({ world: () => void (roomOf(3)!.access.coins = 10), gateOpen: false })
  await room.entry.order()
  anchor.leave({ dismiss: true })
  await app.wait(6000)
  expect(room.entry.state).toBe('pin')
  closeShow(roomOf(3)!)
  await app.wait(6000)
  // The toast isn't "直播已结束", since the room has announced other lives.
  expect(app.toast()).toBe('暂无直播')
  await app.wait(600)
  expect(app.routes()).toHaveLength(1)
})

test.for([
  [{ ErrorCode: -1 }, 'granted'],
  [{ code: 0, msg: '服务繁忙' }, 'failed'],
  ['garbage', 'failed'],
  ['offline', 'failed'],
] as const)('the entry answer %j leaves the viewer %s', async ([in_room, state]) => {
  const { room } = await watchingShow({ replies: { in_room }, gateOpen: false })
  expect(room.entry.state).toBe(state)
})

test("a page's own table of codes can ask for the sign-in first", async () => {
  const host = { ...PLAYER, entry: pushedRoad({ ...PUSHED_CODES, [-1]: 'signIn' }) }
  const { room } = await watchingShow({ host, replies: { in_room: { ErrorCode: -1 } }, gateOpen: false })
  expect(room.entry.state).toBe('signIn')
})
