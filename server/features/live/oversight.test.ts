/** What the server sees to in a show, whatever the pages of its people do or leave undone. */
import { memberById } from '@server/world/account/members'
import { orderViewing, payViewing } from '@server/world/live/admission'
import { beginShow, letIn, roomOf } from '@server/world/live/lives'
import { ANCHOR, showPart } from '@test/app'
import { anchorOnAir, groupOf, viewerOf } from '@test/live'
import { participant, pushing, watching } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { describe, expect, test } from 'vitest'
import { CallType, encode, LinkMicRole } from '@/features/live/group/protocol'
import { INTERACTIVE_VIEWER } from '@/features/live/room/hosts'
import { editRoom } from '@/features/live/show/api'

const ROOM = 'LiveRoom10000003'
const start = () => showPart(() => null, { as: ANCHOR })

describe('a viewer sends', () => {
  const { invite, accept, decline, remove } = LinkMicRole

  /** The viewer has a bare line, which heeds no signal: only the server stands in its way. */
  async function room() {
    const app = await start()
    const [anchor, other] = [await anchorOnAir(3), await viewerOf(3, 2)]
    const groups = { anchor: anchor.group, other: other.group, viewer: await groupOf(1, 3, INTERACTIVE_VIEWER) }
    const line = participant('1', 'live')
    letIn(roomOf(3)!, 1)
    await Promise.all([groups.viewer.join(), line.join(ROOM)])

    async function say(by: keyof typeof groups, role: number, about = '1') {
      groups[by].tell(encode.signal(role, about))
      await app.wait()
    }
    async function isOnStageAs(role: 'anchor' | 'audience') {
      line.setRole(role)
      await app.wait()
      return !!other.stage.seatOf('1')
    }
    return { say, isOnStageAs }
  }

  test.for<[string, ['anchor' | 'viewer' | 'other', number, string?][], boolean]>([
    ['unasked', [], false],
    ['when invited', [['anchor', invite]], true],
    ['when accepted', [['anchor', accept]], true],
    ['when another is accepted', [['anchor', accept, '2']], false],
    ["on another viewer's word", [['other', accept]], false],
    [
      'after declining',
      [
        ['anchor', invite],
        ['viewer', decline],
      ],
      false,
    ],
  ])('%s', async ([, signals, sends]) => {
    const { say, isOnStageAs } = await room()
    for (const signal of signals) await say(...signal)
    expect(await isOnStageAs('anchor')).toBe(sends)
  })

  test('until they step down or are sent away, and not again by themselves', async () => {
    const { say, isOnStageAs } = await room()
    await say('anchor', accept)
    expect([await isOnStageAs('anchor'), await isOnStageAs('audience'), await isOnStageAs('anchor')]).toEqual([
      true,
      false,
      false,
    ])
    await say('anchor', accept)
    expect(await isOnStageAs('anchor')).toBe(true)
    await say('anchor', remove)
    expect(await isOnStageAs('anchor')).toBe(false)
  })
})

test("an anchor links into another's room only while invited", async () => {
  const app = await start()
  const [here, there] = [await anchorOnAir(3), await anchorOnAir(2)]
  const link = () => there.stage.media.link(ROOM, '3')
  there.group.tell(encode.invite(CallType.accept, there.group.id), here.asCandidate)
  await app.wait()
  await expect(link()).rejects.toThrow('无法与该主播连线')

  here.coHosting.invite(there.asCandidate)
  await app.wait(21_000)
  await expect(link()).rejects.toThrow('无法与该主播连线')

  here.coHosting.invite(there.asCandidate)
  await app.wait()
  await link()
  await expect(link()).rejects.toThrow('无法与该主播连线')
})

describe('a show whose anchor has gone', () => {
  test.for([false, true])('takes no payment and is closed, unless they come back: %s', async returns => {
    const app = await start()
    const room = Object.assign(roomOf(3)!, { access: { coins: 10, password: '', groups: [] } })
    beginShow(room, 'pushed')
    const order = orderViewing(room, memberById(1)!)
    ;(await pushing(ROOM, 3)).stop()
    await app.wait(60_000)
    expect(payViewing(order)).toMatchObject({ text: '主播暂时离开，请稍后再试' })
    if (returns) await pushing(ROOM, 3)
    await app.wait(61_000)
    payViewing(order)
    expect([!!room.show, order.status]).toEqual([returns, returns ? 'paid' : 'unpaid'])
  })

  test('puts its viewers out, but ends no show that was begun meanwhile', async () => {
    const app = await start()
    const [closed, replaced] = [await anchorOnAir(3), await anchorOnAir(2)]
    const viewer = await viewerOf(3, 1)
    for (const { stage } of [closed, replaced]) stage.stepDown()
    await app.wait(1000)
    const next = beginShow(roomOf(2)!, 'pushed')
    await app.wait(120_000)
    expect([roomOf(3)!.show, viewer.stage.state, roomOf(2)!.show]).toEqual([undefined, 'outside', next])
  })
})

test('a password that is set during a show takes the picture from those who were watching', async () => {
  const app = await start()
  beginShow(roomOf(3)!, 'pushed')
  letIn(roomOf(3)!, 1)
  const [, viewer] = [await pushing(ROOM, 3), await watching(ROOM, 1)]
  const texts = { roombg: '', roomtitle: '今晚', roomnotice: '', roomnotice1: '' }
  await editRoom({ ...texts, is_type: 1, roomnumber: ROOM, is_charge: 1, roomprice: '', password: '654321' })
  await app.wait()
  expect([viewer.heard, webRtc.flows('video')]).toEqual([['playing', 'closed'], 0])
})
