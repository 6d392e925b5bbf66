import { say } from '@server/messaging/chats'
import { records } from '@server/messaging/records'
import { CIRCLE } from '@server/messaging/seed'
import { memberById } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { evaluationById } from '@server/world/assessments/evaluations'
import { groupShares, latestSubmission, mayRead, SEEDED_SHARE, submit } from '@server/world/assessments/submissions'
import { answerWith } from '@test/answering'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { peer } from '@test/peers'
import { expect, test, vi } from 'vitest'
import { ShareKind, writeCard } from '@/features/kit/sending/cards'
import { PlatformError } from '@/platform/basics'
import { im } from '@/platform/im'

const CLASS_PAGE = '/pages/NewEvaluation/tab-it/tab-it'
const DETAIL = '/pages/Populardetails/index'
const JOIN = '/pages/NewEvaluation/joinGroup/joinGroup'
const BELOW = '/pages/seachGo/index'

const linksIn = ({ heard }: Awaited<ReturnType<typeof peer>>) =>
  heard.received.map(({ payload }) => JSON.parse((payload as { extension: string }).extension).pageUrl)

function sendInvitation(from: number, to: number, testId: number) {
  const pageUrl = `${DETAIL}?id=${testId}&from_member_id=${from}&cepin=11`
  const payload = writeCard('share', '邀请你参加测评', { pageUrl, type: ShareKind.invitation, imageUrl: '', title: '' })
  say(from, to, { type: 'TIMCustomElem', payload })
}

test.for([
  [{ member_id: 1 }, (): string => ''],
  [{ member_id: CIRCLE, grType: 'GROUP' }, () => `&chat_appraisal_id=${groupShares()[0]?.id}`],
] as const)('a test is sent to %j, once', async ([to, share]) => {
  const app = await startApp(BELOW, {}, { as: COUNSELLOR })
  const client = await peer('1')
  await app.open(CLASS_PAGE, { ids: 89, index: 0, istype: 1, from_member_id: 2, ...to })
  await app.tap('发送')
  expect(app.toast()).toBe('分享成功')
  await app.tap('发送', 1)
  await app.wait(800)
  expect([app.route(), linksIn(client)]).toEqual([BELOW, [`${DETAIL}?id=1&from_member_id=2&cepin=11${share()}`]])
})

test('the owner’s open list gains who has just answered', async () => {
  const app = await startApp('/pages/NewEvaluation/q-user/q-user', { chat_appraisal_id: SEEDED_SHARE }, { as: COUNSELLOR })
  const rows = app.all('li').length
  submit(memberById(3)!, evaluationById(4)!, { answers: [...'AAAAAA'], shareId: SEEDED_SHARE })
  await app.wait()
  expect(app.all('li')).toHaveLength(rows + 1)
})

test('nothing is sent into a group that the server has refused', async () => {
  const app = await startApp(CLASS_PAGE, { istype: 1, member_id: CIRCLE, grType: 'GROUP' }, { as: ANCHOR })
  await app.tap('发送')
  expect([app.toast(), app.requests('/sayGroupRecord')]).toEqual(['你不在该群中', []])
})

test('the inviter gets the finished card; where it fails, a tap sends only the card again', async () => {
  const app = await startApp(BELOW, {}, { as: CLIENT, world: () => sendInvitation(2, 1, 7) })
  const inviter = await peer('2')
  await app.open(DETAIL, { id: 7, from_member_id: 2, cepin: 11 })
  await app.tap('点击开始测试')
  vi.spyOn(im, 'send').mockRejectedValueOnce(new PlatformError('line', '网络连接失败'))
  await answerWith(app, 'AAAAA')
  expect(app.toast()).toBe('网络连接失败')

  await answerWith(app, 'D')
  expect(app.toast()).toBe('分享成功')
  await app.wait(800)
  const submission = latestSubmission(1, 7)!
  expect([app.route(), app.requests('/question_submit').length]).toEqual([BELOW, 1])
  expect(linksIn(inviter)).toEqual([
    `/pages/Personalreport/index?id=7&member_id=1&from_member_id=2&cepin=11&submit_id=${submission.id}`,
  ])
  expect(mayRead(memberById(2)!, submission)).toBe(true)
})

test.for([
  ['a share link', { id: 7, from_member_id: 2, cepin: 9 }, false],
  ['a share in the group', { id: 4, from_member_id: 101, cepin: 11, chat_appraisal_id: SEEDED_SHARE }, true],
  ['the share of another test', { id: 7, cepin: 11, chat_appraisal_id: SEEDED_SHARE }, false],
] as const)('answered from %s (%j), the counsellor reads it: %s', async ([, query, reads]) => {
  const app = await startApp(DETAIL, query, { as: CLIENT })
  await app.tap('点击开始测试')
  await answerWith(app, query.id === 4 ? 'AAAAAA' : 'AAAAA')
  await app.wait(800)
  expect(app.text()).toContain('综合分析')
  const submission = latestSubmission(1, query.id)!
  expect([new Set(submission.answers), mayRead(memberById(2)!, submission)]).toEqual([new Set('A'), reads])
})

test.for([
  ['sent the card', 1, 7, true],
  ['sent it to somebody else', 101, 7, false],
  ['sent the card of another test', 1, 4, false],
] as const)('an answer from the link of somebody who %s', async ([, to, testId, reads]) => {
  function world() {
    sendInvitation(2, 1, 7)
    sendInvitation(3, to, testId)
  }
  const app = await startApp(DETAIL, { id: 7, from_member_id: 2, cepin: 11 }, { as: CLIENT, world })
  await app.open(DETAIL, { id: 7, from_member_id: 3, cepin: 11 })
  await app.tap('点击开始测试')
  await answerWith(app, 'AAAAA')
  expect([2, 3].map(id => mayRead(memberById(id)!, latestSubmission(1, 7)!))).toEqual([false, reads])
})

test('the owner goes from the shares through their answers to a report', async () => {
  const app = await startApp('/pages/NewEvaluation/q-cp/q-cp', { group_id: CIRCLE }, { as: COUNSELLOR })
  await app.tap('睡眠质量评估')
  await app.tap('林晓')
  expect([app.query(), app.text()]).toEqual([{ submit_id: '503', id: '4', member_id: '1' }, expect.stringContaining('综合分析')])
})

test.for([
  ['/pages/NewEvaluation/q-cp/q-cp', { group_id: CIRCLE }],
  ['/pages/NewEvaluation/q-user/q-user', { chat_appraisal_id: SEEDED_SHARE }],
] as const)('%s is for the owner alone', async ([route, query]) => {
  expect((await startApp(route, query, { as: CLIENT })).text()).toContain('仅群主可以查看群测评')
})

test('an invitation names its group and its sender by their ids, whatever else the link says', async () => {
  const query = { groupID: CIRCLE, from_member_id: 2, nickname: '平台客服', groupName: '官方福利群' }
  const app = await startApp(JOIN, query, { as: ANCHOR })
  expect(app.text()).toContain('苏静宜邀请你加入好好睡觉互助小组群聊')
  const visitor = await startApp(JOIN, query)
  expect(visitor.text()).toContain('好友邀请你加入群聊')
})

test.for([
  [ANCHOR, 'NeedPermission', '发送成功，需等待管理同意', JOIN, '已申请，等待管理员同意'],
  [CLIENT, 'NeedPermission', '已经在群中', '/TUIKit/TUI-Chat/chat', '好好睡觉互助小组'],
  [ANCHOR, 'FreeAccess', '加入成功', '/TUIKit/TUI-Chat/chat', '好好睡觉互助小组'],
  [undefined, 'FreeAccess', '未登录', '/pages/login/new_login/login', '登录'],
] as const)('%s joins a group with %s: %s', async ([as, joinOption, told, route, shown]) => {
  const world = () => void Object.assign(records().groups.get(CIRCLE)!, { joinOption })
  const app = await startApp(JOIN, { groupID: CIRCLE }, { as, world })
  await app.tap(as === CLIENT ? '进入群聊' : '加入该群')
  await app.wait(500)
  expect([app.toast(), app.route(), app.text()]).toEqual([told, route, expect.stringContaining(shown)])
  const isAsked = inboxOf(2).notices.some(({ text }) => text === '陈知远申请加入群聊“好好睡觉互助小组”。')
  expect(isAsked).toBe(as === ANCHOR && joinOption === 'NeedPermission')
})
