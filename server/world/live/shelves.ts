/** What anchors sell in their rooms, and their flash sales. A room's shop is known by its anchor's id. */
import { GoodsType } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'
import { beforeAnswering } from '../../frame'
import { allPackages, allServices, Mode } from '../counselling/counsellors'
import { Def } from '../money/coupons'
import { allCourses } from '../courses/courses'
import { roomOnAir } from './lives'
import type { Order } from '../orders/orders'
import { daysAgo, SEEDS_FROM, state } from '../state'

/** One thing from any of the catalogues. */
export interface Ware {
  type: string
  id: number
}

export interface ShelfEntry extends Ware {
  anchorId: number
  onShelf: boolean
  /** Its anchor explains it now. */
  explained?: boolean
  sale?: FlashSale
}

export interface FlashSale {
  id: number
  fen: number
  pieces: number
  minutes: number
  /** Unix seconds. Not set while the sale waits for its item to be offered in a running show. */
  endsAt?: number
  /** Those that got its price, each with the pieces that it takes. */
  orders: { order: Order; pieces: number }[]
}

const PLATFORM_COURSE: Ware = { type: GoodsType.platformCourse, id: 7 }
/** Its buyer pays whoever shared the room, outside the app. */
export const SOLD_OUTSIDE: Ware = { type: GoodsType.sharersGoods, id: SEEDS_FROM.live + 140 }
const GOLD_MONTH: Ware = { type: GoodsType.membership, id: 13 }

/** The platform's own choice, the same in every room. */
export const pushedGoods = state<Ware[]>(() => [PLATFORM_COURSE, GOLD_MONTH])

const oneOfEveryKind = (anchorId: number, place: number): Ware[] => [
  { type: GoodsType.course, id: allCourses().find(course => course.teacherId === anchorId && course.price > 0)!.id },
  { type: GoodsType.consultation, id: allServices().find(one => one.counsellorId === anchorId && one.mode === Mode.booked)!.id },
  { type: GoodsType.package, id: allPackages().find(one => one.counsellorId === anchorId)!.id },
  { type: GoodsType.live, id: 1 + place },
  PLATFORM_COURSE,
  GOLD_MONTH,
  { type: GoodsType.offlineClass, id: 302 },
  { type: GoodsType.pointsMembership, id: 1 },
  { type: GoodsType.coupon, id: Def.course.id },
]

export const shelves = state(() =>
  [3, 102].flatMap((anchorId, place) =>
    [...oneOfEveryKind(anchorId, place), ...(anchorId === 3 ? [SOLD_OUTSIDE] : [])].map((ware): ShelfEntry => ({
      ...ware,
      anchorId,
      onShelf: true,
    })),
  ),
)

export const shelfOf = (anchorId: unknown) => shelves().filter(entry => same(entry.anchorId, anchorId))
export const entryOf = (anchorId: unknown, type: string, id: unknown) =>
  shelfOf(anchorId).find(entry => entry.type === type && same(entry.id, id))

const isOffered = ({ onShelf, anchorId }: ShelfEntry) => onShelf && !!roomOnAir(anchorId)

beforeAnswering(() => {
  for (const entry of shelves()) if (entry.sale && isOffered(entry)) entry.sale.endsAt ??= daysAgo(0) + entry.sale.minutes * 60
})

const piecesLeft = (sale: FlashSale) =>
  sale.orders.reduce((left, { order, pieces }) => (order.status === 'paid' ? left - pieces : left), sale.pieces)

export const whyTooFew = (sale: FlashSale | undefined, pieces: number) =>
  sale && piecesLeft(sale) < pieces ? `秒杀仅剩${piecesLeft(sale)}份` : undefined

/** It has pieces and time left, whether it runs or still waits. */
export const isOpen = (sale: FlashSale) => (sale.endsAt ?? Infinity) > daysAgo(0) && piecesLeft(sale) > 0

export const runningSale = (entry: ShelfEntry | undefined) =>
  entry?.sale && isOffered(entry) && isOpen(entry.sale) ? entry.sale : undefined

export function takeOffShelf(entry: ShelfEntry) {
  const interrupted = runningSale(entry)
  if (interrupted) interrupted.endsAt = undefined
  entry.onShelf = false
}

const IN_LIVE_ROOM = '2'

/** The entry through which an order has come from the cart of a room that is on air. */
export function orderedFrom(fields: { is_live?: string; small_shop_id?: string }, type: string, id: number) {
  const entry = fields.is_live === IN_LIVE_ROOM ? entryOf(fields.small_shop_id, type, id) : undefined
  return entry && isOffered(entry) ? entry : undefined
}

/**
 * The type under which a room on air sells the thing that was ordered there, from its cart or as the platform's choice.
 * A room prices by rules of its own.
 */
export function soldInRoomAs(fields: { is_live?: string; small_shop_id?: string }, id: number, ...types: string[]) {
  if (fields.is_live !== IN_LIVE_ROOM || !roomOnAir(fields.small_shop_id)) return
  const wares = [...shelfOf(fields.small_shop_id).filter(({ onShelf }) => onShelf), ...pushedGoods()]
  return wares.find(ware => ware.id === id && types.includes(ware.type))?.type
}

/** An order at a sale's price takes its pieces when it is paid, and can be paid only while that sale runs. */
export function bindToSale(order: Order, entry: ShelfEntry | undefined, pieces = 1) {
  const sale = runningSale(entry)
  if (!sale) return
  sale.orders.push({ order, pieces })
  order.lapsed = () => {
    if (!piecesLeft(sale)) return '已售罄'
    return runningSale(entry) === sale ? whyTooFew(sale, pieces) : '秒杀已结束，请重新下单'
  }
}
