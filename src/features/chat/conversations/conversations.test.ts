import { changePlace, custom, say } from '@server/messaging/chats'
import { answer, groupById } from '@server/messaging/groups'
import { messagesOf, records } from '@server/messaging/records'
import { memberById } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { couponOf } from '@server/world/money/coupons'
import { type App, CLIENT, COUNSELLOR, NEWCOMER, type Start, startApp } from '@test/app'
import { WITHOUT_SOCKETS } from '@test/network'
import { circle, rowsOf, tapInRow } from '@test/groups'
import { describe, expect, test } from 'vitest'
import { takeGivenCoupon } from '@/features/chat/groups/api'
import { CHAT } from '@/features/kit/sending/targets'
import { im } from '@/platform/im'
import { encrypt } from '@/platform/routes'
import { settings } from '@/platform/settings'

const LIST = '/TUIKit/TUI-Conversation/conversation/conversation'
const SEARCH = '/TUIKit/TUI-Conversation/search/search'

describe('the conversation list', () => {
  const rowOf = (app: App, name: string) => app.all('.item').find(row => row.textContent.includes(name))

  test('badges follow what arrives, a muted chat has only a dot, and nothing written shows', async () => {
    const app = await startApp(LIST, {}, { as: CLIENT, world: () => changePlace('1', 'C2C3', { muted: true }) })
    const badge = (name: string) => rowOf(app, name)?.querySelector('.badge, .dot')?.textContent
    for (let n = 0; n < 97; n++) say(2, 1, '悄悄话')
    await app.wait()
    expect([badge('苏静宜'), badge('陈知远')]).toEqual(['99', ''])
    say(2, 1, '悄悄话')
    await app.wait()
    expect([badge('苏静宜'), app.text().includes('悄悄话')]).toEqual(['99+', false])
    await app.tap('全部已读')
    expect(app.all('.badge, .dot')).toEqual([])
  })

  test('a recommended need makes no conversation, and no badge', async () => {
    const app = await startApp(LIST, {}, { as: CLIENT })
    const before = app.all('.item, .badge').length
    for (const to of [2, 205]) say(1, to, custom({ RecommendedIM: 2, id: 9 }))
    say(2, 1, custom({ callType: 1, order_number: 'S1' }))
    await app.wait()
    expect([app.all('.item, .badge').length, rowOf(app, memberById(205)!.nickname)]).toEqual([before, undefined])
  })

  test('without a line the list says so, and fills by itself when that comes', async () => {
    const app = await startApp(LIST, {}, { as: CLIENT, ...WITHOUT_SOCKETS })
    await app.wait(5000)
    expect([app.text().includes('网络连接失败'), app.text().includes('没有新的消息')]).toEqual([true, false])
    app.mood('normal')
    await app.wait(10_000)
    expect(rowOf(app, '苏静宜')).toBeTruthy()
  })

  test('a deleted row comes back with the next message, and with its history', async () => {
    const app = await startApp(LIST, {}, { as: CLIENT })
    await app.tap('删除')
    expect(rowOf(app, '苏静宜')).toBeUndefined()
    say(2, 1, '还好吗')
    await app.wait()
    expect([rowOf(app, '苏静宜')?.querySelector('.badge')?.textContent, messagesOf('1', 'C2C2').length]).toEqual(['1', 8])
  })

  test('only a group of the reading service opens in the reading mode', async () => {
    const app = await startApp(LIST, {}, { as: CLIENT })
    await app.tap('好好睡觉互助小组')
    expect(app.text()).toMatch(/^好好睡觉互助小组.*水印照片/)
    await app.back()
    circle().ownerID = settings.readingAccount
    await im.markRead()
    await app.wait(500)
    await app.tap('好好睡觉互助小组')
    expect(app.text()).toMatch(/^好好睡觉互助小组(?!.*水印照片)/)
  })

  test.for([
    [NEWCOMER, false, true],
    [COUNSELLOR, true, false],
  ] as const)('%s: may create a group %s, has no messages %s', async ([as, certified, empty]) => {
    const app = await startApp(LIST, {}, { as })
    await app.tap('更多功能')
    expect(['发布动态', '创建群聊', '~ 没有新的消息 ~'].map(text => app.text().includes(text))).toEqual([true, certified, empty])
  })
})

async function search(app: App, words: string) {
  await app.type('搜索用户名、昵称', words)
  app.find('搜索用户名、昵称').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  await app.wait()
}

describe('contacts and search', () => {
  const headings = (app: App) => app.all('h2').map(heading => heading.textContent)

  test('a search finds users to follow and groups to join; a pull returns to the contacts', async () => {
    const app = await startApp(SEARCH, {}, { as: CLIENT })
    expect(headings(app)).toEqual(['我加入的群聊', '未加入的群聊', '我的朋友'])
    await search(app, '晚')
    expect([headings(app), rowsOf(app)]).toEqual([
      ['未加入的群聊', '用户'],
      ['周三晚安读书会 + 加入', '孟晚晴 + 关注', '山间晚风 + 关注'],
    ])
    await tapInRow(app, '孟晚晴', '+ 关注')
    await tapInRow(app, '周三晚安读书会', '+ 加入')
    expect(rowsOf(app)).toEqual(['周三晚安读书会 发信息', '孟晚晴 发信息', '山间晚风 + 关注'])

    await search(app, '林晓')
    await app.tap('+ 关注')
    expect(app.toast()).toBe('不能关注自己')
    await app.pullDown()
    expect([headings(app).at(-1), app.requests('getEachOther').at(-1)?.fields.keywords]).toEqual(['我的朋友', ''])
  })

  test.for([
    [true, '已通过', '发信息'],
    [false, '未通过', '+ 加入'],
  ] as const)('who waits for a group is told of the answer: %s', async ([agree, told, button]) => {
    const group = () => [...records().groups.values()].find(({ name }) => name === '周三晚安读书会')!
    const app = await startApp(SEARCH, {}, { as: CLIENT, world: () => void (group().joinOption = 'NeedPermission') })
    await search(app, '晚安')
    await tapInRow(app, '周三晚安读书会', '+ 加入')
    expect(rowsOf(app)).toEqual(['周三晚安读书会 等待同意'])
    const { groupID, ownerID } = group()
    answer(ownerID, { groupID, groupName: '', applicant: '1', applicantNick: '' }, agree, '')
    await app.wait(500)
    expect(rowsOf(app)).toEqual([`周三晚安读书会 ${button}`])
    expect(inboxOf(1).notices.map(({ text }) => text)).toContain(`您加入群聊“周三晚安读书会”的申请${told}。`)
  })

  test('the owner opens their own group', async () => {
    const app = await startApp(SEARCH, {}, { as: COUNSELLOR })
    await tapInRow(app, '好好睡觉互助小组', '发信息')
    expect([app.route(), app.text()]).toEqual([CHAT, expect.stringMatching(/^好好睡觉互助小组/)])
  })
})

describe('the picker', () => {
  const shared = { title: '好券限时领', label: '券商城', img_src: '/a.png', href: encrypt('/pages/min/index?a=1&b=2'), type: 1 }

  async function open(isType: number, more: object = {}, o: Start = {}) {
    const app = await startApp(LIST, {}, { as: CLIENT, ...o })
    await app.open(SEARCH, { isType, share_data: { ...shared, ...more } })
    await app.wait(500)
    return app
  }

  function lastCard(conversationID: string) {
    const { content, mark } = messagesOf('1', conversationID).at(-1)!
    const { data, description, extension } = content.payload as Record<string, string>
    return { mark, data, description, ...JSON.parse(extension!) }
  }

  test.for([
    ['陈知远', 'C2C3', 'setTwoChatHistory', {}, 1],
    ['好好睡觉互助小组', 'GROUPcircle-1', 'sayGroupRecord', { jztype: 4 }, 4],
  ] as const)('shares a card with %s, once', async ([name, conversationID, record, more, type]) => {
    const app = await open(9, more)
    await tapInRow(app, name, '分享')
    await tapInRow(app, name, '分享')
    expect([app.toast(), app.requests(record).length, app.requests('pushData').length]).toEqual(['分享成功', 1, 1])
    expect(lastCard(conversationID)).toEqual({
      ...{ mark: '4', data: 'share', description: '好券限时领', title: '券商城', imageUrl: '/a.png', type },
      ...{ pageUrl: '/pages/min/index?a=1&b=2', couponId: '', from_id: '' },
    })
    await app.wait(800)
    expect(app.route()).toBe(LIST)
  })

  test('offers no group that one is not in, by button or by row', async () => {
    const app = await open(9)
    expect(rowsOf(app)).toContain('周三晚安读书会')
    await app.tap('周三晚安读书会')
    expect([app.route(), app.requests('pushData'), groupById('circle-3').members.has('1')]).toEqual([SEARCH, [], false])
  })

  test('a gift leaves the giver only when its card was delivered', async () => {
    const app = await open(10, { couponId: 5, from_id: 1 }, { world: () => void (circle().muteAllMembers = true) })
    const held = () => !!couponOf(memberById(1)!, 5)
    await tapInRow(app, '好好睡觉互助小组', '赠送')
    await app.wait(1000)
    expect([app.toast(), app.route(), held()]).toEqual(['已被禁言', SEARCH, true])
    await search(app, '林晓')
    await app.tap('赠送')
    expect(app.toast()).toBe('不能赠送给自己')

    await search(app, '陈知远')
    app.reply('subMemberCoupon', 'offline')
    await app.tap('赠送')
    expect([app.toast(), held()]).toEqual(['网络连接失败', true])
    app.reply('subMemberCoupon', 'normal')
    // It was only the reply that got lost.
    await takeGivenCoupon({ id: 5 })
    await app.tap('赠送')
    expect(app.requests('setTwoChatHistory')).toHaveLength(1)
    expect([app.toast(), held(), lastCard('C2C3')]).toMatchObject([
      '赠送成功',
      false,
      { data: 'coupon', couponId: 5, from_id: 1 },
    ])
  })
})
