import { create } from '@server/messaging/groups'
import { consultations, seededSn } from '@server/world/consultations'
import { roomIdFor, roomOf } from '@server/world/rooms'
import { showPart } from '@test/app'
import { phone } from '@test/phone'
import { participant } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { expect, test } from 'vitest'
import { createGrader } from './quality'

const LIVE = 'LiveRoom00000001'

/** The room of member 1's order with 2, which 3 has sold. */
async function start() {
  const app = await showPart(() => '')
  create('3', { groupID: LIVE, name: '', live: true })
  return { app, room: String(roomOf(consultations().find(order => order.sn === seededSn(402))!)) }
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
  const [anchor, viewer, guest] = [participant('3', 'live'), participant('1', 'live'), participant('2', 'live')]
  await anchor.join(LIVE)
  for (const member of [viewer, guest]) await member.join(LIVE, 'audience')
  await app.wait()
  expect([anchor.heard, viewer.heard, webRtc.pairs(), webRtc.flows('audio')]).toEqual([[], ['3 entered'], 2, 2])

  guest.setRole('anchor')
  await app.wait()
  expect([webRtc.pairs(), webRtc.flows('audio')]).toEqual([3, 4])
  guest.setRole('audience')
  await app.wait()
  expect([viewer.heard, webRtc.flows('audio')]).toEqual([['3 entered', '2 entered', '2 left'], 2])
})

test('nobody gets in without a signature and a right to the room', async () => {
  const { room } = await start()
  for (const roomId of [room, 'call:1:2:4', 'nowhere'])
    await expect(participant('4').join(roomId)).rejects.toThrow('无权进入该房间')
  await expect(participant('1').enter({ roomId: room, userId: '1', signature: 'guessed', role: 'anchor' })).rejects.toThrow(
    '登录已失效',
  )
})

test("who sits in a live room under the number that an order's room then gets is put out", async () => {
  const { app } = await start()
  const order = consultations().find(one => one.sn === seededSn(401))!
  const room = String(roomIdFor(order.id))
  create('4', { groupID: room, name: '', live: true })
  const [stranger, client] = [participant('4'), participant('1')]
  await stranger.join(room)
  roomOf(order)
  await client.join(room)
  await app.wait()
  expect([stranger.heard, client.heard, webRtc.pairs()]).toEqual([['closed'], [], 0])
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
