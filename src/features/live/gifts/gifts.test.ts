import { groupOf, watchingShow } from '@test/live'
import { sentTwice, unheard } from '@test/network'
import { expect, test } from 'vitest'
import { encode } from '@/features/live/group/protocol'
import { PLAYER } from '@/features/live/room/hosts'
import { giveGift } from './api'
import { Gifts } from './gifts'

/** The ids of the seeded gifts; the last three have an effect, and cost 10, 20 and 66 coins. */
const [FLOWER, TEA, CLOVER, HEART, STARS, PETALS] = [1, 2, 3, 4, 5, 6] as const

async function room(o?: Parameters<typeof watchingShow>[0]) {
  const watching = await watchingShow(o)
  const { act, anchor, room } = watching
  const gifts = room.gifts!
  const anchors = new Gifts(anchor, 'anchor')
  const other = await groupOf(201, 3, PLAYER)
  await act(() => Promise.all([anchors.load(), other.join()]))
  return {
    ...watching,
    gifts,
    anchors,
    give: (id: number) => act(() => gifts.give(gifts.list[id - 1]!)),
    receive: (id: number, count = 1) => act(() => other.tell(encode.gift(id, count))),
  }
}

const shown = ({ banners }: Gifts) => banners.map(one => one && `${one.giver.userId} ${one.gift.gift_id} x${one.count}`)

test('three gifts make a combo at both ends, cost three coins, and leave the typed text alone', async () => {
  const { app, act, give, gifts, anchors, room: own } = await room()
  const { balance } = gifts
  own.chat.draft = '还没写完'
  own.popups.open('giftModal')
  await act(() => Promise.all([gifts.give(gifts.list[0]!), gifts.give(gifts.list[0]!)]))
  expect([gifts.repeating, own.popups.isOpen('giftModal')]).toEqual([false, true])
  await give(FLOWER)
  expect([gifts.repeating, own.popups.isOpen('giftModal')]).toEqual([true, false])
  expect([shown(gifts)[0], shown(anchors)[0], balance - gifts.balance]).toEqual(['1 1 x3', '1 1 x3', 300])
  expect([own.chat.rows.at(-1)?.content, own.chat.draft]).toEqual(['送出小花', '还没写完'])

  await app.wait(3700)
  await act(() => gifts.repeat())
  await app.wait(3700)
  expect(shown(gifts)).toEqual(['1 1 x4', undefined])
  await app.wait(100)
  expect([shown(gifts), gifts.repeating]).toEqual([[undefined, undefined], false])
})

test('a gift whose request arrives twice costs one', async () => {
  const { give, gifts } = await room({ replies: { brushGift: sentTwice(giveGift) } })
  const { balance } = gifts
  await give(HEART)
  expect(balance - gifts.balance).toBe(1000)
})

test('a gift that is sent again after a lost answer costs one, and the next one is another', async () => {
  const { app, give, gifts } = await room({ replies: { brushGift: unheard(giveGift) } })
  const { balance } = gifts
  await expect(give(HEART)).rejects.toThrow('网络连接失败')
  app.reply('brushGift', 'normal')
  await give(HEART)
  expect([balance - gifts.balance, shown(gifts)[0]]).toEqual([1000, '1 4 x1'])
  await give(HEART)
  expect(balance - gifts.balance).toBe(2000)
})

test('a refused gift shows and tells the room nothing', async () => {
  const { app, give, gifts, anchors } = await room({ replies: { brushGift: { code: 0, msg: '余额不足' } } })
  const { balance } = gifts
  await give(HEART)
  expect([app.toast(), gifts.balance, gifts.effect]).toEqual(['余额不足', balance, undefined])
  expect([...gifts.banners, ...anchors.banners].filter(Boolean)).toEqual([])
})

test('a gift that is answered after the end is paid, and shown no more', async () => {
  const { act, give, gifts, room: own, anchors } = await room()
  const { balance } = gifts
  await act(() => (void give(HEART), own.group.leave()))
  expect([balance - gifts.balance, gifts.effect]).toEqual([1000, undefined])
  expect([...gifts.banners, ...anchors.banners].filter(Boolean)).toEqual([])
})

test('a combo keeps its banner, and a paid gift that finds none is announced all the same', async () => {
  const { app, anchor, give, receive, gifts } = await room()
  const announced: unknown[] = []
  anchor.hear('gift', ({ from, gift_id }) => from.userId === '1' && announced.push(gift_id))
  await receive(FLOWER, 7)
  await receive(99)
  await app.wait(2000)
  await give(TEA)
  await give(CLOVER)
  expect([shown(gifts), announced]).toEqual([
    ['201 1 x7', '1 2 x1'],
    [TEA, CLOVER],
  ])
  await app.wait(2000)
  await give(TEA)
  await receive(TEA)
  expect(shown(gifts)).toEqual([undefined, '1 2 x2'])
})

test('a dearer effect takes over, its equal adds a play, and a cheaper one is left out', async () => {
  const { app, receive, gifts } = await room()
  await receive(HEART)
  await receive(STARS)
  const playing = gifts.effect!
  for (const gift of [HEART, FLOWER, STARS]) await receive(gift)
  expect([gifts.effect, playing.url]).toEqual([playing, gifts.list[STARS - 1]!.gift_url])

  gifts.effectEnded()
  await app.wait(300)
  expect(gifts.effect).toEqual({ url: playing.url, play: expect.toSatisfy(play => play !== playing.play) })
  gifts.effectEnded()
  expect(gifts.effect).toBeUndefined()
})

test("the anchor's block stops a viewer's effect and their switch, but not the anchor's own", async () => {
  const { app, act, receive, gifts, anchors } = await room()
  await receive(HEART)
  await act(() => anchors.switchAudienceEffects(false))
  await receive(PETALS)
  expect([gifts.effect, !!anchors.effect, gifts.switchEffects(true)]).toEqual([undefined, true, false])
  expect(app.toast()).toBe('主播已屏蔽礼物特效、音效')
  await act(() => anchors.switchAudienceEffects(true))
  expect(gifts.showsEffects).toBe(true)
})

test('iOS shows banners only', async () => {
  const { receive, gifts } = await room({ search: { device: 'ios' } })
  await receive(HEART)
  expect([shown(gifts)[0], gifts.effect]).toEqual(['201 4 x1', undefined])
})
