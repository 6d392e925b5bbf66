import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { joinLuckyBag, luckyBagDetail, METHODS, offerLuckyBag } from '@/features/live/bags/api'
import { drawLuckyBag, luckyBagWinners } from '@/features/live/commerce/api'
import { setFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { beginShow, closeShow, letIn, roomOf } from '@server/world/live/lives'
import { luckyBags } from '@server/world/live/luckyBags'
import { offersIn } from '@server/world/live/offers'
import { bills } from '@server/world/money/wallet'
import { daysAgo, resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [ANCHOR, VIEWER, OUTSIDER] = [3, 4, 5]
const room = () => roomOf(ANCHOR)!
const coinsOf = (id: number) => memberById(id)!.coins / 100
const asking = (t: string, txt = '') => ({ participant_data: JSON.stringify([{ t, check: 1, txt }]) })
const bag = () => ({ lucky_id: luckyBags().at(-1)!.id })
const join = async (id = VIEWER) => (await ask(id, joinLuckyBag, bag())).code

function publish(more: object = {}, by = ANCHOR) {
  const terms = { per_price: '2', win_count: '3', participant_type: 1, participant_data: '[]', countdown: 1 }
  return ask(by, offerLuckyBag, { roomnumber: room().number, ...terms, ...more })
}

afterEach(() => void vi.useRealTimers())
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout'] })
  resetWorld()
  beginShow(room(), 'pushed')
  letIn(room(), VIEWER)
})

test.for([
  ['by a viewer', {}, VIEWER],
  ['beyond the balance', { per_price: '999' }, ANCHOR],
  ['of less than nothing', { per_price: '-5' }, ANCHOR],
  ['for half a winner', { win_count: '0.5' }, ANCHOR],
  ['with an unknown countdown', { countdown: 3 }, ANCHOR],
  ['with unreadable methods', { participant_data: '{' }, ANCHOR],
  ['for nobody', { win_count: '0' }, ANCHOR],
  ['whose amount is a formula', { per_price: '1e2' }, ANCHOR],
  ['that asks for an endless comment', asking(METHODS.comment, '长'.repeat(21)), ANCHOR],
  ['that asks for an empty comment', asking(METHODS.comment, ' '), ANCHOR],
] as const)('a bag %s is refused, and costs nothing', async ([, more, by]) => {
  expect([(await publish(more, by)).code, luckyBags(), coinsOf(ANCHOR)]).toEqual([0, [], 860])
})

const follow = () => setFollowing(VIEWER, ANCHOR, true)
const comment = (text: string, at = daysAgo(0)) => room().show!.lines.push({ id: text, memberId: VIEWER, text, at })

test.for<[string, object, () => unknown]>([
  ['fans', { participant_type: 2 }, follow],
  ['followers', asking(METHODS.follow), follow],
  ['sharers', asking(METHODS.share), () => (letIn(room(), VIEWER).shared = true)],
  ['commenters', asking(METHODS.comment, '辛苦了'), () => comment('辛苦了')],
])('a bag for %s takes only them', async ([, terms, qualify]) => {
  comment('辛苦了', daysAgo(0) - 60)
  await publish(terms)
  comment('你好')
  expect(await join()).toBe(0)
  qualify()
  expect(await join()).toBe(1)
})

test('only the anchor draws early, once; the winner is paid, and the rest goes back', async () => {
  await publish()
  expect([(await publish()).code, coinsOf(ANCHOR), offersIn(room(), memberById(VIEWER)!).luckybag]).toMatchObject([0, 854, bag()])
  expect([await join(), await join(), await join(ANCHOR), await join(OUTSIDER)]).toEqual([1, 1, 0, 0])
  expect((await ask(VIEWER, luckyBagDetail, bag())).data).toMatchObject({
    join_count: 1,
    total_price: 6,
    is_joined: 1,
    is_host: 0,
  })

  const codes: unknown[] = []
  for (const asker of [VIEWER, ANCHOR, ANCHOR, VIEWER]) codes.push((await ask(asker, drawLuckyBag, bag())).code)
  expect([codes, await join(), offersIn(room(), memberById(VIEWER)!).luckybag]).toEqual([[0, 1, 1, 1], 2, undefined])
  expect([coinsOf(VIEWER), coinsOf(ANCHOR)]).toEqual([2, 858])
  expect(bills().slice(0, 3)).toMatchObject([
    { member: ANCHOR, direction: 'in', fen: 400 },
    { member: VIEWER, direction: 'in', fen: 200 },
    { member: ANCHOR, direction: 'out', fen: 600 },
  ])
})

test('who was not let in learns nothing of a bag or its winners', async () => {
  await publish()
  await join()
  await ask(ANCHOR, drawLuckyBag, bag())
  const answers = [await ask(OUTSIDER, luckyBagDetail, bag()), await ask(OUTSIDER, luckyBagWinners, bag())]
  expect(answers).toEqual(Array(2).fill({ code: 0, msg: '请先进入直播间' }))
})

test('a bag that nobody has joined goes back whole at its time, without anyone asking', async () => {
  await publish({ per_price: '215', win_count: '4' })
  vi.advanceTimersByTime(179_000)
  expect(coinsOf(ANCHOR)).toBe(0)
  vi.advanceTimersByTime(1000)
  expect(coinsOf(ANCHOR)).toBe(860)
})

test('after its show a bag takes nobody more, is drawn at its time, and has no more winners than places', async () => {
  const viewers = [201, 202, 203, 204, 205]
  await publish()
  for (const id of viewers) {
    letIn(room(), id)
    await join(id)
  }
  closeShow(room())
  expect(await join()).toBe(2)
  vi.advanceTimersByTime(180_000)
  const { winners = [] } = (await ask(VIEWER, luckyBagWinners, bag())).data!
  expect(new Set(winners.map(winner => winner.member_id)).size).toBe(3)
  expect([viewers.map(coinsOf).sort(), coinsOf(ANCHOR)]).toEqual([[0, 0, 2, 2, 2], 854])
})
