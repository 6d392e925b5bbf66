import { isStreamActive } from '@server/world/calls/meetings'
import { streamAddresses } from '@server/world/calls/streams'
import { beginShow, letIn, roomByNumber } from '@server/world/live/lives'
import { type App, showPart } from '@test/app'
import type { Replies } from '@test/network'
import { playerWithView, pusherWithDevices, pushing, watching } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { streams } from '.'

const ROOM = 'LiveRoom10000003'
const SEEDED = 'LiveRoom10000102'

/** A show of member 3 that has let member 1 in. */
async function start() {
  const app = await showPart(() => '')
  beginShow(roomByNumber(ROOM)!, 'pushed')
  for (const number of [ROOM, SEEDED]) letIn(roomByNumber(number)!, 1)
  return app
}

test('a stream is active while it is pushed, and its viewers wait a while before they give it up', async () => {
  const app = await start()
  const viewer = await watching(ROOM, 1)
  expect(isStreamActive(ROOM)).toBe(false)
  const pusher = await pushing(ROOM, 3)
  const own = await watching(ROOM, 3)
  await app.wait(5000)
  expect([isStreamActive(ROOM), pusher.heard, viewer.heard, webRtc.flows('video')]).toEqual([true, ['connected'], ['playing'], 2])

  own.stop()
  pusher.stop()
  await app.wait(2000)
  expect([isStreamActive(ROOM), viewer.heard, webRtc.devices()]).toEqual([false, ['playing'], []])
  await app.wait(2000)
  expect(viewer.view.textContent).toBe('主播暂时离开，马上回来')
  await app.wait(130_000)
  expect([viewer.heard, viewer.view.children.length]).toEqual([['playing', 'noData', 'closed'], 0])
})

test('a pause sends nothing and says so; it does not lift a mute', async () => {
  const app = await start()
  const [pusher, { view }] = [await pushing(ROOM, 3), await watching(ROOM, 1)]
  const arriving = () => [webRtc.flows('video'), webRtc.flows('audio'), view.textContent, !!view.querySelector('video')]
  pusher.pause()
  await app.wait()
  expect(arriving()).toEqual([0, 0, '主播暂时离开，马上回来', false])
  pusher.mute('microphone', true)
  pusher.resume()
  await app.wait()
  expect(arriving()).toEqual([1, 0, '', true])
})

test('an address serves only its own member, stream and direction, and only those who are let in', async () => {
  await start()
  const push = (address: string) => streams.pusher().push(address)
  await expect(push('')).rejects.toThrow('直播地址无效')
  await expect(push(streamAddresses(ROOM, 3, 'play').rtmp)).rejects.toThrow('登录已失效')
  await expect(push(streamAddresses('LiveRoom10000002', 3, 'push').rtmp.replace('02?', '03?'))).rejects.toThrow('登录已失效')
  await expect(watching(ROOM, 2)).rejects.toThrow('无权进入该房间')
})

test('a line that stays down ends the push and frees the devices', async () => {
  const app = await start()
  const pusher = await pushing(ROOM, 3)
  app.mood('offline')
  app.cutSockets()
  await app.wait(9000)
  expect([pusher.heard, pusher.pushing(), webRtc.devices()]).toEqual([['connected', 'busy', 'disconnected'], false, []])
})

test('a seeded show loops its video; where sound may not start unasked, a tap brings it', async () => {
  const app = await start()
  const blocked = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    if (!this.muted) throw new DOMException('', 'NotAllowedError')
  })
  onTestFinished(() => blocked.mockRestore())
  const { view, heard } = await watching(SEEDED, 1)
  await app.wait(30_000)
  const video = view.querySelector('video')!
  expect([isStreamActive(SEEDED), heard, video.loop, video.muted]).toEqual([true, ['playing'], true, true])
  blocked.mockRestore()
  document.body.click()
  expect(video.muted).toBe(false)
})

describe('a media server', () => {
  const WHIP = 'https://media.test/whip/3?token=a'
  const WHEP = 'https://media.test/whep/3?token=v'
  let taken: RTCPeerConnection[] = []

  /** Takes an offer, and names the session that a DELETE ends. */
  async function accept({ connection }: Record<string, string>) {
    const own = new RTCPeerConnection()
    taken.push(own)
    await own.setRemoteDescription({ type: 'offer', sdp: `connection=${connection}` })
    await own.setLocalDescription()
    return new Response(own.localDescription!.sdp, { status: 201, headers: { location: '/session/1' } })
  }
  const status = (code: number) => () => new Response('', { status: code })
  const noSdp = () => new Response('<h1>Welcome</h1>')
  const deletions = (app: App) => app.requests('/session/1').filter(({ method }) => method === 'DELETE').length

  async function answering(reply: Replies[string]) {
    taken = []
    const replies = { '/whip/3': reply, '/whep/3': reply, '/session/1': status(200) }
    return showPart(() => '', { replies })
  }

  test.each<[string, Replies[string], string]>([
    [WHIP, status(401), '直播地址已失效'],
    [WHIP, status(404), '直播地址无效'],
    [WHIP, status(409), '该直播正在其他页面进行'],
    [WHIP, status(503), '直播服务器繁忙，请稍后再试'],
    [WHIP, noSdp, '直播地址无效'],
    [WHIP, 'offline', '网络连接失败'],
    ['rtmp://media.test/live/3', accept, '浏览器无法推送RTMP直播流'],
    ['file:///live/3', accept, '直播地址无效'],
  ])('a push to %s that can go nowhere (%o) says why', async (address, reply, told) => {
    await answering(reply)
    const pusher = await pusherWithDevices()
    await expect(pusher.push(address)).rejects.toThrow(told)
    expect([pusher.heard, pusher.pushing(), webRtc.pairs()]).toEqual([[], false, 0])
  })

  test('it gets sound and picture, reads of a pause, and hears of the end', async () => {
    const app = await answering(accept)
    const pusher = await pusherWithDevices()
    await pusher.push(WHIP)
    const flowing = () => [webRtc.flows('audio'), webRtc.flows('video'), webRtc.changed('video')]
    expect([pusher.heard, app.requests('/whip/3')[0]!.fields.token, flowing()]).toEqual([['connected'], 'a', [1, 1, 0]])
    pusher.look({ white: 5 })
    await app.wait()
    expect(flowing()).toEqual([1, 1, 1])
    pusher.look({ white: 0 })
    pusher.pause()
    await app.wait()
    expect(flowing()).toEqual([0, 1, 1])
    pusher.resume()
    await app.wait()
    expect([flowing(), deletions(app)]).toEqual([[1, 1, 0], 0])
    pusher.stop()
    await app.wait()
    expect([deletions(app), webRtc.pairs(), webRtc.devices(), webRtc.effects()]).toEqual([1, 0, [], []])
  })

  test.each<[string, Replies[string]]>([
    ['disconnected', 'offline'],
    ['replaced', status(409)],
    ['closed', status(403)],
  ])('a push that is cut is taken up again, until it is %s', async (end, reply) => {
    const app = await answering(accept)
    const pusher = await pusherWithDevices()
    await pusher.push(WHIP)
    taken[0]!.close()
    await app.wait(3000)
    expect([pusher.heard, taken.length, webRtc.flows('video')]).toEqual([['connected', 'busy'], 2, 1])
    await app.wait(30_000)
    app.reply('/whip/3', reply)
    taken[1]!.close()
    await app.wait(25_000)
    expect([pusher.heard, pusher.pushing(), webRtc.devices()]).toEqual([['connected', 'busy', 'busy', end], false, []])
  })

  test('of two pages that push one stream, the one that loses it twice lets go', async () => {
    const app = await answering(accept)
    const pusher = await pusherWithDevices()
    await pusher.push(WHIP)
    for (const turn of [0, 1]) {
      taken[turn]!.close()
      await app.wait(3000)
    }
    expect([pusher.heard.at(-1), taken.length, webRtc.devices()]).toEqual(['replaced', 2, []])
  })

  test.each<[Replies[string], string]>([
    [status(401), '直播地址已失效'],
    [noSdp, '直播地址无效'],
  ])('a viewer who is answered %o reads why there is no picture', async (reply, told) => {
    const app = await answering(reply)
    const viewer = playerWithView()
    const refused = expect(viewer.play(WHEP)).rejects.toThrow(told)
    await app.wait(2000)
    await refused
    expect([viewer.heard, viewer.view.children.length, app.requests('/whep/3').length]).toEqual([[], 0, 1])
  })

  test('a viewer waits for an anchor who has yet to begin, and a while for one who has gone', async () => {
    const app = await answering(status(404))
    const viewer = playerWithView()
    const begun = viewer.play(WHEP)
    await app.wait(4000)
    await begun
    expect(viewer.heard).toEqual(['noData'])
    app.reply('/whep/3', accept)
    await app.wait(6000)
    expect([viewer.heard, viewer.view.children.length]).toEqual([['noData', 'playing'], 1])

    app.reply('/whep/3', 'offline')
    taken[0]!.close()
    await app.wait(25_000)
    expect([viewer.heard.slice(2), viewer.view.children.length, webRtc.pairs()]).toEqual([['noData', 'disconnected'], 0, 0])
  })

  test('a picture that keeps stopping tells the viewer of their line', async () => {
    const app = await answering(accept)
    const viewer = playerWithView()
    void viewer.play(WHEP)
    await app.wait(3000)
    for (let stop = 1; stop <= 3; stop++) {
      expect(viewer.heard).toEqual(['playing'])
      Object.assign(taken[0]!, { connectionState: 'disconnected' })
      await app.wait(2000)
      Object.assign(taken[0]!, { connectionState: 'connected' })
      await app.wait(2000)
    }
    expect(viewer.heard).toEqual(['playing', 'lag'])
  })
})
