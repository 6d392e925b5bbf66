import { isStreamActive } from '@server/world/calls/meetings'
import { streamAddresses } from '@server/world/calls/streams'
import { beginShow, letIn, roomByNumber } from '@server/world/live/lives'
import { showPart } from '@test/app'
import { pushing, watching } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { expect, onTestFinished, test, vi } from 'vitest'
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
  await app.wait(20_000)
  expect([viewer.heard, viewer.view.children.length]).toEqual([['playing', 'noData', 'disconnected'], 0])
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
