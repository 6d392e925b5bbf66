import { groupById, leaveRooms, returnToRooms } from '@server/messaging/groups'
import { groupOf, watchingShow } from '@test/live'
import { expect, test, vi } from 'vitest'
import { encode } from '@/features/live/group/protocol'
import { PLAYER, PUSHER } from '@/features/live/room/hosts'
import { PlatformError } from '@/platform/basics'
import { im, ImCode } from '@/platform/im'
import { setFollowing } from './anchorCard'
import { Audience } from './audience'
import { Chat } from './chat'
import { Likes } from './likes'

const lines = ({ rows }: Chat) => rows.slice(1).map(row => row.content)

test('a line shows once at each end, outlasts a second entry, and goes when it is deleted', async () => {
  const { app, act, announce, anchor, room } = await watchingShow()
  const anchorsChat = new Chat(anchor, PUSHER.chat)
  room.chat.draft = ' 老师好'
  await act(() => Promise.all([room.chat.send(), room.chat.send()]))
  await act(() => room.entry.enter())
  expect([lines(room.chat), lines(anchorsChat), room.chat.draft]).toEqual([[' 老师好'], [' 老师好'], ''])
  expect(app.requests('getServices').map(({ fields }) => [fields.mode, fields.content, fields.record_id])).toEqual(
    expect.arrayContaining([
      ['1', ' 老师好', String(room.recordId)],
      ['0', ' 老师好', undefined],
    ]),
  )

  await announce({ type: 'comment_del', news: room.chat.rows.at(-1)!.id })
  await announce('请文明发言')
  expect([lines(room.chat), lines(anchorsChat)]).toEqual([['请文明发言'], ['请文明发言']])
})

test('what is typed while a line goes out stays in the input', async () => {
  const { act, room } = await watchingShow()
  room.chat.draft = '老师好'
  await act(() => {
    const sending = room.chat.send()
    room.chat.draft += '，今晚讲什么'
    return sending
  })
  expect([lines(room.chat), room.chat.draft]).toEqual([['老师好'], '，今晚讲什么'])
})

test.for([
  [new PlatformError(ImCode.muted, 'you have been forbidden to speak'), '你已被禁言'],
  [new PlatformError(ImCode.roomGone, '群不存在或已解散'), '主播还没有来，暂时不能聊天'],
  [new PlatformError(ImCode.noRight, '你不在该群中'), '进入直播后才能发言'],
  [new PlatformError(ImCode.lineDown, '网络连接失败'), '网络连接失败'],
] as const)('a line that fails with %s is told, and stays in the input', async ([failure, words]) => {
  const { app, act, room } = await watchingShow()
  vi.spyOn(im, 'send').mockRejectedValueOnce(failure)
  room.chat.draft = '在吗'
  await act(() => room.chat.send())
  expect([app.toast(), room.chat.draft, lines(room.chat)]).toEqual([words, '在吗', []])
})

test('who comes back reads on, and begins anew only where lines are missing between', async () => {
  let said = ['一', '二']
  const history = async (page: number) => {
    const kept = said.slice(0, said.length - 2 * (page - 1)).slice(-2)
    return { code: 1, data: kept.map(content => ({ id: content, content, msg_type: 'user' as const })) }
  }
  const { app, act, room } = await watchingShow({ host: { ...PLAYER, chat: { ...PLAYER.chat, history } } })
  const shown = () => room.chat.rows.flatMap(({ content }) => (content.length === 1 ? content : [])).join('')
  async function away(...meanwhile: string[]) {
    await app.hide()
    said = [...said, ...meanwhile]
    await app.hide(false)
    return shown()
  }
  expect(await away('三')).toBe('一二三')
  await act(() => room.chat.loadOlder())
  expect(await away('四', '五', '六')).toBe('五六')
  await act(() => room.chat.loadOlder())
  expect(shown()).toBe('三四五六')

  // Who was there all the time lacks nothing.
  said = [...said, '七', '八']
  await act(() => room.entry.enter())
  expect(shown()).toBe('三四五六七八')
  said = [...said, '九']
  app.cutSockets()
  await app.wait(3000)
  expect(shown()).toBe('三四五六七八九')
  said = []
  expect(await away()).toBe('三四五六七八九')
})

test("a page's own values bring older history and the word on mute-all", async () => {
  const history = async (page: number) => ({
    code: 1,
    data: page > 2 ? [] : [{ id: `${page}`, content: `第${page}页`, msg_type: 'user' as const }],
  })
  const { act, announce, room } = await watchingShow({
    host: { ...PLAYER, chat: { ...PLAYER.chat, history, peopleOnly: true } },
  })
  await act(() => room.chat.loadHistory(2))
  await act(() => room.chat.loadHistory(3))
  await announce({ type: 'MuteAllMember', data: 1 })
  expect(room.chat.rows.map(row => row.content.slice(0, 10))).toEqual(['第2页', 'Quarnivox禁', '第1页', '本群已开启群成员禁言'])
  expect([room.chat.hasOlder, room.chat.allMuted]).toEqual([false, true])
})

test("a page's own values hide official texts, show each like, and keep the audience up to date", async () => {
  const host = {
    ...PLAYER,
    chat: { ...PLAYER.chat, peopleOnly: true },
    likes: { ...PLAYER.likes, showsEach: true },
    audience: { ...PLAYER.audience, keepsUp: true },
  }
  const { app, act, announce, room } = await watchingShow({ host })
  await announce('请文明发言')
  expect(lines(room.chat)).toEqual([])

  const other = await groupOf(201, 3, PLAYER)
  room.audience.list = [1, 2, 3].map(userid => ({ userid }))
  const asked = app.requests('visitorList').length
  await act(() => other.join())
  await act(() => [1, 2, 3].forEach(() => other.tell(encode.praise())))
  await act(() => other.leave())
  expect([room.likes.count, app.requests('visitorList').length - asked]).toEqual([3, 2])
})

test("the anchor counts every like, and each person once; a viewer's count moves with a notice, and with the anchor's word", async () => {
  const { app, act, anchor, room } = await watchingShow()
  const [likes, audience] = [new Likes(anchor, 'anchor', PUSHER.likes), new Audience(anchor, 'anchor', PUSHER.audience)]
  const other = await groupOf(201, 3, PLAYER)
  for (const deed of ['join', 'stepOut', 'join'] as const) await act(() => other[deed]())
  expect([audience.visits, room.chat.footer]).toEqual([2, expect.objectContaining({ userID: '201', content: '进入直播间' })])

  await act(() => [1, 2, 3].forEach(() => other.tell(encode.praise())))
  expect([likes.count, likes.hearts, room.likes.count, room.chat.footer?.content]).toEqual([3, 1, 1, '给主播点赞了'])
  await act(() => room.likes.like())
  expect([likes.count, room.likes.count]).toEqual([4, 2])

  await app.wait(3100)
  await act(() => anchor.write({ LiveRoomLikes: '5', personTime: '2' }))
  await act(() => other.tell(encode.praise()))
  expect([room.likes.count, room.audience.visits]).toEqual([6, 2])
})

test('an anchor whose line comes back is not announced: their picture may still be missing', async () => {
  const { act, room } = await watchingShow()
  const { footer } = room.chat
  await act(() => (leaveRooms('3'), returnToRooms('3')))
  expect([groupById(room.id).members.has('3'), room.chat.footer]).toEqual([true, footer])
})

test("following shows in the anchor's card, from wherever it is changed; a refusal changes nothing", async () => {
  const { app, act, room } = await watchingShow()
  const { following } = room.anchor
  await act(() => room.anchor.toggleFollow())
  expect(room.anchor.following).toBe(!following)
  await act(() => setFollowing(3, following))
  expect(room.anchor.following).toBe(following)

  app.reply('changeFollow', 'refused')
  await act(() => room.anchor.toggleFollow())
  expect([room.anchor.following, app.toast()]).toEqual([following, '服务繁忙'])
})
