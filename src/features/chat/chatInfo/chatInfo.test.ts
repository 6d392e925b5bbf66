import { groupById } from '@server/messaging/groups'
import { messagesOf, placeOf, records } from '@server/messaging/records'
import { type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { circle, giveRole, tipsIn } from '@test/groups'
import { peer, user } from '@test/peers'
import { phone, picture } from '@test/phone'
import { describe, expect, test } from 'vitest'
import { editPairSettings, pairSettings } from '@/features/kit/sending/api'
import { CHAT } from '@/features/kit/sending/targets'

const groupID = 'circle-1'
const LIST = '/TUIKit/TUI-Conversation/conversation/conversation'
const INFO = '/TUIKit/TUI-Personal/TUI-Personal'
const EDITOR = '/TUIKit/TUI-Personal/announcement'
const MANAGEMENT = '/TUIKit/TUI-Personal/Management'

const OWNER = { as: COUNSELLOR }
const ADMIN = { as: CLIENT, world: () => giveRole('1', 'Admin') }
const MEMBER = { as: CLIENT }

/** Above its chat, as a person reaches it. */
async function openInfo(o: Start, type = 'GROUP', id = groupID) {
  const app = await startApp(LIST, {}, o)
  await app.open(CHAT)
  await app.open(INFO, { groupID: id, conversationID: type + id, type })
  await app.wait(500)
  return app
}

const isOn = (app: App, label: string) => app.find(label).getAttribute('aria-checked') === 'true'
const shown = (app: App, texts: string[]) => texts.filter(text => app.text().includes(text))

describe('a group’s information', () => {
  const ROWS = ['邀请', '群测评', '群二维码', '群管理', '在个人主页展示本群', '退出并解散群聊', '删除并退出群聊']

  test.for([
    ['the owner', OWNER, ROWS.slice(0, 6)],
    ['an administrator', ADMIN, ['邀请', '群二维码', '群管理', '删除并退出群聊']],
    ['a member', MEMBER, ['删除并退出群聊']],
    [
      'a member who may invite',
      { ...MEMBER, world: () => void (circle().fields.GroupInvitation = 'true') },
      ['邀请', '群二维码', '删除并退出群聊'],
    ],
  ] satisfies [string, Start, string[]][])('as %s sees it', async ([, o, rows]) => {
    expect(shown(await openInfo(o), ROWS)).toEqual(rows)
  })

  test('an open page follows whoever leaves the group', async () => {
    const app = await openInfo(MEMBER)
    expect(app.text()).toContain('群成员(6/200)')
    await (await peer('101')).groups.quit(groupID)
    await app.wait(500)
    expect(app.text()).toContain('群成员(5/200)')
  })

  test.for([
    ['another group', 'circle-3', INFO],
    ['it', groupID, CHAT],
  ] as const)('its page closes for whoever is removed from %s: %s', async ([, from, route]) => {
    const app = await openInfo(MEMBER)
    const owner = await peer(groupById(from)!.ownerID)
    await owner.groups.add(from, ['1'])
    await owner.groups.expel(from, ['1'])
    await app.wait(500)
    expect(app.route()).toBe(route)
  })

  test('do-not-disturb reaches both roads and is noticed once; a name card is saved without a tip', async () => {
    const app = await openInfo(MEMBER)
    await app.tap('消息免打扰')
    await app.tap('置顶聊天')
    expect(placeOf('1', 'GROUPcircle-1')).toMatchObject({ muted: true, pinned: true })
    expect(app.requests('editGroupPerson')).toMatchObject([{ fields: { is_call: '2', member_id: '1' } }])
    expect(messagesOf('1', '@TIM#SYSTEM')).toMatchObject([{ content: { payload: { operationType: 20 } } }])

    await app.tap('我在本群的昵称')
    await app.type('我在本群的昵称', '小林')
    await app.tap('完成')
    expect(app.toast()).toBe('已完成')
    await app.wait(800)
    expect([app.route(), app.text(), tipsIn()]).toEqual([INFO, expect.stringContaining('我在本群的昵称小林'), []])
  })

  test('a member leaves only when the mirror agrees, with one tip', async () => {
    const app = await openInfo({ ...MEMBER, replies: { exitGroupPart: 'refused' } })
    await app.tap('删除并退出群聊')
    await app.tap('确定')
    expect([app.toast(), circle().members.has('1'), tipsIn()]).toEqual(['服务繁忙', true, []])
    app.reply('exitGroupPart', 'normal')
    await app.wait(2000)
    await app.tap('确定')
    await app.wait(500)
    expect([app.routes(), app.toast(), tipsIn()]).toEqual([[LIST], undefined, ['"林晓" 退出了群聊']])
    expect(app.text()).not.toContain('好好睡觉互助小组')
  })

  test('the owner’s quitting ends the group', async () => {
    const app = await openInfo(OWNER)
    await app.tap('退出并解散群聊')
    await app.tap('确定')
    expect([app.routes(), records().groups.has(groupID), app.requests('sayMsgGroupRecord')]).toEqual([[LIST], false, []])
  })

  test.for([
    ['GROUP', groupID, 'GROUPcircle-1', 'delGroupRecord'],
    ['C2C', '2', 'C2C1', 'clearTwoChat'],
  ] as const)('clearing a %s chat is for who asks, and going back skips the chat', async ([type, id, theirs, path]) => {
    const app = await openInfo(MEMBER, type, id)
    await app.tap('清空聊天记录')
    await app.tap('确定')
    expect([messagesOf('1', type + id), messagesOf('2', theirs).length > 0, app.requests(path).length]).toEqual([[], true, 1])
    await app.wait(500)
    expect(app.route()).toBe(INFO)
    await app.back()
    expect(app.routes()).toEqual([LIST])
  })
})

describe('a one-to-one chat’s information', () => {
  test.for([
    [{ code: 1, is_yue: 1 }, true, []],
    [{ code: 1, is_yue: 0 }, false, ['2']],
    [{ code: 0 }, false, []],
  ] as const)('with the open orders %j', async ([getMyOrderAll, offered, written]) => {
    const app = await openInfo({ ...MEMBER, replies: { getMyOrderAll } }, 'C2C', '2')
    expect([app.text().includes('阅后即焚'), app.requests('editTwoBuddy').map(({ fields }) => fields.burn)]).toEqual([
      offered,
      written,
    ])
  })

  test('the words of whoever switches the burning on burn, and not those of the other', async () => {
    await openInfo(MEMBER, 'C2C', '2')
    await ask(1, editPairSettings, { to_account: 2, burn: '1' })
    const burns = async (me: number, to_account: number) => (await ask(me, pairSettings, { to_account })).data?.burn
    expect([await burns(1, 2), await burns(2, 1)]).toEqual([1, 2])
  })

  test('blocking keeps the other’s messages out until it is lifted', async () => {
    const app = await openInfo(MEMBER, 'C2C', '3')
    const other = await peer('3')
    const write = () => other.send(other.text(user('1'), '在吗'))
    await app.tap('屏蔽拉黑用户')
    await expect(write()).rejects.toThrow('消息已被对方拒收')
    await app.wait(600)
    await app.tap('解除屏蔽拉黑')
    await expect(write()).resolves.toBeDefined()
  })

  test.for([
    [1, ['解除屏蔽拉黑']],
    [5, []],
  ] as const)('the block state %i', async ([code, rows]) => {
    const app = await openInfo({ ...MEMBER, replies: { getIsShield: { code } } }, 'C2C', '3')
    expect(shown(app, ['屏蔽拉黑用户', '解除屏蔽拉黑'])).toEqual(rows)
  })
})

describe('the editors', () => {
  test.for([
    [2, '请编辑群公告', '请输入通知内容', 'notification', '"苏静宜" 修改了群公告'],
    [5, '请输入群聊名称', '请输入群聊名称', 'name', '"苏静宜" 修改了群聊名称为 "a&b=#c"'],
    [6, '请编辑群介绍', '请输入群介绍', 'introduction', '"苏静宜" 修改了群介绍'],
  ] as const)(
    'type %i refuses a blank, leaves no tip when refused, and one when saved',
    async ([type, field, blank, key, tip]) => {
      const app = await startApp(EDITOR, { groupID, type }, { ...OWNER, replies: { editGroupListData: 'refused' } })
      expect((app.find(field) as HTMLInputElement).value).toBe(circle()[key])
      await app.type(field, ' ')
      await app.tap('完成')
      expect(app.toast()).toBe(blank)
      await app.type(field, 'a&b=#c')
      await app.tap('完成')
      expect([app.toast(), app.requests('sayMsgGroupRecord')]).toEqual(['服务繁忙', []])

      app.reply('editGroupListData', 'normal')
      await app.tap('完成')
      expect([circle()[key], tipsIn(), app.requests('sayMsgGroupRecord')[0]?.fields.MsgContent]).toEqual(['a&b=#c', [tip], tip])
    },
  )

  test.for([
    ['a member', MEMBER, ['只有群主和管理员才能修改公告']],
    ['an administrator', ADMIN, ['只有群主和管理员才能修改公告', '完成']],
    ['the owner', OWNER, ['完成']],
  ] satisfies [string, Start, string[]][])('the announcement for %s', async ([, o, texts]) => {
    const app = await startApp(EDITOR, { groupID, type: 2 }, o)
    expect(shown(app, ['只有群主和管理员才能修改公告', '完成'])).toEqual(texts)
    expect(app.find('请编辑群公告').hasAttribute('readonly')).toBe(!texts.includes('完成'))
  })
})

describe('management', () => {
  test('each switch changes the group, and only muting has a tip', async () => {
    const app = await startApp(MANAGEMENT, { groupID, type: 2 }, OWNER)
    for (const label of ['申请加群确认', '允许群成员邀请朋友进群', '群成员禁言']) await app.tap(label)
    expect(circle()).toMatchObject({
      joinOption: 'FreeAccess',
      fields: { GroupInvitation: 'true', person: '1' },
      muteAllMembers: true,
    })
    await app.wait(600)
    await app.tap('群成员禁言')
    expect(tipsIn()).toEqual(['本群已开启群成员禁言，只允许群主和管理员发言', '本群已关闭群成员禁言'])
  })

  test.for(['refused', 'offline'] as const)('a switch moves back when the mirror is %s', async mood => {
    const app = await startApp(MANAGEMENT, { groupID, type: 2 }, { ...OWNER, replies: { editGroupListData: mood } })
    await app.tap('群成员禁言')
    expect([isOn(app, '群成员禁言'), !!app.toast(), tipsIn()]).toEqual([false, true, []])
  })

  test.for([
    ['the owner', OWNER, ['进群申请1', '管理员(1/5)']],
    ['an administrator', ADMIN, ['进群申请1']],
    ['a member', MEMBER, []],
  ] satisfies [string, Start, string[]][])('for %s', async ([, o, rows]) => {
    const app = await startApp(MANAGEMENT, { groupID, type: 2 }, o)
    expect(app.text().match(/进群申请\d|管理员\(.*?\)/g) ?? []).toEqual(rows)
  })

  test('a new name shows on return', async () => {
    const app = await startApp(MANAGEMENT, { groupID, type: 4 }, ADMIN)
    await app.tap('群名称')
    await app.type('请输入群聊名称', '早睡小组')
    await app.tap('完成')
    await app.wait(800)
    expect(app.text()).toContain('群名称早睡小组')
  })
})

describe('the group’s picture', () => {
  const open = (o: Start) => startApp('/TUIKit/TUI-Personal/Groupavatar', { groupID, role: 'Owner' }, o)

  test('is the owner’s to replace, on both roads with one tip', async () => {
    expect((await open(ADMIN)).text()).not.toContain('更换头像')
    const app = await open(OWNER)
    phone.willChoose(picture())
    await app.tap('更换头像')
    await app.tap('确定')
    await app.wait(500)
    expect([circle().avatar, tipsIn()]).toEqual([app.find('群头像').getAttribute('src'), ['"苏静宜" 修改了群头像']])
    expect(circle().avatar).toContain('/files/')
  })

  test('its card offers editing to leaders only, and no picture page without a picture', async () => {
    const app = await startApp('/TUIKit/TUI-Personal/item', { groupID }, { ...MEMBER, world: () => void (circle().avatar = '') })
    await app.tap('群头像')
    expect([app.routes().length, shown(app, ['群主苏静宜', '2026-01-26', '编辑群资料'])]).toEqual([
      1,
      ['群主苏静宜', '2026-01-26'],
    ])
  })
})
