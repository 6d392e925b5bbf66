import { memberById } from '@server/world/account/members'
import { CLIENT, showPart } from '@test/app'
import { anchorOnAir, GATES_OPEN, showOf, viewerOf } from '@test/live'
import { webRtc } from '@test/webRtc'
import { expect, onTestFinished, test, vi } from 'vitest'
import { watch } from 'vue'
import { encode, LinkMicRole } from '@/features/live/group/protocol'
import { emitter, PlatformError } from '@/platform/basics'
import { rtc } from '@/platform/rtc'
import type { RtcEvents } from '@/platform/rtc/types'
import { Stage } from './stage'

/** Member 3's room with the viewers 201, 202 … */
async function room(count = 2, rules?: { cameraAtFirst: boolean }) {
  const app = await showPart(() => null, { as: CLIENT })
  const anchor = await anchorOnAir(3)
  const viewers = await Promise.all(Array.from({ length: count }, (_, place) => viewerOf(3, 201 + place, rules)))
  await app.wait(GATES_OPEN)
  const act = async (deed: () => unknown) => (await deed(), app.wait())

  async function link({ guest, group }: (typeof viewers)[number]) {
    await act(() => guest.apply())
    await act(() => anchor.host.accept(group.myId))
  }
  return { app, act, link, anchor, viewers, first: viewers[0]!, second: viewers[1]! }
}

const guestsOf = ({ stage }: { stage: Stage }) => stage.guests.map(seat => seat.userId)
const ANCHORS_DEVICES = 2

test('an applicant is accepted, seen and heard by all, and sent off again', async () => {
  const { app, act, anchor, first, second } = await room()
  await act(() => first.guest.apply())
  await act(() => first.guest.apply())
  expect(anchor.host.applicants.map(one => one.userId)).toEqual(['201'])
  expect(webRtc.devices()).toHaveLength(ANCHORS_DEVICES)

  await act(() => anchor.host.accept('201'))
  expect([app.toast(), first.guest.state, anchor.host.applicants]).toEqual(['主播已接受', 'linked', []])
  for (const { stage } of [anchor, second]) {
    expect(stage.guests).toEqual([expect.objectContaining({ userId: '201', camera: true, sound: true })])
    expect(stage.guests[0]!.nickName).not.toBe('')
  }
  await app.wait(16_000)
  expect(first.guest.state).toBe('linked')

  await act(() => anchor.host.remove('201'))
  expect([app.toast(), first.guest.state]).toEqual(['已断开连线', 'idle'])
  expect([anchor, first, second].map(guestsOf)).toEqual([[], [], []])
  expect(webRtc.devices()).toHaveLength(ANCHORS_DEVICES)
})

test('nothing opens the devices of a viewer who is not asking for it', async () => {
  const { app, act, anchor, first, second } = await room()
  await act(() => anchor.host.accept('201'))

  await act(() => first.guest.apply())
  await act(() => second.group.tell(encode.signal(LinkMicRole.accept, '201')))
  await app.wait(15_000)
  expect([app.toast(), first.guest.state, anchor.host.applicants]).toEqual(['主播暂时没有回应', 'idle', []])
  await act(() => anchor.host.accept('201'))
  expect(first.guest.state).toBe('idle')
  expect(webRtc.devices()).toHaveLength(ANCHORS_DEVICES)
})

test("a plain member's signals move nothing but their own application", async () => {
  const { app, act, link, anchor, viewers, first, second } = await room(3)
  const forger = viewers[2]!.group
  await link(first)
  await act(() => second.guest.apply())
  await app.wait(5000)

  const { apply, ...others } = LinkMicRole
  for (const role of Object.values(others)) for (const about of ['201', '202']) forger.tell(encode.signal(role, about))
  forger.tell(encode.switched('LianmaiChecked', false))
  await act(() => forger.tell(encode.signal(apply, '201')))

  expect([app.toast(), first.guest.state, first.guest.muted]).toEqual([undefined, 'linked', false])
  expect(second.guest).toMatchObject({ state: 'applied', invitation: undefined, allowed: true })
  expect([second.stage.isSilent('201'), second.coHosts.others]).toEqual([false, []])
  expect(anchor.host.applicants.map(one => one.userId)).toEqual(['202', '203'])
})

test.for(['linked', 'applied', 'invited'])('a viewer who is %s steps back when their page goes out of sight', async how => {
  const { app, act, link, anchor, first } = await room()
  if (how === 'linked') await link(first)
  else await act(() => (how === 'applied' ? first.guest.apply() : anchor.host.invite('201')))
  await act(() => first.group.stepOut())

  expect([first.guest.state, first.guest.invitation, guestsOf(anchor), anchor.host.applicants]).toEqual([
    'idle',
    undefined,
    [],
    [],
  ])
  expect([anchor.host.canInvite('201'), webRtc.devices().length]).toEqual([true, ANCHORS_DEVICES])
  if (how === 'linked') expect(app.toast()).toMatch(/.已挂断$/)
})

test('a refusal is told, and an applicant who leaves the room waits no longer', async () => {
  const { app, act, anchor, first, second } = await room()
  await act(() => [first, second].forEach(({ guest }) => guest.apply()))
  await act(() => anchor.host.refuse('201'))
  expect([app.toast(), first.guest.state]).toEqual(['主播拒绝了你的连麦', 'idle'])
  await act(() => second.group.leave())
  expect(anchor.host.applicants).toEqual([])
})

test('an invitation counts down and refuses itself; a second one is accepted, and the guest hangs up', async () => {
  const { app, act, anchor, first } = await room()
  await act(() => anchor.host.invite('201'))
  expect([anchor.host.canInvite('201'), first.guest.invitation?.secondsLeft, guestsOf(first)]).toEqual([false, 10, []])
  await app.wait(10_000)
  expect(first.guest.invitation?.secondsLeft).toBe(0)
  await app.wait(1000)
  expect(app.toast()).toMatch(/.拒绝了连麦邀请$/)
  expect([anchor.host.canInvite('201'), guestsOf(first)]).toEqual([true, []])

  await act(() => anchor.host.invite('201'))
  await act(() => first.guest.accept())
  expect(app.toast()).toMatch(/.接收邀请成功$/)
  await app.wait(16_000)
  expect([anchor.host.canInvite('201'), guestsOf(anchor)]).toEqual([false, ['201']])
  await act(() => first.guest.hangUp())
  expect(app.toast()).toMatch(/.已挂断$/)
  expect([anchor.host.canInvite('201'), guestsOf(anchor)]).toEqual([true, []])
})

test("the anchor's mute holds against the guest, and lifting it leaves the guest's own", async () => {
  const { app, act, link, anchor, first, second } = await room()
  const silent = () => [anchor, first, second].map(({ stage }) => stage.isSilent('201'))
  await link(first)
  await act(() => anchor.host.mute('201', true))
  await act(() => first.guest.mute(false))
  expect([app.toast(), ...silent()]).toEqual(['已被主播静音无法取消', true, true, true])
  await act(() => anchor.host.mute('201', false))
  expect(silent()).toEqual([false, false, false])

  await act(() => first.guest.mute(true))
  await act(() => anchor.host.mute('201', true))
  await act(() => anchor.host.mute('201', false))
  expect(silent()).toEqual([true, true, true])

  await act(() => anchor.host.mute('201', true))
  await act(() => first.guest.hangUp())
  await link(first)
  expect(silent()).toEqual([false, false, false])
})

test('there are three seats, on every way to one', async () => {
  const { app, act, link, anchor, viewers } = await room(5)
  const [applicant, invited] = [viewers[3]!, viewers[4]!]
  await act(() => applicant.guest.apply())
  await act(() => anchor.host.invite('205'))
  for (const viewer of viewers.slice(0, 3)) await link(viewer)

  for (const [deed, words] of [
    [() => anchor.host.accept('204'), '人数已达上限'],
    [() => anchor.host.invite('204'), '忙线中'],
    [() => applicant.guest.apply(), '主播忙线中'],
  ] as const) {
    await act(deed)
    expect(app.toast()).toBe(words)
  }
  await act(() => invited.guest.accept())
  expect(guestsOf(anchor)).toEqual(['201', '202', '203'])
})

test('of four who are accepted, the one whose camera opens last finds no seat', async () => {
  const { act, link, anchor, viewers, first } = await room(4)
  let allow!: () => void
  vi.spyOn(first.stage.media, 'camera').mockReturnValueOnce(new Promise(done => (allow = done)))
  for (const viewer of viewers) await link(viewer)
  await act(allow)
  expect([first.guest.state, guestsOf(anchor)]).toEqual(['idle', ['202', '203', '204']])
})

test('a guest who refuses the camera declines', async () => {
  const { app, act, anchor, first } = await room()
  vi.spyOn(first.stage.media, 'camera').mockRejectedValueOnce(new PlatformError('refused', '没有权限'))
  await act(() => anchor.host.invite('201'))
  const toasts: unknown[] = []
  onTestFinished(watch(app.toast, words => toasts.push(words), { flush: 'sync' }))
  await act(() => first.guest.accept())
  expect(toasts).toEqual(['请打开摄像头权限', expect.stringMatching(/.拒绝了连麦邀请$/)])
  expect([first.guest.state, guestsOf(first), guestsOf(anchor), anchor.host.canInvite('201')]).toEqual(['idle', [], [], true])
  expect(webRtc.devices()).toHaveLength(ANCHORS_DEVICES)
})

test('a guest may begin without a camera, and switch it', async () => {
  const { act, link, anchor, first } = await room(1, { cameraAtFirst: false })
  await link(first)
  expect(anchor.stage.guests).toMatchObject([{ camera: false, sound: true }])
  await act(() => first.guest.switchCamera(true))
  expect(anchor.stage.guests).toMatchObject([{ camera: true }])
})

test("the anchor's switch reaches those who are there and those who come, and leaves a guest linked", async () => {
  const { act, link, anchor, first } = await room()
  await link(first)
  await act(() => anchor.host.allow(false))
  const late = await viewerOf(3, 203)
  expect([first.guest.allowed, late.guest.allowed, first.guest.state]).toEqual([false, false, 'linked'])
})

test('of a broken line everybody reads whose it is', async () => {
  const { app, act, first } = await room()
  const { on, emit } = emitter<RtcEvents>()
  expect(new Stage(first.group, { ...rtc.room('live'), on }).seats).toEqual([])
  await act(() => emit('entered', { userId: '202' }))
  for (const [userId, name] of [
    ['202', memberById(202)!.nickname],
    ['3', '主播'],
  ] as const) {
    await act(() => emit('unreachable', { userId }))
    expect(app.toast()).toBe(`${name}当前网络不佳`)
  }
})

test('a shared screen is a second picture beside the camera', async () => {
  await showPart(() => null, { as: CLIENT })
  const { on, emit } = emitter<RtcEvents>()
  const stage = new Stage(await showOf(3), { ...rtc.room('live'), on })
  emit('entered', { userId: '3' })
  emit('video', { userId: '3', on: true })
  emit('video', { userId: '3', on: true, stream: 'screen' })
  emit('video', { userId: '3', on: false })
  expect(stage.seats).toMatchObject([{ camera: false, screen: true }])
})
