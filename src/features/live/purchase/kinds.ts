/** The nine kinds of goods that a room sells: how each is priced, ordered and paid. */
import { type Answer, type Numeric, type Outcome, viaLive } from '@/core/endpoints'
import { orderPackage, orderService, PACKAGE_PAY, SERVICE_PAY } from '@/features/counselling/ordering/api'
import { enrolInClass } from '@/features/courses/enrolment/api'
import { ownOrder } from '@/features/courses/purchase/api'
import { GoodsType, type RoomGoods } from '@/features/live/commerce/api'
import { orderVip, VIP_PAY } from '@/features/memberships/grades/api'
import type { PriceGroup } from '@/features/money/checkout/estimate'
import { Kind } from '@/features/money/coupons/kinds'
import { orderCoupon } from '@/features/money/couponShop/api'
import { same } from '@/platform/basics'
import { orderPointsMembership, orderTicket } from './api'

/** All that an order may be made of. */
export interface Draft {
  item: RoomGoods
  is_live: number
  small_shop_id: Numeric
  bargain_id: Numeric
  anchorId: Numeric
  /** Who shared the room. */
  from_id: Numeric
  /** The seller of a consultation room. */
  sale_id: Numeric
  minutes: number
  units: number
  tj_phone: string
}

export interface GoodsKind<Reply extends Outcome = Outcome> {
  /** Whose rates apply to it. The buyer's state is asked for only where there is one. */
  group?: PriceGroup
  /** The kind of coupon that its chooser offers; null where its row opens none. Without one it has no coupon row. */
  coupon?: number | null
  /** The room's shop isn't asked for. */
  withoutShop?: true
  order(draft: Draft): Promise<Reply>
  due(reply: Reply): { sn: Numeric | undefined; fen: Numeric | undefined }
  payapi: string
  /** Only coins pay it: in the chooser, or in the ticket's own PIN popup. */
  coinsOnly?: 'chooser' | 'ticket'
}

export const IN_LIVE_ROOM = 2
const ASKS_REFERRER = 938
export const asksReferrer = (item: RoomGoods) => same(item.item_id, ASKS_REFERRER)

const kind = <Reply extends Outcome>(row: GoodsKind<Reply>): GoodsKind => row

type Placed = { sn: string; price?: Numeric }
const atTop = ({ sn, price }: Answer<Placed>) => ({ sn, fen: price })
const inResponseData = ({ response_data }: Answer<{ response_data: Placed }>) => atTop(response_data ?? {})

const course = (group: PriceGroup) =>
  kind({
    group,
    coupon: Kind.course,
    order: ({ item, bargain_id, small_shop_id, anchorId, from_id, tj_phone }) =>
      viaLive(ownOrder)({
        is_live: IN_LIVE_ROOM,
        project_id: item.item_id,
        bargain_id,
        small_shop_id,
        live_member_id: anchorId,
        from_id,
        is_seckill: item.is_seckill,
        ...(asksReferrer(item) && { tj_phone }),
      }),
    due: inResponseData,
    payapi: '/api/Project/project_pay',
  })

const KINDS: Record<string, GoodsKind> = {
  [GoodsType.consultation]: kind({
    group: 'consultation',
    coupon: Kind.personal,
    order: ({ item, is_live, bargain_id, small_shop_id, minutes, units }) =>
      viaLive(orderService)({
        is_live,
        subscribe_id: item.item_id,
        advisory_type: 1,
        on_type: 1,
        bargain_id,
        small_shop_id,
        is_seckill: item.is_seckill,
        num: Math.floor(units),
        ready_second: minutes * 60,
        remarks: minutes * 60,
      }),
    due: inResponseData,
    payapi: `/api${SERVICE_PAY}`,
  }),

  [GoodsType.package]: kind({
    group: 'package',
    coupon: Kind.setMeal,
    order: ({ item, is_live, bargain_id, small_shop_id, sale_id }) =>
      viaLive(orderPackage)({
        is_live,
        package_id: item.item_id,
        bargain_id,
        zone: Number(same(item.is_coupon, 2)),
        num: 1,
        small_shop_id,
        sale_id,
        is_seckill: item.is_seckill,
      }),
    due: inResponseData,
    payapi: `/api${PACKAGE_PAY}`,
  }),

  [GoodsType.course]: course('course'),
  [GoodsType.platformCourse]: course('platformCourse'),

  [GoodsType.live]: kind({
    coupon: null,
    withoutShop: true,
    order: ({ item, anchorId }) =>
      orderTicket({ live_id: item.item_id, bargain_id: '', is_live: IN_LIVE_ROOM, from_member_id: anchorId }),
    // Its reply need not name an amount: then its popup shows none.
    due: ({ response_data }) => ({ sn: response_data?.sn, fen: response_data?.price ?? 0 }),
    payapi: '/lives/LiveOrder/live_pay',
    coinsOnly: 'ticket',
  }),

  [GoodsType.membership]: kind({
    coupon: Kind.membership,
    withoutShop: true,
    order: ({ item, bargain_id }) =>
      viaLive(orderVip)({ id: item.item_id, small_shop_id: 0, is_up: 0, from_user_id: 0, coupons_id: bargain_id }),
    due: inResponseData,
    payapi: `/api${VIP_PAY}`,
  }),

  [GoodsType.offlineClass]: kind({
    order: ({ item, from_id }) =>
      viaLive(enrolInClass)({ id: item.item_id, from_id, type: 0, minge_222: Number(item.minge) > 0 ? 1 : 0 }),
    due: ({ orderno, quarni_price }) => ({ sn: orderno, fen: quarni_price }),
    payapi: '/api/FloorClass/payClassDataV1',
  }),

  [GoodsType.pointsMembership]: kind({
    order: ({ item }) => viaLive(orderPointsMembership)({ id: item.item_id }),
    due: atTop,
    payapi: '/api/Integral/payVip',
    coinsOnly: 'chooser',
  }),

  [GoodsType.coupon]: kind({
    order: ({ item }) => viaLive(orderCoupon)({ id: item.item_id, mobile: '', seek_mobile: '', from_id: '' }),
    due: atTop,
    payapi: '/api/Coupons/pay',
  }),
}

export const kindOf = ({ type }: RoomGoods) => (Object.hasOwn(KINDS, type) ? KINDS[type] : undefined)
