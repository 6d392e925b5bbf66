/** Whoever is blocked is gone: past a block between two members, no answer of this server names the one to the other. */
import { block } from '@/features/kit/people/api'
import { answeredPaths, watching } from '@server/frame'
import server from '@server/index'
import { allRoutes } from '@server/routeList'
import { memberById, tokenOf } from '@server/world/account/members'
import { resetWorld } from '@server/world/state'
import { ask } from '@test/asking'
import { expect, test } from 'vitest'

/** Somebody who has bought little, so that little has to stay. */
const READER = 201
const OTHERS = [1, 2, 3, 202]

/** What goes on naming them, and why. */
const STAYS = {
  'both have paid for it': [
    '/BelvProject/my_course_list',
    '/FloorClass/getClassInfoV1',
    '/LiveTicket/myLiveTicket',
    '/Myorder/myAllOrder',
    '/Myorder/my_order_list',
  ],
  'it tells whose an id is, which what was paid for needs': [
    '/AppMember/getIdentity',
    '/AppMember/getMemberIdentity',
    '/Lives/User/getUserInfo',
  ],
  'one earns by the other': ['/User/get_tuijianren'],
  'both accounts are linked by their owner': ['/User/getMemberSwitchList', '/user/user/member_switch'],
  'the platform lists its people': ['/OfficialWebsite/OfficialList', '/Store/storeMemberList'],
}

/** By the name of a field: what the screens' examples give it. */
const samples: Record<string, Set<string>> = { id: new Set(OTHERS.map(String)) }
for (const [name, value] of allRoutes().flatMap(({ query }) => Object.entries(query)))
  (samples[name] ??= new Set()).add(String(value))

/** Without a value it narrows no list. */
const NARROWS = /^page$|keyword|search|title|date/

const markOf = (id: number) => `〖${id}〗`
function fresh() {
  resetWorld()
  for (const id of OTHERS) {
    const mark = markOf(id)
    Object.assign(memberById(id)!, { nickname: mark, name: mark, head_img: mark })
  }
}

/** Whatever field the endpoint reads is empty at first, and then holds one sample after the other. */
async function answerTo(address: string, turn: number) {
  let [path, turns] = ['', 1]
  function valueOf(name: string) {
    if (/^(num|limit)$/.test(name)) return '99'
    if (NARROWS.test(name)) return ''
    const values = [...(samples[name] ?? samples.id!)]
    turns = Math.max(turns, values.length + 1)
    return turn ? values[(turn - 1) % values.length] : ''
  }
  watching.step = step => {
    path = step.path
    step.fields = new Proxy({}, { get: (_, name: string) => valueOf(name) })
    return () => {}
  }
  const body = new URLSearchParams({ access_token: tokenOf(memberById(READER)!) })
  const reply = await server.fetch(new Request(`http://local${address}`, { method: 'POST', body }))
  watching.step = undefined
  // The assistant's words go on until somebody has read them.
  const text = reply.headers.get('content-type')?.includes('event-stream') ? '' : await reply.text()
  return { path, turns, named: OTHERS.filter(id => text.includes(markOf(id))) }
}

test('past a block no answer names the other', async () => {
  const left = new Set<string>()
  for (const address of answeredPaths()) {
    fresh()
    const naming = new Map<number, number>()
    for (let turn = 0, last = 1; turn < last; turn++) {
      const { turns, named } = await answerTo(address, turn)
      last = Math.max(last, turns)
      for (const id of named) if (!naming.has(id)) naming.set(id, turn)
    }
    for (const [other, turn] of naming)
      for (const [by, blocked] of [
        [READER, other],
        [other, READER],
      ] as const) {
        fresh()
        await ask(by, block, { to_member_id: blocked })
        const { path, named } = await answerTo(address, turn)
        if (named.includes(other)) left.add(path)
      }
  }
  expect([...left].sort()).toEqual(Object.values(STAYS).flat().sort())
})
