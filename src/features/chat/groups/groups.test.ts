import { groupById } from '@server/messaging/groups'
import { messagesOf, records } from '@server/messaging/records'
import { ANCHOR, type App, CLIENT, COUNSELLOR, showPart, startApp } from '@test/app'
import { circle, giveRole, rowsOf, tapInRow, tipsIn } from '@test/groups'
import { peer } from '@test/peers'
import { describe, expect, test } from 'vitest'
import { isOk } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { CHAT } from '@/features/kit/sending/targets'
import { im } from '@/platform/im'
import * as api from './api'

const group_id = 'circle-1'

describe('the mirror', () => {
  const remove = (member_id: string) => () => api.removeMember({ group_id, member_id })
  const rights: [string, () => Promise<Outcome>, member: boolean, admin: boolean][] = [
    ['rename', () => api.editGroup({ group_id, Name: '新名字' }), false, true],
    ['hide from the owner’s page', () => api.editGroup({ group_id, person: '2' }), false, false],
    ['remove a member', remove('201'), false, true],
    ['remove an administrator', remove('101'), false, false],
    ['remove the owner', remove('2'), false, false],
    ['appoint', () => api.editMember({ group_id, member_id: 201, Role: 'Admin' }), false, false],
    ['name another', () => api.editMember({ group_id, member_id: 201, gnickname: '某人' }), false, false],
    ['write a grey line', () => api.recordTip({ group_id, MsgContent: '本群已开启群成员禁言' }), false, true],
    ['dissolve', () => api.dissolveGroup({ group_id }), false, false],
    ['admit by a word', () => api.membersEntered({ group_id, stuff_id: 3 }), false, false],
    [
      'invite',
      async () => ({
        code: await im.groups.add(group_id, ['3']).then(
          () => 1,
          () => 0,
        ),
      }),
      false,
      true,
    ],
  ]

  test.for(rights)('who may %s', async ([, attempt, member, admin]) => {
    await showPart(() => '', { as: CLIENT })
    expect(isOk(await attempt())).toBe(member)
    giveRole('1', 'Admin')
    expect(isOk(await attempt())).toBe(admin)
  })

  test('a sixth administrator is refused, and each who is appointed hears of it', async () => {
    await showPart(() => '', { as: COUNSELLOR })
    await im.groups.add(group_id, ['3'])
    const outcomes = []
    for (const member_id of [1, 201, 202, 203, 3])
      outcomes.push(isOk(await api.editMember({ group_id, member_id, Role: 'Admin' })))
    expect(outcomes).toEqual([true, true, true, true, false])
    const notices = (userId: string) => messagesOf(userId, '@TIM#SYSTEM').map(({ content }) => content.payload)
    expect([notices('1'), notices('3')]).toMatchObject([[{ operationType: 9 }], [{ operationType: 7 }]])
  })

  test('a tip is recorded only for a member, and only where the service has not told it', async () => {
    await showPart(() => '', { as: ANCHOR })
    expect(isOk(await api.recordTip({ group_id, MsgContent: '外人的话' }))).toBe(false)
    await (await peer('2')).groups.add(group_id, ['3'])
    await im.groups.quit(group_id)
    expect(isOk(await api.recordTip({ group_id, MsgContent: '"旧昵称" 退出了群聊' }))).toBe(true)
    await api.recordTip({ group_id: 'circle-3', MsgContent: '今晚暂停一次' })
    expect([tipsIn(), tipsIn('circle-3')]).toEqual([['"陈知远" 加入了群聊', '"陈知远" 退出了群聊'], ['今晚暂停一次']])
  })

  test('a member whom two leaders remove is told of once', async () => {
    const app = await startApp('/TUIKit/TUI-Group/Group-members/Group-members', { groupID: group_id }, { as: COUNSELLOR })
    await (await peer('101')).groups.expel(group_id, ['1'])
    await tapInRow(app, '林晓', '移出')
    await app.tap('确定')
    expect([app.toast(), tipsIn()]).toEqual(['移出成功', ['"林晓" 被移出了群聊']])
  })
})

describe('creating a group', () => {
  const open = () => startApp('/TUIKit/TUI-Group/create-group/create', {}, { as: COUNSELLOR })

  test('asks for the agreement, then for a name, and opens the new chat with its first message', async () => {
    const app = await open()
    await app.tap('立即创建')
    expect(app.toast()).toBe('请先同意协议')
    await app.tap('已阅读并同意')
    await app.type('请输入群名称', '  ')
    await app.tap('立即创建')
    expect([app.toast(), app.text()]).toEqual(['请输入群名称', expect.stringContaining('0/10')])

    await app.type('请输入群名称', '早起小组')
    await app.tap('公开展示')
    await app.tap('立即创建')
    expect(app.requests('addGroupListData')).toMatchObject([
      { fields: { Name: '早起小组', FaceUrl: '/TUIKit/static/00.png', maxMemberNum: '200', person: '2' } },
    ])
    expect([app.routes(), app.text()]).toEqual([[CHAT], expect.stringMatching(/^早起小组/)])
    expect(messagesOf('2', app.query()!.conversationID!).map(one => one.content.payload)).toEqual([{ text: '创建群聊成功' }])
  })

  test('a refusal keeps the form and sends nothing', async () => {
    const app = await open()
    const before = records().position
    app.reply('addGroupListData', 'refused')
    await app.tap('已阅读并同意')
    await app.type('请输入群名称', '早起小组')
    await app.tap('立即创建')
    expect([app.toast(), app.text(), records().position]).toEqual(['服务繁忙', expect.stringContaining('4/10'), before])
  })
})

async function enter(app: App, field: string, id: string) {
  await app.type(field, id)
  app.find(field).dispatchEvent(new Event('blur'))
  await app.wait()
}

describe('joining', () => {
  const openPublic = (query: object, as?: string) => startApp('/TUIKit/my_group/my_group', query, { as })

  test('from a member’s public groups: one is full, the other takes the client in with one tip', async () => {
    const app = await openPublic({ member_id: 3 }, CLIENT)
    await tapInRow(app, '正念冥想小班', '立即加入')
    expect([app.toast(), app.requests('intoGroupListDataUser')]).toEqual(['群成员数量已满', []])
    await tapInRow(app, '周三晚安读书会', '立即加入')
    expect([app.toast(), rowsOf(app)]).toEqual(['加入成功', ['正念冥想小班 立即加入', '周三晚安读书会 发信息']])
    expect(app.requests('intoGroupListDataUser')).toMatchObject([{ fields: { group_id: 'circle-3', stuff_id: '1' } }])
    expect(app.requests('sayMsgGroupRecord')).toMatchObject([{ fields: { MsgContent: '"林晓" 加入了群聊' } }])
    expect(tipsIn('circle-3')).toEqual(['"林晓" 加入了群聊'])
  })

  test('a hidden group shows only through its own link, and a visitor is asked to sign in', async () => {
    const hide = () => void (circle().fields.person = '2')
    const plain = await startApp('/TUIKit/my_group/my_group', { member_id: 2 }, { world: hide })
    expect(plain.text()).toContain('~ 暂无创建群聊 ~')
    const app = await startApp('/TUIKit/my_group/my_group', { member_id: 2, groupid: group_id }, { world: hide })
    await app.tap('立即加入')
    expect(app.toast()).toBe('未登录')
  })

  test.for([
    ['circle-3', CLIENT, '周三晚安读书会', '加入成功', true],
    ['circle-1', CLIENT, '好好睡觉互助小组', '已经在群中', true],
    ['circle-1', ANCHOR, '好好睡觉互助小组', '发送成功，需等待管理同意', false],
  ] as const)('by the id %s as %s, only once it is chosen', async ([id, as, name, told, opens]) => {
    const app = await startApp('/TUIKit/TUI-Group/join-group/join', {}, { as })
    await enter(app, '请输入群ID', 'nowhere')
    expect(app.toast()).toBe('未找到该群组')
    await enter(app, '请输入群ID', id)
    const size = groupById(id).members.size
    await app.tap('确认加入')
    expect([app.toast(), groupById(id).members.size]).toEqual(['请选择相关群聊', size])
    await app.tap(name)
    await app.tap('确认加入')
    expect([app.toast(), app.route() === CHAT && app.text().startsWith(name)]).toEqual([told, opens])
  })
})

test('a conversation starts with a user who was found by id and chosen', async () => {
  const app = await startApp('/TUIKit/TUI-Conversation/create-conversation/create', {}, { as: CLIENT })
  await enter(app, '请输入用户ID', '999')
  expect([app.toast(), (app.find('请输入用户ID') as HTMLInputElement).value]).toEqual(['用户不存在', ''])
  await enter(app, '请输入用户ID', '3')
  await app.tap('确认邀请')
  expect(app.toast()).toBe('请选择相关用户')
  await app.tap('陈知远')
  await app.tap('确认邀请')
  expect([app.route(), app.text()]).toEqual([CHAT, expect.stringMatching(/^陈知远/)])
})

test('check-ins are listed by page, narrowed to a day, and whole again after a pull', async () => {
  const app = await startApp('/TUIKit/watermark-item', { group_id }, { as: CLIENT })
  await app.scrollToEnd()
  expect(app.all('article')).toHaveLength(24)
  await app.tap('全部')
  await app.tap('确认')
  expect(app.requests('myStat').at(-1)?.fields).toMatchObject({ date: '2026-03-07', page: '1', limit: '20', group_id })
  expect([app.all('article').length, app.text()]).toEqual([0, expect.stringContaining('打卡次数0')])
  await app.wait(500)
  await app.pullDown()
  expect([app.all('article').length, app.text()]).toEqual([20, expect.stringMatching(/打卡次数24 ?全部/)])
})
