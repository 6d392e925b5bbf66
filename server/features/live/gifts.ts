import * as api from '@/features/live/gifts/api'
import { PayType } from '@/features/money/payment/payTypes'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, Refusal, refuse } from '@server/frame'
import { giftEffect, giftPicture } from '@server/samples/addresses'
import { payAnchor } from '@server/world/live/admission'
import { isLetIn, type Room, roomOfRecord } from '@server/world/live/lives'
import { createOrder, nobody, type OrderKind, orders, settle } from '@server/world/orders/orders'

/** Title, price in coins, picture, and the effect of those that have one. */
const CATALOGUE: [string, number, string, string?][] = [
  ['小花', 1, 'tulip'],
  ['热茶', 2, 'teacup-without-handle'],
  ['四叶草', 5, 'four-leaf-clover'],
  ['暖心', 10, 'sparkling-heart', 'hearts'],
  ['星光', 20, 'glowing-star', 'stars'],
  ['花雨', 66, 'cherry-blossom', 'petals'],
]

const GIFTS = CATALOGUE.map(([gift_title, coins, picture, effect], index) => ({
  gift_id: index + 1,
  gift_title,
  gift_img: giftPicture(picture),
  gift_url: effect ? giftEffect(effect) : '',
  gift_price: coins * 100,
  group_num: 1,
}))

/** The room itself tells its anchor. */
const giving: OrderKind<Room> = { paid: order => payAnchor(order, order.detail, '直播礼物收益'), concerns: nobody }

answer(api.roomGifts, paging => paged(GIFTS, paging))

forMembers(api.giveGift, ({ gift_id, quantity, record_id }, giver) => {
  const [gift, room] = [GIFTS.find(one => same(one.gift_id, gift_id)), roomOfRecord(record_id)]
  if (!gift || !/^[1-9]\d{0,3}$/.test(quantity)) return refuse('礼物不存在')
  if (!room) return refuse('直播已结束')
  if (room.anchorId === giver.id) return refuse('不能给自己送礼物')
  if (!isLetIn(room, giver.id)) return refuse('请先进入直播间')
  const fen = gift.gift_price * Number(quantity)
  const order = createOrder(giving, giver, { title: `直播礼物：${gift.gift_title}`, fen, detail: room })
  const outcome = settle(order, PayType.coins)
  if (!(outcome instanceof Refusal)) return { currency: giver.coins }
  orders().delete(order.sn)
  return outcome
})
