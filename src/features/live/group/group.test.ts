import { roomOf } from '@server/world/live/lives'
import { sayInRoom } from '@server/world/live/talk'
import { showPart } from '@test/app'
import { clock, groupOf, showOf } from '@test/live'
import { peer } from '@test/peers'
import { expect, onTestFinished, test } from 'vitest'
import { PLAYER } from '@/features/live/room/hosts'
import { type GroupRules, PUSHED, RoomGroup } from './group'
import { encode } from './protocol'

test('a client of its own follows a room with a numeric number, and what came before its gate opens waits', async () => {
  const app = await showPart(() => null)
  roomOf(3)!.number = '880003'
  const anchor = await showOf(3)
  const rules: GroupRules = { timetable: { firstLook: 0, pollFrom: 0, pollEvery: 60_000, ready: 200 }, gated: 'all' }
  const group = new RoomGroup({ id: 880003, im: await peer('201'), clock, rules, broadcast: { kind: PUSHED } })
  onTestFinished(() => group.leave())
  const lines: string[] = []
  group.hear('line', ({ text }) => lines.push(text))

  await group.join()
  await anchor.say('刚开播')
  await app.wait()
  expect(lines).toEqual([])
  await app.wait(200)
  await anchor.say('晚上好')
  await app.wait()
  expect([lines, group.myId, group.ownerId, group.online]).toEqual([['刚开播', '晚上好'], '201', '3', 2])
})

test('what cannot be read stops nothing that comes after it', async () => {
  const app = await showPart(() => null)
  const anchor = await showOf(3)
  const member = await groupOf(201, 3, PLAYER)
  await member.join()
  const heard: string[] = []
  for (const kind of ['line', 'official', 'praise', 'gift'] as const) anchor.hear(kind, () => heard.push(kind))

  sayInRoom(roomOf(3)!, '{"type":"close"')
  await member.say({ toString: 1 } as never)
  for (const data of ['{', { type: 'praise' } as never, '{"type":"gift","gift_id":[1]}']) member.tell({ data, high: true })
  member.tell(encode.praise())
  await app.wait()
  expect(heard).toEqual(['praise'])
})
