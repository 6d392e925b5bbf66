import { messagesOf } from '@server/messaging/records'
import { messageFor } from '@server/messaging/views'
import { type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { circle, tipsIn } from '@test/groups'
import { loseConfirmation } from '@test/peers'
import { describe, expect, test } from 'vitest'
import { recordRewrite } from '@/features/chat/groups/api'
import { events } from '@/platform/events'
import { im } from '@/platform/im'
import { CHAIN_PAGE, joinChain, type SolitaireChain } from './api'
import { chainTip } from './rules'

const group_id = 'circle-1'
const LIST = '/TUIKit/TUI-Conversation/conversation/conversation'

const cardMessages = () =>
  messagesOf('2', 'GROUPcircle-1').filter(
    ({ content: { type, payload } }) => type === 'TIMCustomElem' && payload.data === 'wordChain',
  )

/** What each chain's card in the group lists. */
const cards = () =>
  cardMessages().map(({ content }) => {
    const chain = JSON.parse((content.payload as { extension: string }).extension) as SolitaireChain
    return [chain.content, ...chain.join.map(entry => `${entry.nickname} ${entry.content}`)]
  })

async function open(query: object, o: Start = {}) {
  const app = await startApp(LIST, {}, { as: CLIENT, ...o })
  await app.open(CHAIN_PAGE, { group_id, ...query }, { note: 'id' in query ? { info: messageFor(cardMessages()[0]!, '1') } : {} })
  await app.wait(500)
  return app
}

const reply = (app: App) => (app.all('.entry input')[0] as HTMLInputElement | undefined)?.value

test.for([
  ['一二三四五', '"林"已参加群接龙(一二三四五)：一二三四五'],
  ['一二三四五六', '"林"已参加群接龙(一二三四...)：一二三四...'],
  ['一二三🌙五六', '"林"已参加群接龙(一二三🌙...)：一二三🌙...'],
])('the tip for %s', ([text, tip]) => expect(chainTip('林', text!, text!)).toBe(tip))

describe('starting', () => {
  test('a kind presets title and reply, and a double tap posts one card', async () => {
    const app = await open({})
    await app.tap('发送')
    expect(app.toast()).toBe('请输入接龙标题')
    await app.wait(1100)
    await app.tap('报名')
    await app.tap('发送')
    await app.tap('发送')
    expect([app.toast(), cards().slice(1)]).toEqual(['发送成功', [['报名接龙', '林晓 参加']]])
    expect(app.requests('createGroupRelay').at(-1)?.fields).toMatchObject({ type: '3' })
    await app.wait(300)
    expect(app.route()).toBe(LIST)
  })

  test('after a lost confirmation, another try leaves one chain and one card', async () => {
    const app = await open({})
    await app.tap('点名')
    loseConfirmation('1')
    await app.tap('发送')
    await app.wait(17_000)
    expect([app.route(), cards().length]).toEqual([CHAIN_PAGE, 2])
    await app.tap('发送')
    expect([app.toast(), cards().length, app.requests('createGroupRelay').length]).toEqual(['发送成功', 2, 1])
  })

  test('a card that could not be sent is told, and the page stays', async () => {
    const app = await open({}, { world: () => void (circle().muteAllMembers = true) })
    await app.tap('点名')
    await app.tap('发送')
    await app.wait(500)
    expect([app.toast(), app.route(), cards().length]).toEqual(['已被禁言', CHAIN_PAGE, 1])
  })
})

describe('joining a roll call', () => {
  test('presets the reply, rewrites the same card though it is not cached, and tells the open chat once', async () => {
    const app = await open({ id: 1, type: 3 })
    const told: unknown[] = []
    const off = events.on('updeta_datas', sent => told.push(sent))
    expect([reply(app), app.text()]).toEqual(['到', expect.stringContaining('由苏静宜发起，已有1人参加，群内5人未参加')])
    await app.tap('发送')
    off()
    expect([app.toast(), cards()]).toEqual(['接龙成功', [['今晚十点放松练习点名', '苏静宜 到', '林晓 到']]])
    expect([tipsIn(), told]).toMatchObject([['"林晓"已参加群接龙(今晚十点...)：到'], [{ online_in: 369369 }]])
    expect(['editGroupMessage', 'sayMsgGroupRecord', 'pushData'].map(path => app.requests(path).length)).toEqual([1, 1, 1])
  })

  test('an older list that was written over a newer one does not stay', async () => {
    const app = await open({ id: 1, type: 3 })
    const older = messageFor(cardMessages()[0]!, '1')
    await app.tap('发送')
    await im.modify(older)
    await recordRewrite({ group_id, ID: older.ID, MsgContent: JSON.stringify(older.payload), info: JSON.stringify(older) })
    expect(cards()[0]?.slice(1)).toEqual(['苏静宜 到', '林晓 到'])
  })

  test('after a reload the card is found in the history', async () => {
    const app = await startApp(CHAIN_PAGE, { group_id, id: 1, type: 3 }, { as: CLIENT })
    await app.tap('发送')
    expect(cards()[0]).toContain('林晓 到')
  })

  test('a lost reply is no success, and trying again enters the member once', async () => {
    const app = await open({ id: 1, type: 3 })
    app.reply('groupRelayDetail', 'offline')
    await app.tap('发送')
    expect([app.toast(), cards()[0]?.length]).toEqual(['网络连接失败', 2])
    app.reply('groupRelayDetail', 'normal')
    await app.wait(1100)
    await app.tap('发送')
    expect([app.toast(), cards()[0]?.slice(1)]).toEqual(['接龙成功', ['苏静宜 到', '林晓 到']])
  })
})

describe('the results', () => {
  test('another’s entry can’t be touched, nor their title', async () => {
    const app = await open({ id: 1, type: 1 })
    await app.tap('到')
    expect([app.toast(), app.find('请输入接龙标题（100字以内）').hasAttribute('readonly')]).toEqual(['仅发起者可操作', true])
  })

  test('the initiator edits their entry and the title', async () => {
    const app = await open({ id: 1, type: 1 }, { as: COUNSELLOR })
    await app.tap('到')
    await app.tap('编辑接龙')
    await app.type('请输入接龙内容', '晚到')
    await app.type('请输入接龙标题（100字以内）', '改到十一点')
    await app.tap('发送')
    expect(cards()).toEqual([['改到十一点', '苏静宜 晚到']])
  })

  test('follow who joins, and leave a title that is being typed', async () => {
    const app = await open({ id: 1, type: 1 }, { as: COUNSELLOR })
    await app.type('请输入接龙标题（100字以内）', '改到十一点')
    await ask(1, joinChain, { relay_id: 1, joinContent: '晚点到' })
    await ask(1, recordRewrite, { group_id, ID: cardMessages()[0]!.ID, MsgContent: '', info: '' })
    await app.wait()
    expect(app.text()).toMatch(/已有2人参加.*林晓晚点到/s)
    await app.tap('发送')
    expect(cards()).toEqual([['改到十一点', '苏静宜 到', '林晓 晚点到']])
  })

  test('a new title alone is saved too', async () => {
    const app = await open({ id: 1, type: 1 }, { as: COUNSELLOR })
    await app.type('请输入接龙标题（100字以内）', '改到十一点')
    await app.tap('发送')
    expect(cards()).toEqual([['改到十一点', '苏静宜 到']])
  })

  test('a deletion ends the editing', async () => {
    const app = await open({ id: 1, type: 1 }, { as: COUNSELLOR })
    await app.tap('到')
    await app.tap('编辑接龙')
    await app.tap('苏静宜')
    await app.tap('删除接龙')
    await app.tap('确定')
    expect([app.toast(), cards(), reply(app)]).toEqual(['删除成功', [['今晚十点放松练习点名']], undefined])
    await app.tap('发送')
    expect([app.route(), app.requests('editGroupRelay'), app.requests('joinGroupRelay')]).toEqual([CHAIN_PAGE, [], []])
  })
})
