import { type Ref, ref, shallowReactive } from 'vue'
import { isOk, quietly, SILENT, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric, Outcome } from '@/core/endpoints'
import { refreshMember } from '@/core/memberRecord'
import { openMembership } from '@/features/kit/routes/openers'
import { GoodsType, type RoomGoods } from '@/features/live/commerce/api'
import { keepFittingCoupon, pickCoupon, useCouponChoice } from '@/features/money/coupons/choice'
import { BALANCE_ONLY, usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { liveShopId, OrderCode } from './api'
import { type Basket, basketOf } from './basket'
import { IN_LIVE_ROOM, kindOf } from './kinds'

/** The marker of a purchase in a consultation room. */
export const CONSULTATION_ROOM = 989

const SETTLED_READ_FOR = 600

/** What a purchase needs to know of the live room that it is made in. */
interface Venue {
  id: string
  ownerId: Numeric
  recordId: Numeric
  fromMemberId: Numeric
  isInteractive: boolean
  bought(item: RoomGoods): unknown
}

/** One purchase. A late reply is handled with the data of its own purchase, and never with that of the next. */
interface Sale {
  basket: Basket
  is_live: number
  sale_id: Numeric
  shopId(): Promise<Numeric>
}

/** Asks for the room's shop at once. The function that it gives asks again if that has failed. */
function shopOf({ id, recordId, isInteractive }: Venue) {
  const ask = () => liveShopId({ types: Number(isInteractive), roomnumber: id, record_id: recordId })
  const asked = quietly(ask())
  return async () => ((await asked) ?? (await ask())).small_shop_id ?? 0
}

export type Purchase = ReturnType<typeof usePurchase>

/** From an item to its paid order, in a live room or without one. The host places `<PurchasePopup :purchase />`. */
export function usePurchase(open: Ref<boolean> = ref(false), venue?: () => Venue) {
  const page = usePage()
  const coupon = useCouponChoice()
  const payments = { chooser: usePayment(), ticket: usePayment() }
  const state = shallowReactive({ current: undefined as Sale | undefined, serial: 0 })
  keepFittingCoupon(() => (open.value ? state.current?.basket.estimate.beforeCoupon : undefined))

  /** An item of a kind that isn't sold this way opens nothing. */
  function buySubmit(item: RoomGoods, marker?: typeof CONSULTATION_ROOM, sellerId?: Numeric) {
    const kind = kindOf(item)
    // On iOS the coupon wallet shows none of its coupons: a bought one couldn't be found again.
    const isHidden = same(item.type, GoodsType.coupon) && device.platform === 'ios'
    open.value = !!kind && !isHidden
    if (isHidden) return void toast('ios暂不支持购买')
    if (!kind) return void toast('该商品暂不支持在直播间购买')
    coupon.reset()
    for (const payment of Object.values(payments)) payment.close()
    const room = marker || kind.withoutShop ? undefined : venue?.()
    state.serial++
    state.current = {
      shopId: room ? shopOf(room) : async () => 0,
      basket: basketOf(item, kind, coupon),
      is_live: marker ? 0 : IN_LIVE_ROOM,
      sale_id: marker ? (sellerId ?? '') : 0,
    }
  }

  function onSelectTagList({ kind, estimate }: Basket) {
    if (kind.coupon) pickCoupon({ type: kind.coupon, price: estimate.beforeCoupon })
  }

  /** False once another purchase has begun: the box to pay this order would be taken for the other's. */
  function accepts(answer: Outcome, sale: Sale) {
    if (state.current !== sale) return false
    const close = () => state.current === sale && (open.value = false)
    if (isOk(answer)) close()
    else if (sale.basket.isTicket) return succeeded(answer)
    else if (same(answer.code, OrderCode.settled)) page.later(SETTLED_READ_FOR, close)
    else if (same(answer.code, OrderCode.membersOnly)) return (openMembership(), false)
    return succeeded(answer)
  }

  function onPopupButton() {
    const sale = state.current!
    const { basket, shopId, ...road } = sale
    const { item, kind, form, units, isTicket } = basket
    if (isTicket && !passes([form.user_name.trim(), '请输入姓名'], [form.cityress, '请选择城市'])) return
    const { ownerId: anchorId = '', fromMemberId: from_id = 0 } = venue?.() ?? {}
    const draft = { ...road, ...form, item, units, anchorId, from_id, bargain_id: coupon.bargain_id }

    const payment = payments[kind.coinsOnly === 'ticket' ? 'ticket' : 'chooser']
    // The buyer is asked again if the order costs more than this, as when a flash sale has ended meanwhile.
    payment.quote(basket.total)
    return payment.buy({
      payapi: kind.payapi,
      order: async () => kind.order({ ...draft, small_shop_id: await shopId() }),
      accepts: answer => accepts(answer, sale),
      toPay: answer => ({ ...kind.due(answer), mode: kind.coinsOnly && BALANCE_ONLY }),
      paid() {
        void venue?.().bought(item)
        return quietly(refreshMember(SILENT))
      },
    })
  }

  return Object.assign(state, { open, coupon, payments, buySubmit, onSelectTagList, onPopupButton })
}
