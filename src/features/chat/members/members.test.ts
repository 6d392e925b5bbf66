import { ANCHOR, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { circle, giveRole, rowsOf, tapInRow, tipsIn } from '@test/groups'
import { peer } from '@test/peers'
import { describe, expect, test } from 'vitest'

const groupID = 'circle-1'
const PICKER = '/TUIKit/TUI-Personal/users'

describe('the members page', () => {
  const open = (o: Start) =>
    startApp('/TUIKit/TUI-Group/Group-members/Group-members', { groupID, memberCount: 6, role: 'Owner' }, o)

  test.for([
    ['the owner', { as: COUNSELLOR }, ['苏静宜群主', '林晓 移出 私聊', '沈若溪 移出 私聊', '半糖乌龙 移出 私聊']],
    [
      'an administrator',
      { as: CLIENT, world: () => giveRole('1', 'Admin') },
      ['苏静宜群主 私聊', '林晓我', '沈若溪管理员 私聊', '半糖乌龙 移出 私聊'],
    ],
    ['a member, whatever the address says', { as: CLIENT }, ['苏静宜群主', '林晓我', '沈若溪', '半糖乌龙']],
  ] satisfies [string, Start, string[]][])('as %s', async ([, o, rows]) => {
    expect(rowsOf(await open(o)).slice(0, 4)).toEqual(rows)
  })

  test('whoever is removed meanwhile is back in the chat, which tells why', async () => {
    const app = await startApp('/TUIKit/TUI-Chat/chat', { conversationID: `GROUP${groupID}` }, { as: CLIENT })
    await app.open('/TUIKit/TUI-Personal/TUI-Personal', { conversationID: `GROUP${groupID}` })
    await app.tap('查看全部')
    await (await peer('2')).groups.expel(groupID, ['1'])
    await app.wait(600)
    expect([app.route(), app.text()]).toEqual(['/TUIKit/TUI-Chat/chat', expect.stringContaining('你被移出了群聊')])
  })

  test('a refused removal changes nothing; an accepted one takes the row and leaves one tip', async () => {
    const app = await open({ as: COUNSELLOR, replies: { kickGroupPart: 'refused' } })
    await tapInRow(app, '林晓', '移出')
    await app.tap('取消')
    expect(app.requests('kickGroupPart')).toEqual([])
    await app.wait(600)
    await tapInRow(app, '林晓', '移出')
    await app.tap('确定')
    expect([app.toast(), circle().members.has('1'), tipsIn()]).toEqual(['服务繁忙', true, []])
    app.reply('kickGroupPart', 'normal')
    await app.wait(600)
    await tapInRow(app, '林晓', '移出')
    await app.tap('确定')
    expect([app.toast(), rowsOf(app).length, tipsIn()]).toEqual(['移出成功', 5, ['"林晓" 被移出了群聊']])
    expect(app.text()).toContain('群成员(5)')
  })
})

describe('inviting friends', () => {
  const open = (o: Start = {}) => startApp(PICKER, { groupID, type: 2 }, { as: COUNSELLOR, ...o })

  test('one friend loses box and button, and the group gets one tip', async () => {
    const app = await open()
    expect(rowsOf(app).slice(0, 2)).toEqual(['林晓 已在群内', '陈知远 邀请'])
    await tapInRow(app, '陈知远', '邀请')
    expect([app.toast(), rowsOf(app)[1], tipsIn()]).toEqual(['邀请成功', '陈知远 已在群内', ['"陈知远" 加入了群聊']])
  })

  test('of several, the mirror hears only of those really added, and the selection is cleared', async () => {
    const app = await open({ world: () => ['1', '201'].forEach(id => circle().members.delete(id)) })
    for (const name of ['林晓', '陈知远', '半糖乌龙']) await app.tap(`选择${name}`)
    giveRole('201', 'Member')
    await app.tap('邀请')
    expect(app.requests('intoGroupListDataUser')).toMatchObject([{ fields: { stuff_id: '1,3' } }])
    expect(app.requests('sayMsgGroupRecordAll')).toMatchObject([{ fields: { to_member_all: '1,3' } }])
    expect([app.toast(), tipsIn(), app.all('.nav-bar .accent')]).toEqual(['邀请成功', ['"林晓"、"陈知远" 加入了群聊'], []])
  })

  test.for([
    ['该用户已在群中', (): void => giveRole('3', 'Member')],
    ['群成员以满', (): void => void (circle().maxMemberCount = 6)],
    ['暂无权限', (): void => void Object.assign(circle(), { ownerID: '101' })],
  ] satisfies [string, () => void][])('%s', async ([told, meanwhile]) => {
    const app = await open()
    meanwhile()
    await tapInRow(app, '陈知远', '邀请')
    expect([app.toast(), app.requests('intoGroupListDataUser')]).toEqual([told, []])
  })

  test('a search narrows the friends until the list is pulled', async () => {
    const app = await open()
    await app.type('搜索...', '陈')
    await app.tap('搜索')
    expect(rowsOf(app)).toEqual(['陈知远 邀请'])
    await app.pullDown()
    expect(rowsOf(app).length).toBeGreaterThan(1)
  })
})

describe('administrators', () => {
  test('the owner appoints one and is back at the fresh list', async () => {
    const app = await startApp(PICKER, { groupID, type: 3 }, { as: COUNSELLOR })
    await app.tap('添加管理员')
    await app.wait(500)
    await tapInRow(app, '林晓', '添加')
    expect([app.toast(), tipsIn()]).toEqual(['添加成功', ['"林晓" 被设置为管理员']])
    await app.wait(1000)
    expect([app.text(), rowsOf(app)]).toEqual([expect.stringContaining('管理员(2/5)'), ['林晓', '沈若溪']])
  })

  test('at five none is added, but one can be taken back', async () => {
    const world = () => {
      for (const id of ['201', '202', '203', '204']) giveRole(id, 'Admin')
    }
    const app = await startApp(PICKER, { groupID, type: 4 }, { as: COUNSELLOR, world })
    await tapInRow(app, '林晓', '添加')
    expect([app.toast(), app.requests('editGroupPerson')]).toEqual(['管理员已上线', []])
    await tapInRow(app, '沈若溪', '移出')
    expect([app.toast(), tipsIn()]).toEqual(['移出成功', ['"沈若溪" 被取消管理员身份']])
  })
})

describe('join requests', () => {
  const open = (o: Start = {}) => startApp('/TUIKit/GroupApplication/GroupApplication', { groupID }, { as: COUNSELLOR, ...o })

  test.for([
    ['同意', '已同意申请', ['"一颗青柠" 加入了群聊'], 1],
    ['拒绝', '已拒绝申请', [], 0],
  ] as const)('%s', async ([button, told, tips, mirrored]) => {
    const app = await open()
    await app.tap(button)
    expect([app.toast(), tipsIn(), app.requests('intoGroupListDataUser').length]).toEqual([told, tips, mirrored])
    expect(app.text()).toContain('~ 暂无申请 ~')
  })

  test.for([
    [false, '申请已经被处理'],
    [true, '用户已在群聊'],
  ] as const)('one that another leader has just answered (%s) says so, and goes', async ([agreed, told]) => {
    const app = await open()
    const admin = await peer('101')
    await admin.groups.answer((await admin.groups.requests())[0]!, agreed, '')
    await app.tap('同意')
    expect([app.toast(), rowsOf(app)]).toEqual([told, []])
  })

  test('those of another group are not listed', async () => {
    const query = { groupID: 'circle-3' }
    const app = await startApp('/TUIKit/GroupApplication/GroupApplication', query, {
      as: ANCHOR,
      world: () => giveRole('3', 'Admin'),
    })
    expect(app.text()).toContain('~ 暂无申请 ~')
  })
})
