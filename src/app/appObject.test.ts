import { custom, say } from '@server/messaging/chats'
import { pushTo } from '@server/messaging/pushes'
import { memberById } from '@server/world/account/members'
import { type App, CLIENT, showPart, type Start, startApp } from '@test/app'
import { peer, user } from '@test/peers'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import { ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { calls } from '@/platform/calls'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { feedback, toast } from '@/platform/feedback'
import { im } from '@/platform/im'
import { launch } from '@/platform/launch'
import { miniPlayer } from '@/platform/media'
import { HOME, LOGIN } from '@/platform/pageTable'
import { encrypt } from '@/platform/routes'
import { stack } from '@/platform/stack'
import { hasToken, storage } from '@/platform/storage'

const STAGE = '/pages/customer_service/abc/abc'
const BLOCK_LIST = '/pages/min/shield/shield'
const CHAT = '/TUIKit/TUI-Chat/chat'
const COURSE = '/pages/course/courseDetail/index'
const NEED = '/pages/Questionnaire/RequirementRecommendation/RequirementRecommendation'

async function start(o: Start = { as: CLIENT }) {
  const app = await showPart(() => '', o)
  return app
}
const opened = (app: App) => app.routes().slice(1)

describe('launch', () => {
  test.for([
    ['push', `x#${BLOCK_LIST}?a=1#2`, CLIENT, BLOCK_LIST, { a: '1#2' }],
    ['spotlight', BLOCK_LIST, CLIENT, BLOCK_LIST, {}],
    ['miniProgram', `x#${BLOCK_LIST}?a=1`, undefined, LOGIN, { pages: encrypt(`${BLOCK_LIST}?a=1`) }],
    ['shortcut', '{"startFromLauncher":"shortcut"}', undefined, LOGIN, {}],
    ['shortcut', '{"startFromLauncher":"shortcut"}', CLIENT, HOME, {}],
    ['push', 'x#', undefined, HOME, {}],
    ['browser', `x#${BLOCK_LIST}`, CLIENT, HOME, {}],
  ] as const)('by %s with %s, as %s', async ([launcher, text, as, route, query]) => {
    const app = await startApp(HOME, {}, { as, search: { launcher, arguments: text } })
    expect([app.route(), app.query()]).toEqual([route, query])
    if (route !== HOME) expect(launch.arguments().text).toBe('')
  })

  test.for([
    [CLIENT, 1, 1],
    [CLIENT, 0, 0],
    [undefined, 1, 0],
  ] as const)('as %s with is_obtain %s reports the device id %s times', async ([as, is_obtain, times]) => {
    const app = await startApp(BLOCK_LIST, {}, { as, replies: { '/ObtainPermissions': { code: 1, data: { is_obtain } } } })
    expect(app.requests('/user/online')).toHaveLength(times)
    expect(app.requests('/memberDengluLog')).toMatchObject([{ fields: { type: '1' } }])
  })

  test.for([
    [BLOCK_LIST, [BLOCK_LIST, CHAT]],
    [COURSE, [COURSE]],
  ] as const)('the return from the mini player, with %s on top', async ([route, routes]) => {
    const app = await start()
    await app.open(route)
    const video = Object.assign(document.createElement('video'), { requestPictureInPicture() {} })
    await video.play()
    await miniPlayer.start(video, CHAT)
    video.dispatchEvent(new Event('leavepictureinpicture'))
    await app.wait(100)
    expect(opened(app)).toEqual(routes)
  })

  test('going to the back hides the toast and drops the handlers of update', async () => {
    const app = await start()
    let heard = 0
    events.on('update', () => heard++)
    await toast('已保存')
    await app.hide()
    events.emit('update')
    expect([app.toast(), heard]).toEqual([undefined, 0])
  })
})

describe('messaging', () => {
  test.for([
    ['1', '您的账号在其他设备登录', LOGIN],
    [1, '您的账号在其他设备登录', LOGIN],
    ['2', undefined, STAGE],
    [undefined, undefined, STAGE],
  ])('a kick-out with ishasLogin %o', async ([ishasLogin, told, route]) => {
    const app = await start()
    storage.set('ishasLogin', ishasLogin)
    storage.set('device_id', 'another')
    await peer('1')
    await app.wait(500)
    expect([app.toast(), app.route(), hasToken()]).toEqual([told, STAGE, !told])
    await app.wait(100)
    expect([app.route(), app.text().includes('请重新登录')]).toEqual([route, !!told])
  })

  test('a login that is refused after a cut line is told', async () => {
    const app = await start()
    memberById(1)!.logins++
    app.cutSockets()
    await app.wait(600)
    expect([feedback.toast, im.userId]).toMatchObject([{ text: '登录已失效', ms: 2000, mask: true }, ''])
  })

  test('a recommended need opens at most once in three seconds, and never over a call', async () => {
    const app = await start()
    async function recommend(id: number, thenWait: number) {
      say(2, 1, { type: 'TIMCustomElem', payload: { data: 'no JSON', description: '', extension: '' } })
      say(2, 1, custom({ RecommendedIM: 2, id, title: '失眠&焦虑#1' }))
      await app.wait(thenWait)
    }
    await app.open(CALL_PAGE)
    await recommend(1, 1000)
    await app.back()
    await recommend(2, 2500)
    expect(opened(app)).toEqual([])
    await recommend(3, 2000)
    await recommend(4, 0)
    expect([opened(app), stack.at(-1)?.note.info]).toEqual([[NEED], { RecommendedIM: 2, id: 3, title: '失眠&焦虑#1' }])
  })
})

describe('push notices', () => {
  async function tapBanner(app: App) {
    await app.wait()
    document.querySelector<HTMLElement>('.push-banner')!.click()
    await app.wait()
  }

  test.for(['android', 'ios'])('on %s a tap opens the chat, unless it is open', async platform => {
    const app = await start({ as: CLIENT, search: { device: platform } })
    await app.open(CHAT, { conversationID: 'C2C1', type: 9 })
    pushTo(1, { payload: { pages: `${CHAT}?conversationID=C2C1` } })
    await tapBanner(app)
    expect(opened(app)).toEqual([CHAT])
    pushTo(1, { payload: { pages: `${CHAT}?conversationID=C2C2` } })
    await tapBanner(app)
    expect([opened(app), app.query()]).toEqual([[CHAT, CHAT], { conversationID: 'C2C2' }])
  })

  test.for([
    ['android', '来电', 0.5, 0.8, [BLOCK_LIST]],
    ['android', '', 0.9, 0.9, [BLOCK_LIST]],
    ['android', 'Quarnivox', 0.5, 0.5, []],
    ['ios', '来电', 0.5, 0.5, []],
  ] as const)('on %s, titled "%s", at volume %s', async ([platform, title, before, after, routes]) => {
    const app = await start({ as: CLIENT, search: { device: platform } })
    device.volume(before)
    onTestFinished(() => void device.volume(1))
    pushTo(1, { title, url: BLOCK_LIST })
    pushTo(2, { title, url: CHAT })
    await app.wait()
    expect([device.volume(), opened(app)]).toEqual([after, routes])
  })

  test('a call that reaches a desktop page too leaves that open, and a tap on the notice leads to it', async () => {
    const app = await start()
    await app.open('/website/index/index')
    pushTo(1, { title: '来电', url: BLOCK_LIST, payload: BLOCK_LIST })
    await app.wait()
    expect(app.route()).toBe('/website/index/index')
    await tapBanner(app)
    expect(app.route()).toBe(BLOCK_LIST)
  })

  test('one notice opens one page, whichever roads it takes', async () => {
    const app = await start()
    pushTo(1, { title: '来电', url: BLOCK_LIST, payload: CHAT })
    await tapBanner(app)
    expect(opened(app)).toEqual([BLOCK_LIST])
    pushTo(1, { payload: CHAT })
    await tapBanner(app)
    dispatchEvent(new CustomEvent('newintent', { detail: { kind: 'push', text: `x#${CHAT}` } }))
    expect(opened(app)).toEqual([BLOCK_LIST, CHAT])
  })

  test('a call opens by itself, but not over another', async () => {
    const app = await start()
    for (const sn of [1, 2]) {
      pushTo(1, { title: '来电', url: `${CALL_PAGE}?sn=${sn}&userId=2` })
      await app.wait()
    }
    expect([opened(app), app.query()?.sn]).toEqual([[CALL_PAGE], '1'])
  })

  test('during a call, a tap on a notice that leads to another says why it opens nothing', async () => {
    const app = await start()
    const other = `${CALL_PAGE}?sn=2&userId=2`
    await app.open(CALL_PAGE, { sn: 1, userId: 2 })
    pushTo(1, { title: '来电', url: other, payload: { pages: other } })
    await app.wait()
    expect(app.toast()).toBeUndefined()
    await tapBanner(app)
    expect([opened(app), app.toast()]).toEqual([[CALL_PAGE], '您正在直播或通话中，退出后才能进入另一个'])
  })

  test('who is called into the room in which they are isn’t told to leave it', async () => {
    const app = await start()
    await app.open(ROOM_PAGE, { camera: false, sound: false, roomId: 5, sn: 'x' })
    pushTo(1, { payload: { pages: `${ROOM_PAGE}?roomId=5&sn=x` } })
    await tapBanner(app)
    expect([opened(app), app.toast()]).toEqual([[ROOM_PAGE], undefined])
  })

  test('after a logout none arrives, and a tap on an old one opens nothing', async () => {
    const app = await start()
    pushTo(1, { payload: { pages: CHAT } })
    await app.wait()
    storage.set('access_token', '')
    await tapBanner(app)
    expect([opened(app), pushTo(1, {})]).toEqual([[], 0])
  })
})

describe('calls', () => {
  const signal = (from: number, actionType: number, more = {}) =>
    say(from, 1, custom({ businessID: 1, actionType, inviteID: `call-${from}`, call_type: 2, ...more }))
  const order = (from: number) => say(from, 1, custom({ order_number: `SN${from}`, callType: '2', isType: 6 }))

  function watchTone() {
    const tone = { playing: false }
    const spies = [
      vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async () => void (tone.playing = true)),
      vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(() => void (tone.playing = false)),
    ]
    onTestFinished(() => spies.forEach(spy => spy.mockRestore()))
    return tone
  }

  test.for<[string, (app: App) => unknown]>([
    ['cancelled', () => signal(2, 2)],
    ['rejected', calls.reject],
    ['left unanswered', app => app.wait(30_000)],
  ])('an invitation opens the call page with the order of its sender, and rings until it is %s', async ([, end]) => {
    const app = await start()
    const tone = watchTone()
    order(2)
    order(3)
    signal(2, 1)
    await app.wait(200)
    const query = { type: '2', userId: '2', callType: '2', sn: 'SN2', isType: '6' }
    expect(stack.at(-1)?.note).toMatchObject({ nickName: '苏静宜', faceUrl: memberById(2)!.head_img })
    expect([opened(app), app.query(), tone.playing]).toEqual([[CALL_PAGE], query, true])
    await end(app)
    await app.wait()
    expect([opened(app), tone.playing]).toEqual([[CALL_PAGE], false])
  })

  test.for<[string, (app: App) => unknown]>([
    ['has no order', () => [order(3), signal(2, 1)]],
    ['is cancelled at once', () => [order(2), signal(2, 1), signal(2, 2)]],
    ['ended while the line was cut', app => [app.cutSockets(), order(2), signal(2, 1), signal(2, 5)]],
  ])('an invitation that %s opens nothing and does not ring', async ([, happen]) => {
    const app = await start()
    const tone = watchTone()
    happen(app)
    await app.wait(1000)
    expect([opened(app), tone.playing]).toEqual([[], false])
  })

  test('a second caller hears that the line is busy', async () => {
    const app = await start()
    const second = await peer('3')
    signal(2, 1)
    await second.send(second.custom(user('1'), { data: JSON.stringify({ businessID: 1, actionType: 1, inviteID: 'second' }) }))
    await app.wait(200)
    expect(second.heard.received).toMatchObject([{ payload: { data: expect.stringContaining('"line_busy":true') } }])
  })

  test.for([
    ['rejected', {}],
    ['busy', { line_busy: true }],
    ['noAnswer', undefined],
  ] as const)('a caller hears %s, from the one who was called only', async ([event, refusal]) => {
    const app = await start()
    const heard: object[] = []
    onTestFinished(calls.on(event, what => heard.push(what)))
    const inviteID = `1-${Date.now()}`
    await calls.call('2', 1)
    signal(3, 4, { inviteID })
    if (refusal) signal(2, 4, { inviteID, ...refusal })
    await app.wait(refusal ? 0 : 30_000)
    expect(heard).toEqual([{ userId: '2', kind: 1 }])
  })

  test('who has never signed in has no profile for calling', async () => {
    await start()
    await expect(calls.profiles(['4'])).rejects.toMatchObject({ code: 70107 })
  })
})
