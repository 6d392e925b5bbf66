import { listOf, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { encode } from '@/features/live/group/protocol'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import {
  putOnShelf,
  roomGoods,
  type RoomGoods,
  type RoomGoodsItem,
  type SeckillSettings,
  setFlashSale,
  Shelves,
  shopGoods,
  takeOffShelf,
} from './api'

/** The server's clock ends a sale: the list is read a little after it. */
const READ_AFTER_SALE = 5000

export const isSame = (one: RoomGoods) => (other: RoomGoods) => same(one.type, other.type) && same(one.item_id, other.item_id)
const isTimed = (item: RoomGoodsItem) => !!Number(item.limit_time)

/** The goods of a room's carts. The anchor shelves them and puts them on sale, which the room is told of. */
export class Shelf extends RoomPart<{ shareProduct: [item: RoomGoodsItem] }> {
  readonly cart = useLoading(
    () => shopGoods(this.question()),
    ({ data, shopname }) => ({ items: listOf(data), shopname }),
  )
  /** The list of a room that is run from a browser. */
  readonly allGoods = useLoading(
    () => roomGoods(this.question()),
    ({ data }) => ({ items: listOf(data) }),
  )
  /** Picks the sale that is to be announced from the next list that arrives. */
  private toAnnounce?: (item: RoomGoodsItem) => boolean

  constructor(
    group: RoomGroup,
    private room: { role: 'anchor' | 'viewer'; isLive: boolean },
  ) {
    super(group)
  }

  async reload() {
    await this.cart.again()
    if (this.cart.state !== 'ready' || !this.toAnnounce) return
    const item = this.cart.value?.items.find(this.toAnnounce)
    this.toAnnounce = undefined
    if (!item || !same(item.shelves, Shelves.on) || !isTimed(item)) return
    this.timers.later('sale', (Number(item.time_remaining) || 0) * 1000 + READ_AFTER_SALE, () => this.reload())
    this.tellRoom(item, Shelves.on)
  }

  /** Without an item, the first sale that runs. */
  announceSale(item?: RoomGoods) {
    this.toAnnounce = item ? isSame(item) : ({ is_seckill }) => same(is_seckill, 1)
    return this.reload()
  }

  async shelve(item: RoomGoodsItem, shelves: (typeof Shelves)[keyof typeof Shelves], place: number) {
    const up = shelves === Shelves.on
    const answer = await (up ? putOnShelf : takeOffShelf)({ ...this.named(item), ins: place })
    if (!succeeded(answer)) return
    const movesSale = !!item.seckill_id && isTimed(item) && this.room.isLive
    Object.assign(this.cart.value?.items.find(isSame(item)) ?? {}, { shelves }, movesSale && { is_seckill: Number(up) })
    void toast(up ? '上架成功' : '下架成功')
    if (!movesSale) return
    if (up) return this.announceSale(item)
    this.tellRoom(item, shelves)
    await this.reload()
  }

  /** `price` is in CNY. */
  async setSale(item: RoomGoods, settings: SeckillSettings) {
    const { isLive } = this.room
    const answer = await withLoading('', setFlashSale({ ...this.named(item), roomnumber: this.group.id, ...settings }))
    if (!succeeded(answer)) return
    void toast(isLive ? '发布成功' : '保存成功')
    if (isLive) void this.announceSale(item)
  }

  share(item: RoomGoodsItem) {
    this.emit('shareProduct', item)
  }

  private named({ type, item_id }: RoomGoods) {
    return { type, item_id, live_status: Number(this.room.isLive) }
  }

  private tellRoom({ type, item_id }: RoomGoods, shelves: number) {
    this.group.tell(encode.seckill(type, item_id, shelves))
  }

  private question() {
    const master: 1 | 2 = this.room.role === 'anchor' ? 1 : 2
    return { type: 0, master, page: 1, limit: 100, member_id: this.group.ownerId, group_id: this.group.id }
  }
}
