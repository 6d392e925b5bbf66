import { signatureOf } from '@server/messaging/accounts'
import { acceptSignallingLine, welcome } from '@server/world/calls/meetings'
import { openRoomFor } from '@server/world/calls/rooms'
import { consultations, seededSn } from '@server/world/counselling/consultations'
import { beginShow, closeShow, letIn, roomByNumber } from '@server/world/live/lives'
import { showPart } from '@test/app'
import { phone } from '@test/phone'
import { participant } from '@test/talking'
import { capture, webRtc } from '@test/webRtc'
import { expect, test, vi } from 'vitest'
import type { Sender } from '.'
import { createGrader } from './quality'

const live = (anchorId: number) => `LiveRoom${10_000_000 + anchorId}`
const LIVE = live(3)

/** The anchor, in the room of a show that has let these viewers in. */
async function onAir(anchorId: number, ...viewers: number[]) {
  const room = roomByNumber(live(anchorId))!
  beginShow(room, 'interactive')
  for (const viewer of viewers) letIn(room, viewer)
  const anchor = participant(String(anchorId), 'live')
  await anchor.join(room.number)
  return anchor
}

/** The room of member 1's order with 2, which 3 has sold. */
async function start() {
  const app = await showPart(() => '')
  return { app, room: String(openRoomFor(consultations().find(order => order.sn === seededSn(402))!)) }
}

test('in a meeting everybody hears everybody, until they mute or leave', async () => {
  const { app, room } = await start()
  const [one, two, three] = [participant('1'), participant('2'), participant('3')]
  for (const member of [one, two, three, one]) await member.join(room)
  await app.wait()
  expect([one.heard, three.heard, webRtc.flows('audio')]).toEqual([['2 entered', '3 entered'], ['1 entered', '2 entered'], 6])

  two.mute('microphone', true)
  await two.microphone(null)
  await two.microphone({})
  await one.camera({})
  await app.wait()
  expect([webRtc.flows('audio'), webRtc.flows('video')]).toEqual([4, 2])

  one.leave()
  await app.wait()
  expect([three.heard.at(-1), webRtc.pairs(), webRtc.devices()]).toEqual(['1 left', 1, ['audio', 'audio']])
})

test('in a live room only anchors send, enter and leave', async () => {
  const { app } = await start()
  const [anchor, viewer, guest] = [await onAir(3, 1, 2), participant('1', 'live'), participant('2', 'live')]
  for (const member of [viewer, guest]) await member.join(LIVE, 'audience')
  await app.wait()
  expect([anchor.heard, viewer.heard, webRtc.pairs(), webRtc.flows('audio')]).toEqual([[], ['3 entered'], 2, 2])

  welcome('guest', roomByNumber(LIVE)!, '2')
  guest.setRole('anchor')
  await app.wait()
  expect([webRtc.pairs(), webRtc.flows('audio')]).toEqual([3, 4])
  guest.setRole('audience')
  await app.wait()
  expect([viewer.heard, webRtc.flows('audio')]).toEqual([['3 entered', '2 entered', '2 left'], 2])
})

test("a shared video goes out as a second picture, and music under the microphone's sound, muted or not", async () => {
  const { app } = await start()
  const [anchor, viewer] = [await onAir(3, 1), participant('1', 'live')]
  const pictures: unknown[] = []
  viewer.on('video', ({ on, stream }) => pictures.push([stream, on]))
  await viewer.join(LIVE, 'audience')
  await anchor.camera({})
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const played = [capture('video'), capture('audio')].flatMap(stream => stream.getTracks())
  await anchor.shareScreen(Object.assign(document.createElement('video'), { captureStream: () => ({ getTracks: () => played }) }))
  const music = await anchor.music({ url: '/sample/audio/1.wav' })
  anchor.mute('microphone', true)
  await app.wait()
  expect([webRtc.flows('video'), webRtc.changed('audio'), pictures]).toEqual([
    2,
    1,
    [
      [undefined, true],
      ['screen', true],
    ],
  ])

  music.stop()
  await anchor.shareScreen(null)
  await app.wait()
  expect([webRtc.flows('video'), webRtc.flows('audio'), pictures.at(-1)]).toEqual([1, 0, ['screen', false]])
  anchor.leave()
  expect([webRtc.devices(), webRtc.effects()]).toEqual([['audio'], []])
})

test('nobody gets in without a signature and a right to the room', async () => {
  const { room } = await start()
  await onAir(3, 1)
  for (const roomId of [room, LIVE, 'call:1:2:4', 'nowhere'])
    await expect(participant('4').join(roomId)).rejects.toThrow('无权进入该房间')
  await expect(participant('1').enter({ roomId: room, userId: '1', signature: 'guessed', role: 'anchor' })).rejects.toThrow(
    '登录已失效',
  )
})

test('who stays seated after a show is put out when the next begins', async () => {
  const { app } = await start()
  const [anchor, viewer] = [await onAir(3, 1), participant('1', 'live')]
  await viewer.join(LIVE, 'audience')
  anchor.leave()
  closeShow(roomByNumber(LIVE)!)
  await onAir(3)
  await app.wait()
  expect([viewer.heard, webRtc.pairs()]).toEqual([['3 entered', '3 left', 'closed'], 0])
})

test.each(['unlink', 'leave'] as const)(
  'linked anchors stand in both rooms, but not their guests, until one says %s',
  async end => {
    const { app } = await start()
    const [here, there] = [await onAir(3, 1), await onAir(2, 4)]
    const [viewer, guest] = [participant('1', 'live'), participant('4', 'live')]
    await viewer.join(LIVE, 'audience')
    welcome('guest', roomByNumber(live(2))!, '4')
    await guest.join(live(2))
    welcome('coHost', roomByNumber(live(2))!, '3')
    await here.link(live(2), '2')
    await app.wait()
    expect([here.heard, viewer.heard, guest.heard]).toEqual([
      ['2 entered'],
      ['3 entered', '2 entered'],
      ['2 entered', '3 entered'],
    ])
    // Each anchor to the three others, and the guest to their own anchor.
    expect(webRtc.flows('audio')).toBe(7)

    there[end]()
    await app.wait()
    expect([here.heard.at(-1), viewer.heard.at(-1), guest.heard.includes('3 left')]).toEqual(['2 left', '2 left', true])
    expect(webRtc.pairs()).toBe(end === 'unlink' ? 2 : 1)
  },
)

test('only the anchors of two running shows are linked', async () => {
  await start()
  const [anchor, guest] = [await onAir(3, 1), participant('1', 'live')]
  await onAir(2)
  welcome('guest', roomByNumber(LIVE)!, '1')
  welcome('coHost', roomByNumber(live(2))!, '1')
  await guest.join(LIVE)
  for (const attempt of [() => guest.link(live(2), '2'), () => anchor.link(LIVE, '1'), () => anchor.link(live(101), '101')])
    await expect(attempt()).rejects.toThrow('无法与该主播连线')
})

test.each<[string, (sender: Sender, on: boolean) => unknown, 'audio' | 'video']>([
  ['a level', (sender, on) => sender.look({ white: on ? 3 : 0 }), 'video'],
  ['a filter', (sender, on) => sender.look({ filter: '蓝调', strength: on ? 0.5 : 0 }), 'video'],
  ['the mirror', (sender, on) => sender.camera({ mirror: on }), 'video'],
  ['the zoom', (sender, on) => sender.camera({ zoom: on ? 2 : 0 }), 'video'],
  ['a voice', (sender, on) => sender.look({ voice: on ? 10 : 0 }), 'audio'],
  ['a reverb', (sender, on) => sender.look({ reverb: on ? 4 : 0 }), 'audio'],
  ['the volume', (sender, on) => sender.microphone({ volume: on ? 50 : 100 }), 'audio'],
])('%s changes what is sent, obeys the mute, and leaves nothing at work once it is neutral', async (_, set, kind) => {
  const { app, room } = await start()
  const [one, two] = [participant('1'), participant('2')]
  for (const member of [one, two]) await member.join(room)
  await one.camera({})
  const after = async (step: unknown) => (await step, await app.wait(), [webRtc.changed(kind), webRtc.effects()])
  const device = kind === 'audio' ? 'microphone' : 'camera'

  expect(await after(set(one, true))).toEqual([1, [kind]])
  expect(await after(one.mute(device, true))).toEqual([0, [kind]])
  one.mute(device, false)
  expect(await after(set(one, false))).toEqual([0, []])
  expect(webRtc.flows(kind)).toBe(kind === 'audio' ? 2 : 1)
  await set(one, true)
  expect(await after(one.leave())).toEqual([0, []])
})

test('an unpublished camera shows only the own picture', async () => {
  const { app, room } = await start()
  const [one, two, view] = [participant('1'), participant('2'), document.createElement('div')]
  for (const member of [one, two]) await member.join(room)
  await one.camera({ view, publish: false })
  await app.wait()
  expect([view.children.length, webRtc.flows('video')]).toEqual([1, 0])
  await one.camera({ publish: true })
  await app.wait()
  expect([view.children.length, webRtc.flows('video')]).toEqual([1, 1])
})

test('a cut line is mended unnoticed; one that stays down ends the stay and frees the devices', async () => {
  const { app, room } = await start()
  const [one, two] = [participant('1'), participant('2')]
  for (const member of [one, two]) await member.join(room)
  await app.wait()
  app.cutSockets()
  await app.wait(20_000)
  expect([one.heard, webRtc.flows('audio')]).toEqual([['2 entered'], 2])

  app.mood('offline')
  app.cutSockets()
  await app.wait(9000)
  expect([one.heard, webRtc.devices()]).toEqual([['2 entered', 'lost'], []])
})

test('an anchor whose page returns only after the end of their show hears of it', async () => {
  const { app } = await start()
  const room = roomByNumber(LIVE)!
  beginShow(room, 'interactive')
  const heard: unknown[] = []
  const page = () => acceptSignallingLine({ send: text => void heard.push(JSON.parse(text)), close() {} })
  const seat = { roomId: LIVE, userId: '3', signature: signatureOf('3'), role: 'anchor', audio: true }
  const enter = JSON.stringify({ say: 'enter', pass: 'one page', ...seat })
  const line = page()
  line.heard(enter)
  line.closed()
  await app.wait(130_000)
  page().heard(enter)
  expect([room.show, heard.at(-1)]).toEqual([undefined, { say: 'closed' }])

  // By now another page of theirs sends the next one.
  beginShow(room, 'interactive')
  page().heard(enter)
  expect(heard.at(-1)).toEqual({ say: 'kickedOut' })
})

test('who enters from a second tab replaces the first, and the other stays connected', async () => {
  const { app, room } = await start()
  const [first, other, second] = [participant('1'), participant('2'), participant('1')]
  for (const member of [first, other, second]) await member.join(room)
  await app.wait()
  expect([first.heard.at(-1), other.heard, webRtc.flows('audio')]).toEqual(['kickedOut', ['1 entered'], 2])
})

test('a camera that is granted after the leaving is freed at once', async () => {
  await start()
  let grant!: (verdict: 'granted') => void
  phone.permissions.camera = new Promise(done => (grant = done))
  const one = participant('1')
  const opening = one.camera({})
  one.leave()
  grant('granted')
  await opening
  expect(webRtc.devices()).toEqual([])
})

test('a line is graded by what it has lost lately, each way by itself', async () => {
  const spans = [
    { packetsLost: 20, packetsReceived: 80, fractionLost: 0 },
    { packetsLost: 20, packetsReceived: 180, fractionLost: 0.4 },
  ]
  const getStats = async () => {
    const span = spans.shift()
    return ['inbound-rtp', 'remote-inbound-rtp'].map(type => ({ type, ...span }))
  }
  const grade = createGrader({ connectionState: 'connected', getStats } as unknown as RTCPeerConnection)
  expect([await grade(), await grade()]).toEqual([
    { up: 1, down: 4 },
    { up: 5, down: 1 },
  ])
})
