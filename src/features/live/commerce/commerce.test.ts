import { watchingShow } from '@test/live'
import { expect, test, vi } from 'vitest'
import { encode } from '@/features/live/group/protocol'
import { INTERACTIVE_ANCHOR, PUSHER } from '@/features/live/room/hosts'
import { Coupons } from './coupons'
import { CART_CERTIFICATION, Goods } from './goods'
import { LuckyBags } from './luckyBags'

const MEMBERSHIP = '/pages/vipinfo/index/index'

test('a coupon is listed once, and leaves every page when it is gone', async () => {
  const { act, announce, anchor, room } = await watchingShow()
  room.coupons.cards = []
  const others = new Coupons(anchor)
  anchor.openGate()
  for (const id of [7, '7', 8]) await announce({ type: 'coupons', data: { id, title: '代金券' } })
  expect(room.coupons.cards).toMatchObject([{ id: 7, title: '代金券', is_receive: 0, jiacan: 1 }, { id: 8 }])

  room.popups.open('Modal_Coupon')
  await act(() => others.gone({ id: '7' }))
  expect([room.coupons.cards.length, room.popups.isOpen('Modal_Coupon')]).toEqual([1, true])
  await act(() => room.coupons.gone({ id: 8 }))
  expect([others.cards, room.popups.isOpen('Modal_Coupon')]).toEqual([[], false])
})

test("a flash sale's card stays for its time, and goes at once when the item leaves the shelf", async () => {
  const sale = { code: 1, data: { title: '睡眠课', limit_time: 2, time_remaining: 120 } }
  const { app, act, anchor, room } = await watchingShow({ replies: { getShopCarInfoBySecKill: sale } })
  const shelve = (shelves: number) => act(() => anchor.tell(encode.seckill(3, 9, shelves)))
  const changed = vi.fn()
  room.goods.on('changed', changed)

  await shelve(1)
  expect(app.requests('getShopCarInfoBySecKill')[0]!.fields).toMatchObject({ type: '3', id: '9', shelves: '1' })
  await shelve(2)
  expect(room.goods.flashSale).toBeUndefined()
  await app.wait(60_000)
  await shelve(1)
  await app.wait(119_000)
  expect([room.goods.flashSale?.title, changed.mock.calls.length]).toEqual(['睡眠课', 3])
  await app.wait(1000)
  expect([room.goods.flashSale, changed.mock.calls.length]).toEqual([undefined, 4])
})

test.for([
  [PUSHER, 1, true, MEMBERSHIP],
  [INTERACTIVE_ANCHOR, 1, true, CART_CERTIFICATION],
  [PUSHER, 3, true, CART_CERTIFICATION],
  [PUSHER, 2, true, 'the cart'],
  [PUSHER, 2, false, undefined],
  [PUSHER, 1, false, undefined],
] as const)('the condition of the cart: case %#', async ([host, code, tapped, opens]) => {
  const { app, act, anchor } = await watchingShow({ replies: { lookCondition: { code } }, gateOpen: false })
  const goods = new Goods(anchor, host.goods)
  let cart: string | undefined
  goods.on('cartWanted', () => (cart = 'the cart'))
  await act(() => goods.checkCart({ tapped }))
  expect([cart ?? app.routes()[2], goods.sells, app.toast()]).toEqual([opens, code === 2, undefined])
  if (opens === CART_CERTIFICATION) expect(app.text()).toMatch(/^小黄车认证/)
})

test("a lucky bag counts down; then the anchor's page draws, and a viewer's hears the result", async () => {
  const winners = { total_win_count: 1, winners: [{ member_id: 1, win_price: 5 }] }
  const replies = { drawLuckybag: { code: 1 }, getWinList: { code: 1, data: winners } }
  const { app, announce, anchor, room } = await watchingShow({ replies })
  const [viewers, anchors] = [room.luckyBag!, new LuckyBags(anchor, PUSHER.luckyBag!)]
  const listed = vi.fn()
  anchors.on('winners', listed)

  await announce({ type: 'luckybag', news: { lucky_id: 1, countdown: 3700 } })
  await app.wait(1000)
  expect([viewers.shown, viewers.timeLeft]).toEqual([true, '01:39'])
  await announce({ type: 'luckybag', news: { lucky_id: 2, countdown: 3 } })
  room.popups.open('lucky-bag-box')
  await app.wait(3000)
  expect([viewers.shown, viewers.timeLeft]).toEqual([true, '00:00'])
  await app.wait(5000)
  expect([viewers.shown, room.popups.names]).toEqual([false, []])
  expect(app.requests('drawLuckybag').map(({ fields }) => fields.lucky_id)).toEqual(['2'])
  expect(listed).toHaveBeenCalledExactlyOnceWith(winners)

  await announce({ type: 'luckybag_draw', win_list: [{ member_id: 2, win_price: 9 }] })
  expect(app.toast()).toBe('很遗憾，您未中奖')
  await announce({ type: 'luckybag_draw', win_list: winners.winners })
  await app.wait(300)
  expect([room.popups.names, room.popups.payload('dd_lq')]).toEqual([['dd_lq'], 5])
})
