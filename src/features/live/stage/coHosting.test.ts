import { conversationsFor } from '@server/messaging/views'
import { welcome } from '@server/world/calls/meetings'
import { roomOf } from '@server/world/live/lives'
import { CLIENT, showPart } from '@test/app'
import { anchorOnAir, GATES_OPEN, viewerOf } from '@test/live'
import { expect, test } from 'vitest'
import { CallType, encode } from '@/features/live/group/protocol'
import type { CoHosts } from './coHosts'

const ANCHORS = [3, 2, 106, 107, 101]

/** So many anchors on air, each with one viewer. */
async function rooms(count: number) {
  const app = await showPart(() => null, { as: CLIENT })
  const all = await Promise.all(
    ANCHORS.slice(0, count).map(async (id, place) => ({ ...(await anchorOnAir(id)), viewer: await viewerOf(id, 201 + place) })),
  )
  await app.wait(GATES_OPEN)
  const act = async (deed: () => unknown) => (await deed(), app.wait())
  type Room = (typeof all)[number]

  async function link(inviter: Room, invitee: Room) {
    await act(() => inviter.coHosting.invite(invitee.asCandidate))
    await act(() => invitee.coHosting.accept())
  }
  return { app, act, link, all, a: all[0]!, b: all[1]!, c: all[2]!, d: all[3]!, e: all[4]! }
}

const slots = ({ others }: Pick<CoHosts, 'others'>) => others.map(other => Number(other.userId))

test('two anchors link, both audiences see both, and either can end it', async () => {
  const { app, act, a, b } = await rooms(2)
  await act(() => a.coHosting.candidates.again())
  const candidate = a.coHosting.candidates.value!.find(one => one.userId === '2')!
  expect(a.coHosting.candidates.value!.map(one => one.roomId).sort()).toEqual([b.group.id, a.group.id])

  await act(() => a.coHosting.invite(candidate))
  expect([a.coHosting.state, b.coHosting.state, a.viewer.coHosts.sharesPicture]).toEqual(['pending', 'pending', false])
  await act(() => b.coHosting.accept())
  await app.wait(21_000)
  expect([a.coHosting, a.viewer.coHosts, b.coHosting, b.viewer.coHosts].map(slots)).toEqual([[2], [2], [3], [3]])
  expect([a.coHosting.state, a.viewer.coHosts.sharesPicture]).toEqual(['linked', true])
  expect(a.viewer.stage.seatOf('2')).toMatchObject({ camera: true, sound: true })

  await act(() => b.coHosting.end())
  expect(app.toast()).toBe(`${candidate.nickName}结束了连线`)
  expect([a.coHosting, a.viewer.coHosts, b.coHosting, b.viewer.coHosts].flatMap(slots)).toEqual([])
  expect([a.coHosting.state, b.coHosting.state]).toEqual(['idle', 'idle'])
})

test('a third and a fourth anchor are known in every room, as no guests; a fifth finds no place', async () => {
  const { app, act, link, all, a, b, c, d, e } = await rooms(5)
  await link(a, b)
  await link(b, c)
  await link(a, d)
  await app.wait(21_000)
  for (const { coHosting, stage, viewer, group } of all.slice(0, 4)) {
    const others = ANCHORS.slice(0, 4).filter(id => String(id) !== group.myId)
    for (const known of [coHosting, viewer.coHosts]) {
      expect(slots(known).sort()).toEqual(others.sort())
      expect(known.others.every(other => other.nickName)).toBe(true)
    }
    expect(others.every(id => viewer.stage.seatOf(String(id))?.camera)).toBe(true)
    expect([...stage.guests, ...viewer.stage.guests]).toEqual([])
  }
  await act(() => a.coHosting.invite(e.asCandidate))
  expect(e.coHosting.invitation).toBeUndefined()

  await act(() => c.group.leave())
  expect([a.coHosting, a.viewer.coHosts].map(slots)).toEqual([
    [2, 107],
    [2, 107],
  ])
})

test.for(['refused', 'left alone', 'never answered'])('an invitation that is %s leaves no slot behind', async how => {
  const { app, act, a, b } = await rooms(2)
  if (how === 'never answered') b.group.leave()
  await act(() => a.coHosting.invite(b.asCandidate))
  expect(slots(a.viewer.coHosts)).toEqual([2])
  if (how === 'refused') await act(() => b.coHosting.decline())
  else await app.wait(how === 'left alone' ? 16_000 : 20_000)
  expect(app.toast()).toMatch(/.拒绝了你的邀请$/)
  expect([a.coHosting.state, b.coHosting.state]).toEqual(['idle', 'idle'])
  expect([a, b].flatMap(({ viewer }) => slots(viewer.coHosts))).toEqual([])
})

test('a linked anchor is busy, and a refusal leaves the link that stands', async () => {
  const { app, act, link, a, b, c } = await rooms(3)
  await link(a, b)
  await act(() => c.coHosting.invite(a.asCandidate))
  expect(app.toast()).toMatch(/.忙线中$/)
  expect([c.coHosting.state, slots(c.viewer.coHosts)]).toEqual(['idle', []])

  await act(() => a.coHosting.invite(c.asCandidate))
  await act(() => c.coHosting.decline())
  expect([a.coHosting.state, slots(a.viewer.coHosts)]).toEqual(['linked', [2]])
})

test('a stranger gets in neither by an acceptance, nor by vouching for one, nor by linking unasked', async () => {
  const { act, a, b, c } = await rooms(3)
  const anchor = { userId: '3' }
  await act(() => c.group.tell(encode.invite(CallType.joining, '2'), anchor))
  await act(() => b.group.tell(encode.invite(CallType.accept, b.group.id), anchor))
  expect([a.coHosting.state, a.stage.seats]).toEqual(['idle', []])

  await expect(b.stage.media.link(a.group.id, '3')).rejects.toThrow('无法与该主播连线')
  expect([a.stage.seats, slots(a.viewer.coHosts)]).toEqual([[], []])
})

test('a link that the server allows, but that this room does not expect, is cut alone', async () => {
  const { act, link, a, b, c } = await rooms(3)
  await link(a, b)
  welcome('coHost', roomOf(3)!, c.group.myId)
  await act(() => c.stage.media.link(a.group.id, '3'))
  expect([a.coHosting, a.viewer.coHosts, b.coHosting].map(slots)).toEqual([[2], [2], [3]])
  expect(a.stage.seats.map(seat => seat.userId)).toEqual(['2'])
})

test("a plain member's calls reach neither the anchor nor the viewers", async () => {
  const { app, act, a, b } = await rooms(2)
  const forger = a.viewer.group
  const forge = () => Object.values(CallType).forEach(type => forger.tell(encode.invite(type, b.group.id), { userId: '3' }))
  await act(forge)
  expect([app.toast(), a.coHosting.state, slots(a.viewer.coHosts)]).toEqual([undefined, 'idle', []])

  await act(() => a.coHosting.invite(b.asCandidate))
  await act(forge)
  expect([app.toast(), a.coHosting.state, slots(a.coHosting)]).toEqual(['邀请成功', 'pending', []])
})

test("the anchors' calls leave nothing in their conversations", async () => {
  const { link, a, b } = await rooms(2)
  const conversations = () => ['2', '3'].map(conversationsFor)
  const before = conversations()
  await link(a, b)
  expect([a.coHosting.state, conversations()]).toEqual(['linked', before])
})

test('a mute holds in the own room alone, for a viewer who comes late too', async () => {
  const { app, act, link, a, b, c } = await rooms(3)
  await link(a, b)
  await link(a, c)
  await act(() => a.coHosting.toggleMute('2'))
  const late = await viewerOf(3, 205)
  await app.wait()
  const muted = ({ stage }: Pick<typeof a, 'stage'>) => ['2', '106'].filter(id => stage.isSilenced(id))
  expect([a, a.viewer, late, c.viewer].map(muted)).toEqual([['2'], ['2'], ['2'], []])
  expect(slots(late.coHosts)).toEqual([2, 106])

  await act(() => a.coHosting.toggleMuteAll())
  expect([a.coHosting.allMuted, muted(a.viewer)]).toEqual([true, ['2', '106']])
  await act(() => a.coHosting.toggleMuteAll())
  expect(muted(a.viewer)).toEqual([])
})
