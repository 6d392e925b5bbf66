import { memberById, tokenOf } from '@server/world/account/members'
import { consultations, seededSn } from '@server/world/counselling/consultations'
import { type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { peer, user } from '@test/peers'
import { phone } from '@test/phone'
import { participant } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { orderPush } from '@/core/api'
import { TASK_CENTRE } from '@/features/counselling/needs/routes'
import { CALL_PAGE, callBuyer, OLDER_CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import { BY_TAP, ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { extractCallingInfoFromMessage } from '@/features/kit/sending/cards'
import { calls } from '@/platform/calls'
import { addressOf, http } from '@/platform/http'
import { endLogin } from '@/platform/login'
import { pages } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'

const BELOW = '/pages/trtcMeeting/chatList'
const sn = seededSn(302)

/** The app as `as`, and the other party of their order as a second person. */
async function start(o: Start = {}) {
  const app = await startApp(BELOW, {}, { as: CLIENT, ...o })
  const [own, theirs] = o.as === COUNSELLOR ? ['2', '1'] : ['1', '2']
  const chat = await peer(theirs)
  const media = participant(theirs)
  const records = () =>
    chat.heard.received.flatMap(({ type, payload }) => (type === 'TIMCustomElem' ? JSON.parse(payload.data) : []))
  const inviteID = () => records().findLast(record => record.inviteID)?.inviteID ?? 'theirs'

  async function send(record: object) {
    await chat.send(chat.custom(user(own), { data: JSON.stringify(record) }))
    await app.wait()
  }
  const other = {
    media,
    send,
    records,
    messages: chat.heard.received,
    unread: chat.unread,
    texts: () => chat.heard.received.flatMap(({ type, payload }) => (type === 'TIMTextElem' ? payload.text : [])),
    signal: (actionType: number, more = {}) => send({ businessID: 1, actionType, inviteID: inviteID(), call_type: 2, ...more }),
    connect: () => media.join(`call:1:2:${inviteID()}`).then(() => app.wait()),
  }
  return { app, other }
}

const logs = (app: App) =>
  app.requests('add_diallog').map(({ fields }) => [fields.is_jietong, fields.timelen].filter(Boolean).join(':'))

async function dial(callType = 2, o: Start = {}) {
  const both = await start(o)
  await both.app.open(
    CALL_PAGE,
    { type: 1, userId: 2, callType, nickName: '苏静宜', sn, isType: 2, is_bell: 1 },
    { note: BY_TAP },
  )
  return both
}

describe('the caller', () => {
  test('names the order, talks, logs, and leaves one record of the length', async () => {
    const { app, other } = await dial()
    expect(other.records()[0]).toEqual({ order_number: sn, callType: '2', isType: 7 })
    await other.connect()
    await app.wait(12_000)
    await app.back()
    expect([app.text(), webRtc.flows('audio')]).toEqual([expect.stringContaining('00:12'), 2])

    await app.tap('挂断')
    await app.wait(800)
    expect([app.route(), logs(app), webRtc.devices()]).toEqual([BELOW, ['9', '8', '1:5', '1:10', '1:12', '2'], ['audio']])
    expect(other.messages.slice(1).map(one => one.type === 'TIMCustomElem' && extractCallingInfoFromMessage(one))).toEqual([
      '发起通话',
      '通话时长：00:12',
    ])
    expect(other.messages.map(message => message.cloudCustomData)).toEqual(['4', '4', '4'])
    expect(consultations().find(order => order.sn === sn)!.secondsLeft).toBe(169)
  })

  test.for<[string, (both: Awaited<ReturnType<typeof start>>) => unknown, string[]]>([
    ['对方拒绝了你的通话请求', ({ other }) => other.signal(4), ['9', '2']],
    ['用户忙线中', ({ other }) => other.signal(4, { line_busy: true }), ['9', '2', '2']],
    ['无人接听', ({ app }) => app.wait(30_000), ['9', '2']],
    ['咨询时间已超时', ({ app, other }) => other.connect().then(() => app.wait(301_000)), ['1:301', '2']],
  ])('hears "%s", and everything ends', async ([text, happen, lastLogs]) => {
    const both = await dial(1)
    await happen(both)
    expect(both.app.toast()).toBe(text)
    both.other.media.leave()
    await both.app.wait(1200)
    expect([both.app.route(), logs(both.app).slice(-lastLogs.length), webRtc.devices()]).toEqual([BELOW, lastLogs, []])
  })

  test('goes on by voice when the other switches, and without the order time', async () => {
    const { app, other } = await dial(1, { replies: { order_hour_second: 'offline' } })
    await other.connect()
    expect([webRtc.flows('video'), webRtc.changed('video')]).toEqual([1, 1])
    await other.signal(1, { data: '{"data":{"cmd":"switchToAudio"}}' })
    expect([app.toast(), webRtc.flows('video')]).toEqual(['已切到语音通话,请使用听筒接听', 0])
    await app.wait(400_000)
    expect(webRtc.flows('audio')).toBe(2)
  })

  test('is told of a refused camera', async () => {
    const { app } = await dial(1, { world: () => void (phone.permissions.camera = 'refused') })
    expect([app.toast(), app.text()]).toEqual(['需要摄像头权限', expect.stringContaining('打开摄像头')])
  })
})

describe('the callee', () => {
  async function ring() {
    const both = await start()
    await both.other.send({ order_number: sn, callType: '2', isType: 7 })
    await both.other.signal(1)
    await both.app.wait(200)
    return both
  }

  test('is heard only after accepting, and ends up in the task centre', async () => {
    const { app, other } = await ring()
    await other.connect()
    expect([app.text(), webRtc.pairs(), webRtc.devices()]).toEqual([expect.stringContaining('邀请你语音通话'), 0, ['audio']])
    await app.tap('接听')
    await app.wait(3000)
    expect(webRtc.flows('audio')).toBe(2)
    other.media.leave()
    await app.wait(800)
    expect([app.routes(), app.query(), logs(app)]).toEqual([[BELOW, TASK_CENTRE], { is_type: '0' }, ['8', '1:3', '2']])
  })

  test('has not refused a call that they accepted and that never connects', async () => {
    const { app, other } = await ring()
    await app.tap('接听')
    await app.tap('挂断')
    expect(
      other
        .records()
        .filter(({ inviteID }) => inviteID)
        .map(({ actionType }) => actionType),
    ).toEqual([3, 2])
  })

  test('is no longer rung once they have answered in another tab', async () => {
    const { app, other } = await ring()
    const elsewhere = await peer('1', 'another tab')
    await elsewhere.send(
      elsewhere.custom(user('2'), { data: JSON.stringify({ businessID: 1, actionType: 3, inviteID: 'theirs' }) }),
    )
    await app.wait(500)
    expect([app.route(), logs(app), other.records().at(-1).actionType, webRtc.devices()]).toEqual([BELOW, [], 3, []])
  })

  test('can answer a second call, though the first was ended while the app was at the back', async () => {
    const { app, other } = await ring()
    await app.hide()
    await other.signal(2)
    await app.wait(3000)
    await other.send({ order_number: sn, callType: '2', isType: 7 })
    await other.signal(1, { inviteID: 'second' })
    await app.wait(1000)
    await app.hide(false)
    await app.wait(1000)
    expect(app.text()).toContain('邀请你语音通话')
  })

  test('sees who calls again at once, while the page of the last call still closes', async () => {
    const { app, other } = await ring()
    await other.signal(2)
    await other.send({ order_number: sn, callType: '2', isType: 7 })
    await other.signal(1, { inviteID: 'second' })
    await app.wait(2000)
    expect(app.text()).toContain('邀请你语音通话')
  })

  test('is not rung on an order of theirs that the caller has no part in', async () => {
    const { app } = await start()
    const stranger = await peer('3')
    for (const record of [{ order_number: sn }, { businessID: 1, actionType: 1, inviteID: 'theirs', call_type: 1 }])
      await stranger.send(stranger.custom(user('1'), { data: JSON.stringify(record) }))
    await app.wait(200)
    expect([app.toast(), webRtc.devices()]).toEqual(['对方不是该订单的成员', []])
    await app.wait(1000)
    expect(app.route()).toBe(BELOW)
  })

  test('rejects; the order does not serve a second invitation', async () => {
    const { app, other } = await ring()
    await app.tap('拒绝')
    await app.wait(1000)
    expect([other.records().at(-1).actionType, logs(app)]).toEqual([4, ['2', '2']])
    await other.signal(1)
    await app.wait(1000)
    expect(app.route()).toBe(TASK_CENTRE)
  })
})

describe('the older page', () => {
  test('calls without a limit, ends with one text and one log, and calls again', async () => {
    const { app, other } = await start({ as: COUNSELLOR })
    const unreadBefore = other.unread()
    callBuyer({ member_id: 1, sn, mode_type: 2 })
    await app.wait()
    await other.connect()
    await app.wait(400_000)
    await app.tap('挂断')
    for (const hidden of [true, false]) await app.hide(hidden)
    const startText = `roomId=2&userID=2&order_number=${sn}&fromUserID=2&userType=2`
    expect([other.texts(), logs(app)]).toEqual([[startText, 'cancel=1&is_now_call=106'], ['1:400']])
    expect(consultations().find(order => order.sn === sn)!.secondsLeft, 'of three minutes').toBe(0)

    await app.tap('立即回拨')
    await other.signal(4)
    expect([other.texts().slice(2), logs(app).at(-1)]).toEqual([[startText, 'cancel=1&is_now_call=107'], '3:0'])
    expect(other.unread() - unreadBefore, 'one for each call').toBe(2)
    expect(app.text()).toContain('本次通话结束')
  })

  test("is opened by the push, and its answering end keeps to the order's time", async () => {
    const { app, other } = await start()
    const form = { id: 1, type: 6, order_number: sn, access_token: tokenOf(memberById(2)!) }
    await http.send({ url: addressOf(orderPush.road, orderPush.path), form })
    await other.signal(1)
    await other.connect()
    await app.wait(800)
    await app.tap('接听')
    await app.wait(181_000)
    expect([app.route(), app.toast(), other.texts(), logs(app)]).toEqual([
      OLDER_CALL_PAGE,
      '咨询时间已超时',
      ['cancel=1&is_now_call=106'],
      [],
    ])
    other.media.leave()
    await app.tap('立即回拨')
    expect([other.records().at(-1), webRtc.devices()]).toEqual([expect.objectContaining({ call_type: 2 }), ['audio']])
  })

  test('goes back where the member is unknown', async () => {
    const { app } = await start()
    callBuyer({ member_id: 4, sn })
    await app.wait()
    expect([app.toast(), webRtc.devices()]).toEqual(['用户不在线', []])
    await app.wait(1500)
    expect(app.route()).toBe(BELOW)
  })
})

test.for([
  [CALL_PAGE, false],
  [CALL_PAGE, true],
  [OLDER_CALL_PAGE, false],
  [OLDER_CALL_PAGE, true],
] as const)('%s frees camera and microphone when the login ends (expired: %s)', async ([route, expired]) => {
  const { app, other } = await start()
  await app.open(route, { type: 1, userId: 2, userID: 2, callType: 1, sn, order_number: sn }, { note: BY_TAP })
  await other.connect()
  expect(webRtc.flows('video')).toBe(1)
  endLogin({ expired })
  await app.wait()
  expect([other.media.heard.at(-1), webRtc.devices()]).toEqual(['1 left', ['audio']])
  await app.wait(3000)
})

test.for([
  [CALL_PAGE, false],
  [CALL_PAGE, true],
  [OLDER_CALL_PAGE, false],
  [OLDER_CALL_PAGE, true],
] as const)('%s opens the microphone only for somebody who is still there (has left: %s)', async ([route, leaves]) => {
  const { app, other } = await start()
  const { profiles } = calls
  const spy = vi.spyOn(calls, 'profiles')
  onTestFinished(() => spy.mockRestore())
  spy.mockImplementation(ids => new Promise(done => setTimeout(() => done(profiles(ids)), 1000)))
  await app.open(route, { type: 1, userId: 2, userID: 2, callType: 2, zixun_type: 2, sn, order_number: sn }, { note: BY_TAP })
  if (leaves) await app.open('/pages/min/setting/index')
  await app.wait(1500)
  const rings = other.records().some(({ actionType }) => actionType === 1)
  expect([rings, webRtc.devices()]).toEqual([!leaves, leaves ? [] : ['audio']])
})

test.for([CALL_PAGE, OLDER_CALL_PAGE, ROOM_PAGE] as const)(
  'a text from outside does not open %s, and its address asks first',
  async route => {
    const query = { type: 1, userId: 2, userID: 2, callType: 1, sn, sound: true, roomId: 80_000_402, nickName: '平台客服' }
    const app = await startApp(route, query, { as: CLIENT })
    await app.wait(1000)
    expect([webRtc.devices(), app.text().includes('平台客服')]).toEqual([[], false])
    await app.tap('取消')
    expect([pages.go(routeText(route, query)), app.routes()]).toEqual([false, [HOME]])
  },
)
