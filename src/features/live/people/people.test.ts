import { isFollowing, setFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { isMuted, roomOf } from '@server/world/live/lives'
import type { App } from '@test/app'
import { groupOf, watchingShow } from '@test/live'
import { onPlayer, onPusher, PLAYER_PAGE, sent, withPanel } from '@test/livePages'
import { expect, test } from 'vitest'
import { PLAYER, PUSHER } from '@/features/live/room/hosts'

const rows = (app: App) =>
  app.all('[role=dialog] .list > button').map(row => [...row.querySelectorAll('b, span')].map(part => part.textContent).join(' '))
const hasCard = (app: App) => app.all('[aria-label=用户资料]').length > 0
const measures = (app: App) => app.all('.overlay button').map(item => item.textContent.trim())

const list = [
  { userid: '1', nick: '林晓', level: [2, 7, 1] },
  { userid: 102, nick: '顾明川' },
  { userid: 4, nick: '' },
]
const replies = { '/visitorList': { code: 1, list } }

async function openCard(app: App, nick: string) {
  if (!rows(app).length) await app.tap('在线观众')
  await app.tap(nick)
}

test('the list shows places, badges and tags, and is read anew when pulled', async () => {
  const app = await onPlayer(102, { replies, world: () => roomOf(102)!.admins.add(4) })
  await app.tap('在线观众')
  expect(rows(app)).toEqual(['1 林晓 我', '2 顾明川 主播', '3 未知 管理'])
  expect(app.all('.level').map(badge => /\d/.exec(badge.getAttribute('src')!)?.[0])).toEqual(['2', '1'])
  app.reply('/visitorList', { code: 1, list: list.slice(1) })
  await app.pullDown()
  expect(rows(app)).toEqual(['1 顾明川 主播', '2 未知 管理'])
})

test("the web view's list has neither badges nor the pull", async () => {
  const { app, room, open } = await withPanel(PLAYER)
  room.audience.list = list
  await open('user_Modal_H5')
  const asked = sent(app, '/visitorList').length
  expect([rows(app).length, app.all('.level')]).toEqual([3, []])
  await app.pullDown()
  expect(sent(app, '/visitorList')).toHaveLength(asked)
})

test('following the anchor from their card shows in the header; the list stays', async () => {
  const app = await onPlayer(102, { replies, world: () => setFollowing(1, 102, false) })
  await openCard(app, '顾明川')
  expect(app.all('[aria-label=用户资料] .btn').map(button => button.textContent.trim())).toEqual(['+ 关注'])
  await app.tap('+ 关注')
  expect([app.toast(), isFollowing(1, 102), hasCard(app), rows(app).length]).toEqual(['关注成功', true, false, 3])
  expect(app.text()).toContain('已关注')
  await openCard(app, '顾明川')
  await app.tap('个人主页')
  expect([app.route(), app.query()]).toEqual(['/pages/new_counsel/consult/consult_details', { member_id: '102' }])
})

test.for([
  [{ code: 1, data: { isChange: 3 } }, undefined, false],
  [{ code: 0, msg: '操作太频繁' }, '操作太频繁', true],
] as const)('a follow that is answered %o', async ([reply, toast, stays]) => {
  const app = await onPlayer(102, { replies: { ...replies, '/changeFollow': reply } })
  await openCard(app, '未知')
  await app.tap('+ 关注')
  expect([app.toast(), hasCard(app), app.busy()]).toEqual([toast, stays, false])
})

test.for([
  [{ code: -1, msg: 'token' }, '未登录'],
  [{ code: 0, msg: '用户不存在' }, '用户不存在'],
  ['offline', '网络连接失败'],
] as const)("after %o no card stays, not even the last one's", async ([reply, toast]) => {
  const app = await onPlayer(102, { replies })
  await openCard(app, '顾明川')
  await app.back()
  app.reply('/getUserInfo', reply)
  await openCard(app, '未知')
  expect([app.toast(), hasCard(app), app.route()]).toEqual([toast, false, PLAYER_PAGE])
})

test('the anchor mutes and appoints, and takes both back', async () => {
  const app = await onPusher({ live: true, replies })
  const room = roomOf(3)!
  async function manage(offered: string[], measure: string) {
    await openCard(app, '林晓')
    await app.tap('管理')
    expect(measures(app)).toEqual([...offered, '取消'])
    await app.tap(measure)
    expect([app.toast(), hasCard(app)]).toEqual(['操作成功', false])
    return [isMuted(room, 1), room.admins.has(1), rows(app)[0]]
  }
  expect(await manage(['设为管理员', '禁言'], '禁言')).toEqual([true, false, '1 林晓'])
  expect(await manage(['设为管理员', '解禁'], '设为管理员')).toEqual([true, true, '1 林晓 管理'])
  expect(await manage(['取消管理员', '解禁'], '解禁')).toEqual([false, true, '1 林晓 管理'])
  expect(await manage(['取消管理员', '禁言'], '取消管理员')).toEqual([false, false, '1 林晓'])
  expect(sent(app, '/forbid_send_msg').map(fields => fields.MuteTime)).toEqual(['31536000', '0'])
})

test('an administrator mutes from a chat line, but not the anchor, and not after their removal', async () => {
  const app = await onPlayer(102, { replies, world: () => roomOf(102)!.admins.add(1) })
  const writer = await groupOf(4, 102, PUSHER)
  await writer.join()
  await writer.say('加我微信')
  await app.wait()
  await app.tap(`${memberById(4)!.nickname}: 加我微信`)
  await app.tap('管理')
  expect(measures(app)).toEqual(['禁言', '取消'])
  roomOf(102)!.admins.clear()
  await app.tap('禁言')
  expect([app.toast(), hasCard(app), isMuted(roomOf(102), 4)]).toEqual(['只有主播和管理员可以进行此操作', true, false])

  roomOf(102)!.admins.add(1)
  await app.back()
  await openCard(app, '顾明川')
  await app.tap('管理')
  expect([app.toast(), sent(app, '/get_group_muted_account').length]).toEqual(['主播', 1])
})

test("what can be done to one member is never offered over another's card", async () => {
  const app = await onPusher({ live: true, replies })
  let answer!: (reply: object) => void
  app.reply('/get_group_muted_account', () => new Promise(done => (answer = done)))
  await openCard(app, '林晓')
  await app.tap('管理')
  await app.back()
  await openCard(app, '未知')
  answer({ ErrorCode: 0, GroupInfo: { isMuteUntil: 0 } })
  await app.wait()
  expect([measures(app), hasCard(app)]).toEqual([[], true])
})

test('a muted member has no words, but the gift they pay for reaches the anchor', async () => {
  const { app, act, anchor, room } = await watchingShow({ world: () => roomOf(3)!.mutes.set(1, Infinity) })
  const heard: string[] = []
  for (const kind of ['line', 'gift'] as const) anchor.hear(kind, () => heard.push(kind))
  await act(() => room.chat.say('你好'))
  expect(app.toast()).toBe('你已被禁言')
  await act(() => room.gifts!.give(room.gifts!.list[0]!))
  expect(heard).toEqual(['gift'])
})
