import { signatureOf } from '@server/messaging/accounts'
import { custom, say, sayInGroup, withdraw } from '@server/messaging/chats'
import { messageFor } from '@server/messaging/views'
import { blockedBy } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { enter, isPresent, leave } from '@server/world/chat/presence'
import { consultations, seededSn } from '@server/world/counselling/consultations'
import { heldCoupons } from '@server/world/money/coupons'
import { Seeded } from '@server/world/orders/seeds'
import { ANCHOR, type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { layOut } from '@test/layout'
import { unheard, WITHOUT_SOCKETS } from '@test/network'
import { typePin } from '@test/paying'
import { peer, user } from '@test/peers'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { formatTime, pause } from '@/core/time'
import { deleteGroupMessage } from '@/features/chat/messages/api'
import { reduceTime } from '@/features/chat/orderTime/api'
import { ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { writeCard } from '@/features/kit/sending/cards'
import { quoteIn } from '@/features/kit/sending/quotes'
import { openChat } from '@/features/kit/sending/openChat'
import { CHAT, toMember } from '@/features/kit/sending/targets'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { Mark } from '@/platform/im'
import { pages } from '@/platform/pages'
import { storage } from '@/platform/storage'

const WALLET = '/pages/min/my/myWallet'

async function chat(conversationID: string, { world, ...o }: Start = {}) {
  const app = await startApp(CHAT, { conversationID }, { as: CLIENT, ...o, world: () => (layOut(), world?.()) })
  await app.wait(200)
  return app
}

async function write(app: App, text: string) {
  await app.type('消息', text)
  await app.tap('发送')
}

test('a first contact is greeted and counted, and at 0 the text stays', async () => {
  const app = await chat('C2C102')
  expect(app.text()).toContain('我是顾明川')
  await write(app, '你好')
  expect(app.requests('/pushData')[0]?.fields).toMatchObject({ id: '102', position: 'chat1-102' })
  await app.hide()
  await app.hide(false)
  expect(app.find('剩余发送条数19条')).toBeTruthy()
  for (let sent = 1; sent < 20; sent++) await write(app, '嗯')
  await write(app, '再一句')
  expect([app.toast(), (app.find('免费次数已用完') as HTMLTextAreaElement).value]).toEqual(['次数已用完', '再一句'])
})

test('a refused message is marked and not recorded, and sent again it stands once', async () => {
  const app = await chat('C2C102')
  blockedBy(102).add(1)
  await write(app, '在吗')
  expect([app.toast(), app.requests('/setTwoChatHistory')]).toEqual(['消息已被对方拒收', []])
  blockedBy(102).delete(1)
  await app.tap('未发送，点击重发')
  await app.hide()
  await app.hide(false)
  expect(app.text().match(/在吗.{2}/g)).toEqual(['在吗未读'])
})

/** The login goes to another device while a text and a picture are on their way, and more is being typed. */
async function writingAtKickOut() {
  const app = await chat('C2C102')
  app.cutSockets()
  phone.willChoose(picture())
  for (const text of ['更多', '发送图片']) await app.tap(text)
  await write(app, '我撑不住了')
  await app.type('消息', '能打给我吗')
  const ownDevice = storage.get('device_id')
  storage.set('device_id', 'another')
  await peer('1')
  storage.set('device_id', ownDevice)
  await app.wait(500)
  expect(app.toast()).toBe('您的账号在其他设备登录')
  await app.wait(600)

  async function signIn(mobile: string) {
    await app.type('请输入手机号', mobile)
    await app.type('请输入密码', 'quarni123')
    await app.tap('登录')
    await app.wait(2000)
    return (app.find('消息') as HTMLTextAreaElement).value
  }
  return { app, signIn }
}

test('what was written when the login went elsewhere waits for the same member, who can send it', async () => {
  const { app, signIn } = await writingAtKickOut()
  expect(await signIn(CLIENT)).toBe('能打给我吗')
  for (let left = 2; left; left--) await app.tap('未发送，点击重发')
  const { messageList } = await (await peer('102')).history('C2C1')
  expect(JSON.stringify(messageList.slice(-2).map(one => one.payload))).toMatch(/"imageUrl":"[^"]*\/files\/.*我撑不住了/)
})

test('another member who signs in over the chat finds nothing of what was written there', async () => {
  const { app, signIn } = await writingAtKickOut()
  await app.back()
  await app.tap('暂不登录')
  await app.wait(600)
  app.reply('/readTwoChatHistory', 'offline')
  expect([await signIn(ANCHOR), app.route(), app.text()]).toEqual(['', CHAT, expect.not.stringContaining('我撑不住了')])
})

test('a message that is sent again moves below what was said since', async () => {
  const app = await chat('C2C102')
  blockedBy(102).add(1)
  await write(app, '在吗')
  say(102, 1, '我刚回来')
  await app.wait(200)
  blockedBy(102).delete(1)
  await app.tap('未发送，点击重发')
  expect(app.text()).toMatch(/我刚回来.*在吗/)
})

test('a chat that opened without a line catches up when that comes, and only then reports what it shows', async () => {
  const app = await chat('C2C102', { ...WITHOUT_SOCKETS, world: () => say(102, 1, '早上好') })
  const late = say(102, 1, '你还在吗')
  const isRead = () => messageFor(late, '102').isPeerRead
  await app.wait(5000)
  expect([app.text().includes('早上好'), app.text().includes('你还在吗'), isRead()]).toEqual([true, false, false])
  app.mood('normal')
  await app.wait(10_000)
  expect([app.text().includes('你还在吗'), isRead()]).toEqual([true, true])
})

test('older pages come once each', async () => {
  const app = await chat('C2C102', { world: () => Array.from({ length: 20 }, (_, n) => say(102, 1, `第${n}句`)) })
  await app.tap('查看更早的消息')
  Object.assign(app.find('聊天记录'), { scrollTop: 0 }).dispatchEvent(new Event('scroll'))
  await app.wait(200)
  expect(app.text().match(/第\d+句/g)).toEqual(Array.from({ length: 20 }, (_, n) => `第${n}句`))
  // The first page has no number: the next is the second.
  expect(app.requests('/readTwoChatHistory').map(({ fields }) => fields.page)).toEqual([undefined, '2'])
})

test('a fleeting signal is no row of the open chat', async () => {
  const app = await chat('C2C102')
  const other = await peer('102')
  await other.send(other.text(user('1'), '只给程序看', { mark: Mark.keep, fleeting: true }))
  await app.wait(200)
  expect(app.text()).not.toContain('只给程序看')
})

test('signals are read as words; what is meant for the app alone leaves no trace', async () => {
  const app = await chat('C2C102', {
    world() {
      say(102, 1, 'roomId=&userID=102&is_now_call=2&product_id=88&order_number=S1')
      say(102, 1, 'cancel=1&is_now_call=106')
      withdraw(say(102, 1, '说错了'))
      for (let n = 0; n < 15; n++) say(102, 1, custom({ callType: 2, order_number: 'S1' }))
    },
  })
  expect(app.text()).toMatch(/咨询师已接单.*通话已结束.*"顾明川" 撤回了一条消息(?!9)/)
  expect(app.text()).not.toMatch(/is_now_call|消息已销毁|语音通话/)
})

test('a check-in that is deleted leaves the open chats of the others too', async () => {
  const payload = writeCard('watermark', '今天也跑了三公里', { imageUrl: '/sample/cover/1.svg', watermark_id: 1 })
  const app = await chat('GROUPcircle-1')
  const { ID } = sayInGroup(2, 'circle-1', { type: 'TIMCustomElem', payload })
  await app.wait(200)
  expect(app.text()).toContain('三公里')
  expect((await ask(2, deleteGroupMessage, { group_id: 'circle-1', id: ID })).code).toBe(1)
  await app.wait(200)
  expect(app.text()).toMatch(/撤回了一条消息/)
  expect(app.text()).not.toContain('三公里')
})

test('a message burns after its reading time, which stands still while the chat is left', async () => {
  const app = await chat('C2C102')
  const other = await peer('102')
  await other.send(other.text(user('1'), '密'.repeat(21), { mark: Mark.burn }))
  await app.wait(200)
  expect(app.text()).not.toContain('密')
  await app.tap('点击查看 〓')
  await app.wait(13_000)
  await app.hide()
  await app.wait(30_000)
  await app.hide(false)
  expect(app.text()).toContain('密7')
  await app.wait(8000)
  expect(app.text()).toContain('消息已销毁')
  expect(JSON.stringify(await other.history('C2C1'))).not.toContain('密')
})

test.for([
  [Mark.keep, '只说一次'],
  [Mark.burn, '[阅后即焚]'],
] as const)('the quote of a text marked "%s" keeps %s', async ([mark, kept]) => {
  const app = await chat('C2C102')
  const other = await peer('102')
  await other.send(other.text(user('1'), '只说一次', { mark }))
  await app.wait(200)
  if (mark === Mark.burn) await app.tap('点击查看 〓')
  app.all('.body').at(-1)?.dispatchEvent(new Event('pointerdown'))
  await app.wait(500)
  await app.tap('引用')
  await write(app, '好')
  const answer = async () => quoteIn((await other.history('C2C1')).messageList.at(-1)!)?.payload
  expect(await answer()).toEqual({ text: kept })
  await other.revoke((await other.history('C2C1')).messageList.at(-2)!)
  await app.wait(200)
  expect([await answer(), app.text()]).toEqual([{ text: '消息已撤回' }, expect.not.stringContaining(kept)])
})

test('what is written in one window stands in the other too, once', async () => {
  const app = await chat('C2C102')
  const window = await peer('1')
  await window.send(window.text(user('102'), '我在电脑上写的'))
  await write(app, '我在手机上写的')
  await app.wait(200)
  expect(app.text().match(/我在..上写的/g)).toEqual(['我在电脑上写的', '我在手机上写的'])
})

test.for([
  [1, WALLET, WALLET],
  [1, 'javascript:alert(1)', CHAT],
  [2, `${WALLET}?a=1&from_member_id=12`, CHAT],
  [2, `${WALLET}?a=1&from_member_id=1`, WALLET],
] as const)('a share of kind %i with %s leads to %s', async ([type, pageUrl, route]) => {
  const payload = writeCard('share', '', { type, title: '看看', pageUrl, imageUrl: '' })
  const app = await chat('C2C102', { world: () => void say(102, 1, { type: 'TIMCustomElem', payload }) })
  await app.tap('看看')
  expect(app.route()).toBe(route)
})

test('a given coupon is claimed', async () => {
  const app = await chat('C2C105')
  await app.tap('惊喜好券~')
  await app.tap('立即领取')
  expect(heldCoupons().find(({ id }) => id === 31)).toMatchObject({ owner: 1, given: false })
})

test('a reader sees the keywords and the client, but no other reader', async () => {
  const app = await chat('GROUPreading-91', { as: ANCHOR })
  expect(app.text()).toMatch(/月亮 \+ 逆位.*关键词.*考虑换工作/)
  expect(app.text()).not.toContain('不安正在散去')
  expect(app.find('剩余发送条数5条')).toBeTruthy()
  await app.tap('与林晓连麦')
  expect(app.toast()).toBe('对方暂未开通连麦')
})

test.for([
  ['paid', {}, 48_500],
  ['refused', { '/Tarot/payOrder': 'refused' }, 50_000],
] as const)('link-mic minutes with somebody who is away are %s, once that is known', async ([outcome, replies, coins]) => {
  const app = await chat('C2C102', { replies })
  for (const text of ['连麦', '我承诺本人已成年，并同意以上内容', '连麦']) await app.tap(text)
  expect([memberById(1)?.coins, app.text()]).toEqual([50_000, expect.stringContaining('咨询师现在不在线')])
  await app.tap('确定')
  expect(memberById(1)?.coins).toBe(coins)
  if (outcome === 'paid') expect(app.text()).toMatch(/^(?!.*开启视频)咨询室/)
  else expect(app.find('消息')).toBeTruthy()
})

test('the microphone leads whoever has paid minutes into their room, and sells none', async () => {
  const app = await chat('C2C2')
  expect(app.text()).not.toContain('1分钟')
  await app.tap('连麦')
  await app.wait()
  expect([app.route(), app.requests('/Tarot/payOrder')]).toEqual([ROOM_PAGE, []])
})

test('reading is free and marks as read; whoever turns to write is asked for an order, and may go back to reading', async () => {
  const app = await chat('C2C2', { world: () => void say(2, 1, '今天过得怎么样') })
  expect([app.text().includes('今天过得怎么样'), app.text().includes('开始文字咨询计费')]).toEqual([true, false])
  const field = app.find('消息') as HTMLTextAreaElement
  field.focus()
  await app.wait()
  expect([app.text().includes('开始文字咨询计费'), document.activeElement === field]).toEqual([true, false])
  await app.tap('取消')
  await write(app, '还好')
  expect([app.route(), field.value, app.requests('/setTwoChatHistory')]).toEqual([CHAT, '还好', []])
  await app.tap('确定')
  expect(document.activeElement).toBe(field)
  await app.tap('发送')
  expect(app.requests('/setTwoChatHistory')).toHaveLength(1)
})

test('the chat offers first the order from which it was opened', async () => {
  const app = await startApp('/pages/min/order/index', {}, { as: CLIENT, world: layOut })
  const order = consultations().find(({ id }) => id === Seeded.threeMinutes)!
  openChat(toMember(2), { sn: order.sn })
  await app.wait(200)
  await app.tap('更多')
  expect(app.all('[role=radio][aria-checked=true]').map(one => one.textContent)).toEqual([`余3分钟 · ${order.title}咨询`])
  for (const text of ['取消', '连麦']) await app.tap(text)
  await app.wait()
  expect([app.route(), app.query()?.sn]).toEqual([ROOM_PAGE, order.sn])
})

test('a booked hour that comes near while the chat is open is offered there', async () => {
  const app = await chat('C2C2', {
    world() {
      const slot = [20, 80].map(minutes => formatTime(Date.now() + minutes * 60_000, 'HH:MM')).join('-')
      const booked = consultations().find(({ id }) => id === Seeded.booked)!
      booked.booking = { date: formatTime(Date.now()), slots: [slot] }
      consultations().splice(0, Infinity, booked)
    },
  })
  const isOffered = async () => {
    await write(app, '您好')
    return app.text().includes('开始文字咨询计费')
  }
  expect(await isOffered()).toBe(false)
  await app.wait(7 * 60_000)
  expect(await isOffered()).toBe(true)
})

test('where the other offers no link-mic, a server that says so is heard once', async () => {
  const refusal = '对方暂未开通连麦'
  const app = await chat('C2C2', { replies: { '/getMemberDisabuse': { code: 0, msg: refusal } } })
  expect(app.toast()).toBe(refusal)
  await app.wait(5000)
  for (const event of ['own_records_stale', 'block_switched'] as const) events.emit(event)
  await app.wait()
  expect([app.requests('/getMemberDisabuse').length, app.toast()]).toEqual([3, undefined])
})

/** With the counsellor's chat open too, unless she comes later. */
async function countingThreeMinutes({ alone = false } = {}) {
  const app = await chat('C2C2')
  const counsellor = await peer('2')
  const position = 'chat1-2'
  const order = consultations().find(({ sn }) => sn === seededSn(302))!
  if (!alone) enter(2, position, device.tab)
  await app.tap('更多')
  await app.tap(`余3分钟 · ${order.title}`)
  await app.tap('确定')
  await app.wait(1000)
  return { app, order, counsellor, comes: () => enter(2, position, device.tab), goes: () => leave(2, position, device.tab) }
}

test('the time of an order passes only in front of both', async () => {
  const { app, order, comes, goes, counsellor } = await countingThreeMinutes({ alone: true })
  const spentIn = async (seconds: number) => {
    const before = order.secondsLeft
    await app.wait(seconds * 1000)
    return before - order.secondsLeft
  }
  expect([await spentIn(60), app.text()]).toEqual([0, expect.stringContaining('00:00 · 对方不在聊天中，计时暂停')])
  comes()
  await app.wait(5000)
  expect([await spentIn(25), app.text()]).toEqual([25, expect.not.stringContaining('计时暂停')])
  goes()
  expect(await spentIn(60)).toBe(0)
  comes()
  await app.wait(5000)
  await app.open('/pages/min/shield/shield')
  await app.hide()
  // As a room above the chat does whose talk has ended.
  pages.back()
  const reports = app.requests('/reduceTime').length
  expect([await spentIn(60), app.requests('/reduceTime').length]).toEqual([0, reports])
  await app.hide(false)
  await app.wait(5000)
  expect(await spentIn(10)).toBe(10)
  counsellor.logout()
  expect(await spentIn(60)).toBe(0)
  await counsellor.login('2', signatureOf('2'))
  // They may have left the chat meanwhile.
  expect(await spentIn(10)).toBe(0)
  comes()
  await app.wait(5000)
  expect(await spentIn(10)).toBe(10)
  blockedBy(1).add(2)
  expect(await spentIn(10)).toBe(0)
})

test.for([
  ['lost', 'offline'],
  ['refused', () => ({ code: 0, msg: '服务繁忙' })],
] as const)('time passes again after a lost line, though the word of being back was %s at first', async ([, reply]) => {
  const { app, order, comes } = await countingThreeMinutes()
  app.reply('/getIntoPosition', reply)
  app.cutSockets()
  await app.wait(5000)
  comes()
  app.reply('/getIntoPosition', 'normal')
  await app.wait(10_000)
  const before = order.secondsLeft
  await app.wait(10_000)
  expect(before - order.secondsLeft).toBe(10)
})

test('no paid time passes once the chat is left, though the word of it was lost at first', async () => {
  const { app, order } = await countingThreeMinutes()
  app.reply('/getLeavePosition', 'offline')
  await app.open('/pages/min/shield/shield')
  app.reply('/getLeavePosition', 'normal')
  await app.wait(10_000)
  const before = order.secondsLeft
  await app.wait(60_000)
  expect(order.secondsLeft).toBe(before)
})

test('who leaves while a slow word of having come is under way has left', async () => {
  const app = await chat('C2C2')
  await app.hide()
  app.reply('/getIntoPosition', async () => {
    await pause(2000)
    enter(1, 'chat1-2', device.tab)
    return { code: 1 }
  })
  await app.hide(false)
  await app.wait(500)
  await app.hide()
  await app.wait(5000)
  expect(isPresent(1, 'chat1-2')).toBe(false)
})

test('after a lost line, who reads a chat above a shared live is there', async () => {
  const app = await startApp('/pages/live_broadcast/livePlayer/H5_live', { roomId: 'LiveRoom10000102' }, { as: CLIENT })
  await app.open(CHAT, { conversationID: 'C2C2' })
  await app.wait(1000)
  app.cutSockets()
  await app.wait(10_000)
  expect(isPresent(1, 'chat1-2')).toBe(true)
})

test('each second of an order passes once, whatever is lost or said twice, and its end closes the chat', async () => {
  const { app, order } = await countingThreeMinutes()
  const before = order.secondsLeft
  await app.wait(5000)
  await reduceTime({ sn: order.sn, hour_second: 5 })
  await app.wait(4000)
  expect(order.secondsLeft).toBe(before - 10)
  app.reply('/reduceTime', 'offline')
  await app.wait(5000)
  expect(app.text()).toContain('网络已断开')
  app.reply('/reduceTime', unheard(reduceTime))
  await app.wait(5000)
  app.reply('/reduceTime', 'normal')
  await app.wait(5000)
  expect(order.secondsLeft).toBe(before - 25)
  // Nor does the app count what passed without a line.
  expect(Math.max(...app.requests('/reduceTime').map(({ fields }) => Number(fields.hour_second)))).toBe(5)
  await app.wait(order.secondsLeft * 1000)
  expect([app.toast(), order.secondsLeft]).toEqual(['剩余时间已到', 0])
  await app.wait(700)
  expect(app.route()).not.toBe(CHAT)
})

test('a paid renewal counts down next', async () => {
  const { app, order } = await countingThreeMinutes()
  memberById(1)!.coins = 100_000
  for (const text of ['立即续费', '已阅', '立即下单', 'Quarni币支付', '立即付款']) await app.tap(text)
  await typePin(app)
  await app.wait(195_000)
  await app.hide()
  const renewal = consultations()[0]!
  expect([app.route(), order.secondsLeft, renewal.seconds - renewal.secondsLeft]).toEqual([CHAT, 0, 10])
})

test('who can buy no more of an hour that runs out is not told to', async () => {
  const app = await chat('C2C2')
  const booked = { sn: seededSn(302), title: '预约的一小时', type: 1, hour_second: 180, subscribe_id: 0 }
  app.reply('/getMyOrderAll', { code: 1, data: [booked], count: 1, is_yue: 1 })
  await app.hide()
  await app.hide(false)
  for (const text of ['更多', '预约的一小时', '确定']) await app.tap(text)
  expect(app.text()).toMatch(/^(?!.*(续费|延长)).*您当前的咨询时间即将结束/s)
})

test('silence and removal show at once, and only the chat of that group closes', async () => {
  const app = await chat('GROUPcircle-1')
  const owner = await peer('2')
  const other = await owner.groups.create({ name: '另一个群', members: ['1'] })
  await owner.groups.dismiss(other.groupID)
  await owner.groups.update('circle-1', { muteAllMembers: true })
  await app.wait(1000)
  expect([app.route(), app.all('[role=status]').map(one => one.textContent)]).toEqual([CHAT, ['禁言中']])
  await owner.groups.expel('circle-1', ['1'])
  await app.wait(600)
  expect([app.toast(), app.route()]).toEqual(['你被移出了群聊', '/TUIKit/TUI-Conversation/conversation/conversation'])

  await app.open(CHAT, { conversationID: '@TIM#SYSTEM' })
  await app.wait(200)
  expect(app.text()).toContain('被移出群聊：好好睡觉互助小组')
})

test("a chain's card is drawn again when somebody else joins", async () => {
  const app = await chat('GROUPcircle-1')
  const owner = await peer('2')
  const { messageList } = await owner.history('GROUPcircle-1')
  const card = messageList.filter(one => one.type === 'TIMCustomElem').find(one => one.payload.data === 'wordChain')!
  const join = [{ nickname: '一二三四五', member_id: 3, content: '到' }]
  const extension = JSON.stringify({ ...JSON.parse(card.payload.extension), join, join_count: 7 })
  await owner.modify({ ...card, payload: { ...card.payload, extension } })
  await app.wait(200)
  expect(app.text()).toMatch(/已有7人参加.*一二三四\.\.\./)
})

test('the client of a reading mentions a reader, sees who has not read it, and completes the order', async () => {
  const app = await chat('GROUPreading-94')
  expect(app.text()).toContain('第三张图所见：天快亮了')
  app.find('温书瑶的主页').dispatchEvent(new Event('pointerdown'))
  await app.wait(500)
  await app.tap('发送')
  expect(JSON.parse(app.requests('/sayGroupRecord')[0]!.fields.MsgContent!)).toEqual({ text: '@温书瑶 ', atUserList: ['103'] })
  await app.wait(200)
  await app.tap('3人未读')
  expect(app.all('[role=dialog]')[0]?.textContent).toContain('陈知远')
  await app.back()
  for (const text of ['完成订单', '确定']) await app.tap(text)
  expect(app.toast()).toBe('订单已完成')
})

const STOREFRONT = '/pages/new_counsel/consult/consult_details'
const TESTS = '/pages/NewEvaluation/tab-it/tab-it'
const ACTIVITIES = '/pages/vote/my/Activity-management/Activity-management'

test.for([
  ['发送咨询', 'GROUPcircle-1', STOREFRONT, 'isfalg=58&tab_index=3&groupID=circle-1&grType=GROUP&from_member_id=1'],
  ['发送课程', 'C2C102', STOREFRONT, 'isfalg=58&tab_index=4&groupID=102&grType=C2C&from_member_id=1'],
  ['发送活动', 'C2C102', ACTIVITIES, 'isfalg=58&groupID=102&grType=C2C&from_member_id=1'],
  ['发送测评', 'C2C102', TESTS, 'ids=89&index=0&istype=1&member_id=102&from_member_id=1'],
  ['发送测评', 'GROUPcircle-1', TESTS, 'ids=89&index=0&istype=1&member_id=circle-1&grType=GROUP&from_member_id=1'],
] as const)('%s hands on %s', async ([entry, conversationID, route, query]) => {
  const app = await chat(conversationID)
  for (const text of ['更多', entry]) await app.tap(text)
  expect([app.route(), app.query()]).toEqual([route, Object.fromEntries(new URLSearchParams(query))])
})

test.for([
  ['C2C102', CLIENT, '4'],
  ['C2C1', COUNSELLOR, '5'],
  ['GROUPcircle-1', CLIENT, '4'],
  ['GROUPcircle-1', COUNSELLOR, '5'],
] as const)('in %s the panel of %s has %s columns', async ([conversationID, as, columns]) => {
  const app = await chat(conversationID, { as })
  await app.tap('更多')
  expect(app.find('拍摄照片').parentElement?.style.getPropertyValue('--columns')).toBe(columns)
})
