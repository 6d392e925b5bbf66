/** A room's cart: its goods, their shelving and flash sales, and the orders that only a cart places. */
import { toFen } from '@/core/money'
import * as api from '@/features/live/commerce/api'
import * as buying from '@/features/live/purchase/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, Refusal, refuse } from '@server/frame'
import { type Member, memberById } from '@server/world/account/members'
import { owns } from '@server/world/courses/studies'
import { goodsRow } from '@server/world/live/goodsRows'
import { isLetIn, liveProducts, roomByNumber, roomOnAir } from '@server/world/live/lives'
import { hasCart } from '@server/world/live/offers'
import {
  entryOf,
  isOpen,
  pushedGoods,
  runningSale,
  type ShelfEntry,
  shelfOf,
  shelves,
  takeOffShelf,
  type Ware,
} from '@server/world/live/shelves'
import { forAnchor, NO_ROOM } from '@server/world/live/talk'
import { createOrder } from '@server/world/orders/orders'
import * as seats from '@server/world/orders/seats'
import { daysAgo, nextId } from '@server/world/state'
import { shopOf } from '@server/world/stores/shops'

const { GoodsType, Shelves } = api
const NO_GOODS = refuse('商品不存在')
const LONGEST_SALE_MINUTES = 1440

const allowsSale = ({ type }: ShelfEntry) =>
  [GoodsType.consultation, GoodsType.package, GoodsType.course].some(one => one === type)

/** Whether the member has this already, if it can be bought only once. */
function has(member: Member | undefined, { type, id }: Ware) {
  if (type === GoodsType.course || type === GoodsType.platformCourse) return owns(member?.id, id)
  const live = type === GoodsType.live && liveProducts().find(one => one.id === id)
  return !!live && seats.holdsTicket(member, live)
}

function rowOf(entry: ShelfEntry, member: Member | undefined): (api.RoomGoodsItem & api.FlashSaleItem) | undefined {
  const row = goodsRow(entry)
  const { sale, onShelf } = entry
  const { fen, endsAt = 0 } = runningSale(entry) ?? {}
  return (
    row && {
      ...row,
      nickname: memberById(entry.anchorId)?.nickname,
      shelves: onShelf ? Shelves.on : Shelves.off,
      is_buy: Number(has(member, entry)),
      ffs: Number(onShelf && !!entry.explained),
      set_seckill: Number(allowsSale(entry)),
      seckill_id: sale?.id ?? '',
      limit_time: sale && isOpen(sale) ? sale.minutes : 0,
      is_seckill: Number(!!fen),
      ...(fen && { price: fen, old_price: row.price, seckill_end_time: endsAt, time_remaining: endsAt - daysAgo(0) }),
    }
  )
}

answer(api.pushedGoods, () => ({
  response_data: pushedGoods().flatMap(ware => {
    const row = goodsRow(ware)
    return row ? { ...row, icon: row.thumb } : []
  }),
}))

for (const list of [api.shopGoods, api.roomGoods])
  answer(list, (fields, member) => {
    const room = roomByNumber(fields.group_id)
    if (!room) return NO_ROOM
    const anchor = memberById(room.anchorId)!
    const seesAll = fields.master === '1' && member === anchor
    const rows = (hasCart(anchor) ? shelfOf(anchor.id) : [])
      .filter(({ onShelf, type }) => (onShelf || seesAll) && (!Number(fields.type) || type === fields.type))
      .flatMap(entry => rowOf(entry, member) ?? [])
    return { ...paged(rows, fields), shopname: shopOf(anchor.id)?.name ?? `${anchor.nickname}的小店` }
  })

// The question names no room: of two that have the item on sale, it means the one that the member is in.
answer(api.flashSaleOf, ({ type, id }, member) => {
  const onSale = shelves().filter(entry => entry.type === type && same(entry.id, id) && runningSale(entry))
  const entry = onSale.find(({ anchorId }) => isLetIn(roomOnAir(anchorId)!, member?.id)) ?? onSale[0]
  return { data: (entry && rowOf(entry, member)) ?? { type, item_id: id, limit_time: 0 } }
})

answer(api.goodsDetail, ({ type, id }, member) => {
  const entry = shelves().find(one => one.type === type && same(one.id, id))
  const row = entry ? rowOf(entry, member) : goodsRow({ type, id: Number(id) })
  return row ? { data: row } : NO_GOODS
})

function ownEntry(anchor: Member, { type, item_id }: { type: string; item_id: string }) {
  if (!hasCart(anchor)) return refuse('只有开通小黄车的主播可以进行此操作')
  return entryOf(anchor.id, type, item_id) ?? NO_GOODS
}

forMembers(api.putOnShelf, (fields, anchor) => {
  const entry = ownEntry(anchor, fields)
  if (entry instanceof Refusal) return entry
  entry.onShelf = true
})

forMembers(api.takeOffShelf, (fields, anchor) => {
  const entry = ownEntry(anchor, fields)
  return entry instanceof Refusal ? entry : takeOffShelf(entry)
})

forAnchor(api.explainGoods, 'group_id', (fields, room) => {
  const entry = ownEntry(memberById(room.anchorId)!, fields)
  if (entry instanceof Refusal) return entry
  const begins = !entry.explained
  for (const other of shelfOf(room.anchorId)) other.explained = begins && other === entry
})

forMembers(api.flashSaleSettings, (fields, anchor) => {
  const entry = ownEntry(anchor, fields)
  if (entry instanceof Refusal) return entry
  const { sale } = entry
  return { data: sale && { seckill_id: sale.id, price: sale.fen, num: sale.pieces, time: sale.minutes } }
})

forAnchor(api.setFlashSale, 'roomnumber', (fields, room) => {
  const entry = ownEntry(memberById(room.anchorId)!, fields)
  if (entry instanceof Refusal) return entry
  if (!allowsSale(entry)) return refuse('该商品不支持秒杀')
  const [fen, pieces, minutes] = [toFen(fields.price), Number(fields.num), Number(fields.time)]
  if (!(fen > 0 && fen < Number(goodsRow(entry)?.price))) return refuse('秒杀价格须低于原始价格')
  if (!Number.isInteger(pieces) || pieces < 1) return refuse('秒杀数量不正确')
  if (!Number.isInteger(minutes) || minutes < 1 || minutes > LONGEST_SALE_MINUTES) return refuse('秒杀限时最长24小时')
  entry.sale = { id: entry.sale?.id ?? nextId(), fen, pieces, minutes, orders: [] }
})

answer(buying.liveShopId, ({ roomnumber }) => ({ small_shop_id: roomByNumber(roomnumber)?.anchorId ?? 0 }))

forMembers(buying.orderTicket, ({ live_id }, buyer) => {
  const product = liveProducts().find(({ id }) => same(id, live_id))
  if (!product) return NO_GOODS
  const order = seats.orderTicket({ live: product, anchorId: product.anchorId }, buyer)
  return typeof order === 'string' ? refuse(order) : { response_data: { sn: order.sn, price: order.fen } }
})

forMembers(buying.orderPointsMembership, ({ id }, buyer) => {
  const { fen, title, ...plan } = seats.POINTS_MEMBERSHIP
  if (!same(id, plan.id)) return NO_GOODS
  const obstacle = seats.whyNoPointsMembership(buyer)
  if (obstacle) return refuse(obstacle)
  return { sn: createOrder(seats.pointsMembership, buyer, { title: `开通${title}`, fen, detail: undefined }).sn, price: fen }
})
