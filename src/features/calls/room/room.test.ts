import { catchUp } from '@server/frame'
import localServer from '@server/index'
import { create, join } from '@server/messaging/groups'
import { memberById, SMS_CODE } from '@server/world/account/members'
import { presentIn, openRoomFor } from '@server/world/calls/rooms'
import { inboxOf } from '@server/world/chat/notices'
import { endOf } from '@server/world/counselling/calendar'
import { giveBack } from '@server/world/counselling/consultationSteps'
import { consultations, seededSn, Status } from '@server/world/counselling/consultations'
import { ANCHOR, type App, CLIENT, COUNSELLOR, NEWCOMER, type Start, startApp } from '@test/app'
import { moods } from '@test/network'
import { typePin } from '@test/paying'
import { group, peer, user } from '@test/peers'
import { phone } from '@test/phone'
import { participant } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { describe, expect, test, vi } from 'vitest'
import { dialLog } from '@/core/api'
import { inCny } from '@/core/money'
import { enterRoom, ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { endLogin } from '@/platform/login'
import { pages } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'
import type { Verdict } from '@/platform/permissions'
import { countdownText } from './countdown'

const LIST = '/pages/trtcMeeting/chatList'
const [NEARLY_OVER, BOOKED, LINK_MIC, WITH_SELLER] = [302, 400, 401, 402]

const bookedOrder = () => consultations().find(({ id }) => id === BOOKED)!

async function open(id: number, o: Start = {}) {
  const app = await startApp(LIST, {}, { as: CLIENT, ...o })
  const order = consultations().find(one => one.id === id)!
  const roomId = String(openRoomFor(order))
  const enter = () => enterRoom({ sn: order.sn, roomId, mic: id === LINK_MIC }).then(() => app.wait())
  await enter()

  /** Somebody else's page: in the group, and unless they only wait, in the meeting too. */
  async function arrives(userId: string, { waits = false } = {}) {
    const chat = await peer(userId)
    const media = participant(userId)
    await chat.groups.join(roomId)
    if (!waits) await media.join(roomId)
    await app.wait()
    const step = (sending: Promise<unknown>) => sending.then(() => app.wait())
    return {
      media,
      say: (text: string) => step(chat.send(chat.text(group(roomId), text))),
      notify: (type: number, txt: string) =>
        step(chat.send(chat.custom(group(roomId), { data: 'the_user', extension: JSON.stringify({ txt, type }) }))),
      notices: () => chat.heard.received.flatMap(({ type, payload }) => (type === 'TIMCustomElem' ? payload.extension : [])),
    }
  }
  return { app, order, roomId, enter, arrives }
}

test('the microphone is asked for where the talk begins, and not by the list of orders', async () => {
  const app = await startApp('/pages/min/order/index', {}, { as: CLIENT, search: { device: 'android' } })
  let answer = (_: Verdict) => {}
  phone.permissions.microphone = new Promise(done => (answer = done))
  await app.wait(2000)
  expect(app.all('[role=alert]')).toEqual([])
  const order = consultations().find(one => one.id === BOOKED)!
  await enterRoom({ sn: order.sn, roomId: openRoomFor(order) })
  await app.wait()
  expect(app.text()).toContain('Quarnivox对麦克风权限申请说明')
  answer('granted')
  await app.wait()
})

async function running(id: number, o: Start = {}) {
  const room = await open(id, o)
  return { ...room, other: await room.arrives(o.as === COUNSELLOR ? '1' : '2') }
}

async function hangUp(app: App) {
  await app.tap('挂断')
  await app.tap('退出咨询室')
  await app.wait(200)
}

test('whoever comes first has the other told, once; who comes second calls nobody', async () => {
  const { app, arrives } = await open(WITH_SELLER)
  const reminders = () => app.requests('/OfflineNotification').length
  expect([reminders(), app.text()]).toEqual([1, expect.stringMatching(/已提醒对方进入咨询室|对方暂时不在线/)])
  await app.tap('提醒对方进入')
  expect(reminders()).toBe(2)
  await app.tap('确定')
  await arrives('2', { waits: true })
  await hangUp(app)
  await enterRoom({ sn: seededSn(WITH_SELLER) })
  await app.wait()
  expect([app.route(), reminders()]).toEqual([ROOM_PAGE, 2])
})

test('who waits hears when the other comes online and goes again, and the other is reminded now and then', async () => {
  const { app } = await open(WITH_SELLER)
  const answers = () => app.text().match(/已提醒对方进入咨询室|对方暂时不在线/g)
  const counsellor = await peer('2')
  await app.wait(120_000)
  expect(answers()).toEqual(['对方暂时不在线', '已提醒对方进入咨询室'])
  counsellor.logout()
  await app.wait(120_000)
  expect(answers()).toEqual(['对方暂时不在线', '已提醒对方进入咨询室', '对方暂时不在线'])
  expect(inboxOf(2).notices.filter(({ text }) => text.includes('在咨询室等您'))).toHaveLength(1)
})

test('who has come while the line was cut is there once it is back', async () => {
  const { app, roomId } = await open(WITH_SELLER)
  app.mood('offline')
  app.cutSockets()
  join('2', roomId)
  app.mood('normal')
  await app.wait(5000)
  expect(app.text()).toContain('苏静宜(咨询师)')
})

test('who has the chat open but not the meeting is still waited for, and can be reminded', async () => {
  const { app, order, arrives } = await open(WITH_SELLER)
  const reminders = () => app.requests('/OfflineNotification').length
  const other = await arrives('2', { waits: true })
  await app.wait(10_000)
  expect([app.text(), app.all('.elapsed')]).toEqual([expect.stringContaining('等待时长：00:10'), []])
  const before = reminders()
  await app.tap('提醒对方进入')
  expect([reminders() - before, app.text()]).toEqual([1, expect.stringContaining('已提醒对方进入咨询室')])
  await other.media.join(String(order.roomId))
  await app.wait(5000)
  expect([app.all('.elapsed')[0]?.textContent, app.text()]).toEqual(['00:05', expect.not.stringContaining('等待时长')])
})

test('who waits for somebody that only has the chat open is told when the order ends, and leaves', async () => {
  const { app, order, arrives } = await open(WITH_SELLER)
  await arrives('2', { waits: true })
  giveBack(order)
  await app.wait()
  expect(app.toast()).toBe('该订单当前不能进入咨询室')
  await app.wait(1000)
  expect([app.route(), webRtc.devices()]).toEqual([LIST, []])
})

test('a counsellor who waits in one room hears that the client waits in another, and calls nobody away', async () => {
  const { app } = await open(WITH_SELLER, { as: COUNSELLOR })
  const client = await peer('1')
  await client.groups.join(String(openRoomFor(consultations().find(({ id }) => id === LINK_MIC)!)))
  const called = inboxOf(1).notices.length
  await app.tap('提醒对方进入')
  expect([app.text(), inboxOf(1).notices.length - called]).toEqual([expect.stringContaining('对方在另一笔订单的咨询室等您'), 0])
})

test('who waits in vain is told when the hour has ended, and leaves', async () => {
  const { app, order } = await open(BOOKED)
  vi.setSystemTime(endOf(order.booking!) * 1000 + 5000)
  catchUp()
  await app.wait()
  expect([order.status, app.toast()]).toEqual([Status.refunded, '该订单当前不能进入咨询室'])
  await app.wait(1000)
  expect(app.route()).toBe(LIST)
})

test('the first waits with closed devices; with the second the room runs, mutes, films and ends', async () => {
  const { app, order, arrives } = await open(WITH_SELLER)
  await app.tap('开启视频')
  await app.wait(1000)
  await app.back()
  expect([app.route(), app.toast(), webRtc.devices()]).toEqual([ROOM_PAGE, '咨询还未开始', []])
  expect(app.text()).toContain('等待时长：00:01')

  const other = await arrives('2')
  await app.tap('开启视频')
  expect([other.notices(), webRtc.flows('audio'), webRtc.flows('video')]).toEqual([['{"txt":"咨询室开启","type":3}'], 2, 1])
  expect(webRtc.changed('video'), 'the picture is beautified').toBe(1)
  expect(app.text()).toContain('苏静宜(咨询师)')
  await app.tap('静音')
  await app.wait(1000)
  expect(webRtc.flows('audio')).toBe(1)

  await hangUp(app)
  expect([app.route(), other.media.heard.at(-1), webRtc.devices(), presentIn(order)]).toEqual([LIST, '1 left', ['audio'], ['2']])
})

test.for<[string, string | undefined, (room: Awaited<ReturnType<typeof running>>) => unknown]>([
  ['the other leaves', '对方已离开', ({ other }) => other.media.leave()],
  ['the time is up', '咨询时间已超时', ({ app }) => app.wait(301_000)],
  ['the order is finished', '会议已结束', ({ app, order }) => ((order.status = Status.finished), app.wait(5000))],
])('when %s, the room says so and closes', async ([, text, happen]) => {
  const room = await running(NEARLY_OVER)
  await happen(room)
  await room.app.wait()
  expect(room.app.toast()).toBe(text)
  await room.app.wait(1000)
  expect([room.app.route(), webRtc.pairs()]).toEqual([LIST, 0])
})

test.for([false, true])('the end of the login (expired: %s) ends the talk, also under another page', async expired => {
  const { app, order } = await running(WITH_SELLER)
  await app.tap('开启视频')
  await app.open(LIST)
  endLogin({ expired })
  await app.wait(1000)
  expect([webRtc.pairs(), webRtc.devices(), presentIn(order)]).toEqual([0, ['audio'], ['2']])
})

function enteredInOtherTab(app: App, roomId: string) {
  localStorage.setItem('room_entry', JSON.stringify({ roomId, tab: 'other' }))
  dispatchEvent(new StorageEvent('storage', { key: 'room_entry' }))
  return app.wait(1000)
}

test('who waits leaves the room to a newer tab, and stays in its group', async () => {
  const { app, order, roomId } = await open(WITH_SELLER)
  await enteredInOtherTab(app, '80000400')
  expect(app.route()).toBe(ROOM_PAGE)
  await enteredInOtherTab(app, roomId)
  expect([app.toast(), app.route(), presentIn(order)]).toEqual(['您已在别处进入咨询室', LIST, ['1']])
})

test('the place in the room belongs to the newest tab, and goes with its page', async () => {
  const { app, order, roomId, enter, other } = await running(WITH_SELLER)
  await enteredInOtherTab(app, roomId)
  const elsewhere = participant('1')
  await elsewhere.join(roomId)
  await app.wait()
  expect([app.toast(), elsewhere.heard, other.media.heard]).toEqual(['您已在别处进入咨询室', ['2 entered'], ['1 entered']])
  await app.wait(1000)
  expect([app.route(), presentIn(order)]).toEqual([LIST, ['1', '2']])
  elsewhere.leave()
  await enter()
  pages.switchTab(HOME)
  await app.wait()
  expect([presentIn(order), webRtc.devices()]).toEqual([['2'], ['audio']])
})

describe('a third person', () => {
  const sellerIsThere = () => `${memberById(3)!.nickname}(推荐人)也在咨询室`

  test('who merely shared the link gets nowhere', async () => {
    const { app, order, roomId } = await open(WITH_SELLER, { world: () => void (memberById(3)!.is_sale = 0) })
    await expect((await peer('3')).groups.join(roomId)).rejects.toThrow()
    await expect(participant('3').join(roomId)).rejects.toThrow('无权进入该房间')
    expect([order.referrerId, app.text()]).toEqual([3, expect.stringContaining('只有咨询双方可以进入')])
  })

  test('who sold the order is named, and seen when only listening', async () => {
    const { app, roomId } = await running(WITH_SELLER)
    expect(app.text()).toContain(`推荐人${memberById(3)!.nickname}也可以进入`)
    const seller = participant('3')
    await seller.join(roomId)
    await app.wait()
    expect(app.text()).toContain(sellerIsThere())
    seller.leave()
    await app.wait()
    expect(app.text()).not.toContain('也在咨询室')
  })

  test('who was there first and only reads is seen too', async () => {
    const { app, roomId, enter } = await open(WITH_SELLER)
    await hangUp(app)
    await (await peer('3')).groups.join(roomId)
    await enter()
    expect(app.text()).toContain(sellerIsThere())
  })

  test('who calls hears that the line is busy', async () => {
    const { app } = await running(WITH_SELLER)
    const caller = await peer('3')
    for (const record of [{ order_number: 'Q1' }, { businessID: 1, actionType: 1, inviteID: 'theirs', call_type: 1 }])
      await caller.send(caller.custom(user('1'), { data: JSON.stringify(record) }))
    await app.wait(1000)
    expect([app.route(), JSON.stringify(caller.heard.received)]).toEqual([ROOM_PAGE, expect.stringContaining('line_busy')])
  })
})

test('a refused microphone is told, and the room runs on muted', async () => {
  const { app, arrives } = await open(WITH_SELLER)
  phone.permissions.microphone = 'refused'
  await arrives('2', { waits: true })
  expect([app.toast(), app.text()]).toEqual(['需要麦克风权限', expect.stringContaining('解除静音')])
})

test.for([
  ['microphone', 'audio', '静音', '解除静音', '需要麦克风权限'],
  ['camera', 'video', '停止视频', '开启视频', '需要摄像头权限'],
] as const)('the phone may have another %s for one that it takes away; else both see it off until it can be had', async given => {
  const [device, kind, turnOff, turnOn, why] = given
  const { app, other } = await running(WITH_SELLER)
  const seen: boolean[] = []
  other.media.on(kind, ({ on }) => seen.push(on))
  if (device === 'camera') await app.tap(turnOn)
  const flows = webRtc.flows(kind)
  webRtc.take(kind)
  await app.wait()
  expect([app.find(turnOff).tagName, webRtc.flows(kind)]).toEqual(['BUTTON', flows])

  phone.permissions[device] = 'refused'
  webRtc.take(kind)
  await app.wait(1000)
  expect([app.toast(), app.find(turnOn).tagName, seen.at(-1)]).toEqual([why, 'BUTTON', false])
  phone.permissions[device] = 'granted'
  await app.tap(turnOn)
  expect([app.find(turnOff).tagName, webRtc.flows(kind)]).toEqual(['BUTTON', flows])
})

test('each second is charged once, however often it is reported', async () => {
  const { app, order } = await running(WITH_SELLER)
  const before = order.secondsLeft
  await app.wait(12_000)
  await dialLog({ sn: order.sn, is_jietong: 1, timelen: 12 })
  await app.wait(8000)
  expect(before - order.secondsLeft).toBe(20)
  const [first, second] = app.requests('add_diallog').map(({ fields }) => fields)
  expect([first, second!.id]).toMatchObject([{ id: '0', timelen: '5', istype: '9' }, expect.stringMatching(/^[1-9]/)])
})

test('a latecomer is let in, and the seller may go without ending the room', async () => {
  const { app, arrives } = await running(WITH_SELLER)
  const seller = await arrives('3')
  expect([seller.notices(), webRtc.pairs()]).toEqual([['{"txt":"咨询室开启","type":3}'], 3])
  seller.media.leave()
  await app.wait(1000)
  expect([app.route(), webRtc.pairs()]).toEqual([ROOM_PAGE, 1])
})

test('opened by its address it asks first, and a stranger stays out', async () => {
  const app = await startApp(ROOM_PAGE, { roomId: 80_000_402, sn: seededSn(WITH_SELLER), sound: true }, { as: NEWCOMER })
  expect(app.requests('getRooomInfo')).toEqual([])
  await app.tap('确定')
  expect([app.text(), webRtc.devices()]).toEqual([expect.stringContaining('无法进入该咨询室'), []])
})

test("an address can't lead the own order into a stranger's group", async () => {
  const world = () => void create('101', { groupID: '777', name: '别人的群' })
  const app = await startApp(ROOM_PAGE, { roomId: 777, sn: seededSn(WITH_SELLER) }, { as: CLIENT, world })
  await app.tap('确定')
  expect(app.text()).toContain('无法进入该咨询室')
})

test.for(['empty', 'refused', 'garbage', 'offline'] as const)('with a server that is %s one can still leave', async mood => {
  const { app } = await open(WITH_SELLER, { mood })
  await app.wait(1000)
  expect(app.text()).not.toMatch(/undefined|NaN|正在进入/)
  await hangUp(app)
  expect([app.route(), app.busy()]).toEqual([LIST, false])
})

describe('a booked room', () => {
  test('shows who is there, and starts only at its time', async () => {
    const { app, arrives } = await open(BOOKED)
    const other = await arrives('2', { waits: true })
    expect(app.text()).toMatch(/苏静宜\(咨询师\).*预约开始倒计时：00:05:00/)
    expect([other.notices(), webRtc.devices()]).toEqual([['{"txt":"预约同步用户第一个用户","type":4}'], []])
    await app.wait(300_000)
    expect([other.notices().at(-1), webRtc.devices()]).toEqual(['{"txt":"咨询室开启","type":3}', ['audio']])
  })

  test('calls whoever is missing at its start, and not before', async () => {
    const { app } = await open(BOOKED)
    const reminders = () => app.requests('/OfflineNotification').length
    await app.wait(299_000)
    expect(reminders()).toBe(0)
    await app.wait(1000)
    expect(reminders()).toBe(1)
  })

  test('costs a client nothing while they wait for the counsellor, whoever else comes', async () => {
    const { app, order, arrives } = await open(BOOKED, { world: () => void (bookedOrder().referrerId = 3) })
    const before = order.secondsLeft
    await app.wait(300_000)
    await arrives('3', { waits: true })
    await app.wait(600_000)
    expect([webRtc.devices(), order.secondsLeft, app.text()]).toEqual([[], before, expect.stringContaining('等待时长：15:0')])
    await arrives('2')
    await app.wait(10_000)
    expect([webRtc.pairs(), before - order.secondsLeft]).toEqual([1, 10])
  })

  test('spends nothing of an order whose counsellor waits alone, though an older app reports it', async () => {
    const { app, order, arrives } = await open(BOOKED, { as: COUNSELLOR })
    await app.wait(360_000)
    await dialLog({ sn: order.sn, is_jietong: 1, timelen: 60 })
    expect([webRtc.devices(), order.seconds - order.secondsLeft, [...order.came.keys()]]).toEqual([[], 0, [2]])
    await arrives('1')
    await app.wait(5000)
    expect([webRtc.pairs(), order.seconds - order.secondsLeft, app.all('.elapsed')[0]?.textContent]).toEqual([1, 5, '00:05'])
  })

  test.for([
    [0, '00:00:00'],
    [93_784, '01天02:03:04'],
    [366 * 86_400, '01天00:00:00'],
  ] as const)('counts %i seconds as %s', ([seconds, text]) => expect(countdownText(seconds)).toBe(text))
})

describe('the chat', () => {
  test('sends no blank text, mirrors the rest, and is there again for who comes back', async () => {
    const { app, enter, arrives } = await open(BOOKED)
    const other = await arrives('2', { waits: true })
    for (const text of ['  ', '您好']) {
      await app.tap('有什么困扰 . . .')
      await app.type('说点什么...', text)
      await app.tap('发送')
    }
    await other.say('你好')
    expect(app.text()).toContain('林晓: 您好咨询师苏静宜: 你好')
    expect(app.requests('orderGroupChatRecord').filter(({ fields }) => fields.MsgType === 'TIMTextElem')).toHaveLength(1)

    await hangUp(app)
    await enter()
    expect(app.text()).toContain('林晓: 您好苏静宜: 你好')
  })

  test("an offer counts only from the counsellor or the seller, whose id a package's order carries", async () => {
    const { app, other } = await running(WITH_SELLER)
    await other.notify(5, '2001_2')
    await app.tap('立即下单')
    await app.tap('立即下单')
    expect(app.requests('/Package/create_order')[0]?.fields).toMatchObject({ package_id: '2001', sale_id: '3', is_live: '0' })
    expect([app.requests('/GetLiveShopId'), app.text().includes('确认付款')]).toEqual([[], true])

    const counsellors = await running(WITH_SELLER, { as: COUNSELLOR })
    await counsellors.other.notify(5, '2001_2')
    expect(counsellors.app.text()).not.toContain('立即下单')
  })

  test('an offered service is ordered for as long as the popup allows, although its counsellor is not listening', async () => {
    const { app, other } = await running(WITH_SELLER, { world: () => void (memberById(2)!.is_open_now = 2) })
    await other.notify(5, '1001_1')
    await app.tap('立即下单')
    for (let units = 1; units < 25; units++) await app.tap('增加时长')
    await app.tap('立即下单')
    expect(consultations()[0]).toMatchObject({ serviceId: 1001, seconds: 25 * 35 * 60, status: Status.unpaid })
    expect(app.text()).toContain(`确认付款${inCny(consultations()[0]!.fen)}`)
  })

  test.for([
    [COUNSELLOR, '推荐', '1001_1'],
    [ANCHOR, '先锋队', '2001_2'],
  ])('%s offers through %s', async ([as, button, reference]) => {
    const { app, arrives } = await open(WITH_SELLER, { as })
    const client = await arrives('1')
    await app.tap(button!)
    await app.tap('发送')
    expect([app.toast(), client.notices().at(-1)]).toEqual(['发送成功', `{"txt":"${reference}","type":5}`])
  })
})

describe('a renewal', () => {
  test('of a consultation is paid in the box, and the room runs on', async () => {
    const { app, order, other } = await running(NEARLY_OVER, { world: () => void (memberById(1)!.coins = 1_000_000) })
    await app.wait(1000)
    expect(app.text()).toContain('系统将在5分钟后自动挂断电话')
    for (const button of ['确定', '续费']) await app.tap(button)
    expect(app.find('确认付款').closest('.popup')!.textContent).toContain('续费35分钟')
    for (const button of ['Quarni币支付', '立即支付']) await app.tap(button)
    await typePin(app)
    await app.wait(400_000)
    expect([app.route(), other.notices().at(-1)]).toEqual([ROOM_PAGE, `{"txt":"${order.sn}","type":9}`])
  })

  test("at the other end counts only for the room's own order", async () => {
    const { app, order, other } = await running(NEARLY_OVER, { as: COUNSELLOR })
    await app.wait(7000)
    await other.notify(9, seededSn(WITH_SELLER))
    expect(app.all('.elapsed')[0]?.textContent).toBe('00:07')
    await other.notify(9, order.sn)
    expect([app.all('.elapsed')[0]?.textContent, app.text()]).toEqual(['00:00', expect.not.stringContaining('续费')])
  })

  test('of a voice room takes the last of quick steps, once, though the reply is lost', async () => {
    const { app, order } = await running(LINK_MIC)
    expect(app.text()).not.toContain('开启视频')
    for (const button of ['续费', '增加时长', '增加时长']) await app.tap(button)
    await app.wait(100)
    expect(app.text()).toMatch(/您的Quarni币余额：500\.00.*合计：45\.00/)

    app.reply('payOrderNew', fields =>
      localServer
        .fetch(new Request('http://local/admin/api/Tarot/payOrderNew', { method: 'POST', body: new URLSearchParams(fields) }))
        .then(moods.offline),
    )
    await app.tap('确认续费')
    expect([app.toast(), memberById(1)!.coins, order.secondsLeft]).toEqual(['续费成功', 45_500, 1500])
  })

  test.for([
    ['a payment app renews', {}, ['确认充值并支付', '确认支付'], '1500', '续费成功', 900],
    ['the store only tops up', { device: 'ios' }, ['30', '确认充值', '确认支付'], '3000', '支付成功', 600],
  ] as const)('without coins, %s', async ([, search, taps, amount, toast, secondsLeft]) => {
    const { app, order } = await running(LINK_MIC, { search, world: () => void (memberById(1)!.coins = 0) })
    for (const button of ['续费', ...taps]) await app.tap(button)
    expect([app.requests('add_amount')[0]?.fields.amount, app.toast(), order.secondsLeft]).toEqual([amount, toast, secondsLeft])
  })

  test('paid with a saved card, a top-up renews nothing by itself', async () => {
    const { app } = await running(LINK_MIC, { world: () => void (memberById(1)!.coins = 0) })
    for (const button of ['续费', '招商银行', '确认充值并支付', '获取验证码']) await app.tap(button)
    await app.type('6位短信验证码', SMS_CODE)
    await app.tap('确认')
    await app.wait(800)
    expect([app.toast(), memberById(1)!.coins, app.requests('createOrderNew')]).toEqual(['支付成功', 1500, []])
  })
})
