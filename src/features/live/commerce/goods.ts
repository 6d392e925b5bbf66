import { isOk, listOf, quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import type { LiveRoomMessage } from '@/features/live/group/protocol'
import { storeCouponChoice } from '@/features/money/coupons/choice'
import { same } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { settings } from '@/platform/settings'
import {
  CartCondition,
  cartState,
  type FlashSaleItem,
  flashSaleOf,
  goodsDetail,
  type PushedGoods,
  pushedGoods,
  type RoomGoods,
  Shelves,
} from './api'
import { isSame } from './shelf'

export const CART_CERTIFICATION: Route = '/pages/min/authentication/Certification_ofo/Certification_ofo'

export interface GoodsRules {
  carousel?: boolean
  /** What the anchor explains is shown. */
  explained?: boolean
  /** Only on an anchor's page. */
  seller?: {
    /** Where an anchor who doesn't qualify for a cart is sent. */
    qualifyAt: Route
    namesRoom?: boolean
  }
}

interface Events {
  cartWanted: []
  /** The room's list of goods is stale. */
  changed: []
  /** The anchor is on air: a sale that runs already has yet to be announced. */
  showOpened: []
}

const SALE_ANNOUNCED_AFTER = 3000
/** A timer set any further ahead would fire at once. */
const LONGEST_WAIT = 2 ** 31 - 1

/** What a room sells: the carousel, the way to the cart, and flash sales. */
export class Goods extends RoomPart<Events> {
  pushed: PushedGoods[] = []
  /** The sale whose card is shown. */
  flashSale?: FlashSaleItem = undefined
  explained?: FlashSaleItem = undefined
  /** Counts the explanations: a late answer about an earlier one is dropped. */
  private explanation = 0
  certification: Numeric = 0

  constructor(
    group: RoomGroup,
    private rules: GoodsRules,
  ) {
    super(group)
    if (rules.explained) group.hear('Prexain', ({ type, id }) => (Number(id) ? this.explain(type, id) : this.closeExplained()))
    if (!rules.seller) group.hear('seckill', message => this.saleChanged(message))
    else
      group.when('joined', () => {
        void quietly(this.checkCart({ tapped: false }))
        this.timers.later('opening', SALE_ANNOUNCED_AFTER, () => this.emit('showOpened'))
      })
  }

  get sells() {
    return same(this.certification, CartCondition.open) || this.alwaysSells
  }

  async load() {
    const answer = this.rules.carousel && (await quietly(pushedGoods()))
    if (answer && isOk(answer)) this.pushed = listOf(answer.response_data)
  }

  /** No coupon that a buyer chose for something else carries over. */
  openCart() {
    if (!this.rules.seller) storeCouponChoice(0, 0)
    this.emit('cartWanted')
  }

  /** Whether the anchor may use the cart. After a tap it opens, or the page where it is applied for. */
  async checkCart({ tapped = true } = {}) {
    const { seller } = this.rules
    const answer = await withLoading('加载中', cartState({ roomnumber: seller?.namesRoom ? this.group.id : undefined }))
    const code = Number(answer.code)
    if (this.group.isOver) return
    if (code === CartCondition.open) {
      this.certification = code
      if (tapped) this.openCart()
    } else if (code !== CartCondition.unqualified && code !== CartCondition.unopened) succeeded(answer)
    else if (this.alwaysSells) this.openCart()
    else if (tapped) pages.open((code === CartCondition.unqualified && seller?.qualifyAt) || CART_CERTIFICATION)
  }

  closeFlashSale() {
    this.flashSale = undefined
  }

  closeExplained() {
    this.explanation++
    this.explained = undefined
  }

  /** Renews the cards that show the item. One that the buyer has closed stays closed. */
  async bought(item: RoomGoods) {
    const { explained, flashSale } = this
    if (explained && isSame(item)(explained)) await this.explain(item.type, item.item_id)
    if (flashSale && isSame(item)(flashSale)) await this.saleChanged({ type: item.type, id: item.item_id, shelves: Shelves.on })
    else this.emit('changed')
  }

  private async explain(type: Numeric, id: Numeric) {
    const explanation = ++this.explanation
    const answer = await quietly(goodsDetail({ type, id }))
    this.group.heed(answer)
    if (explanation === this.explanation && answer?.data && isOk(answer)) this.explained = answer.data
  }

  private get alwaysSells() {
    return settings.cartAnchors.some(id => same(id, this.group.ownerId))
  }

  private async saleChanged({ type, id, shelves }: Pick<LiveRoomMessage<'seckill'>, 'type' | 'id' | 'shelves'>) {
    const answer = await quietly(flashSaleOf({ type, id, shelves }))
    if (!answer?.data || !isOk(answer)) return
    const item = answer.data
    this.flashSale = same(shelves, Shelves.on) && !same(item.limit_time, 0) ? item : undefined
    this.emit('changed')
    this.timers.later('sale', Math.min(LONGEST_WAIT, (Number(item.time_remaining) || 0) * 1000), () => {
      this.closeFlashSale()
      this.emit('changed')
    })
  }
}
