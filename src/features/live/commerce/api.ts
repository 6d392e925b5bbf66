import { live, type Numeric, type PageFields } from '@/core/endpoints'

/** `sharersGoods` are paid through the payment codes of who shared the room. */
export const GoodsType = {
  consultation: '1',
  package: '2',
  course: '3',
  live: '4',
  platformCourse: '5',
  sharersGoods: '6',
  membership: '7',
  offlineClass: '9',
  pointsMembership: '10',
  coupon: '11',
} as const

/** What the panel needs to sell an item. */
export interface RoomGoods {
  /** A `GoodsType`. */
  type: Numeric
  item_id: Numeric
  title?: string
  /** Of one unit, in fen. */
  price?: Numeric
  thumb?: string
  head_img?: string
  validity?: string
  /** The minutes of one unit of a consultation; with `hover_type` 2 the units are short. */
  hover_txt?: Numeric
  hover_type?: Numeric
  /** The minutes that `price` pays for, with or without their unit. */
  ready_second?: Numeric
  /** 1: a course that the member's and the first order's rates apply to. */
  is_vip?: Numeric
  /** 1: it takes coupons. */
  iscoupons?: Numeric
  /** 2: a package of the discount zone. */
  is_coupon?: Numeric
  /** Above 0: the buyer has a free place (名额), which pays for it. */
  minge?: Numeric
  /** 1 while its flash sale runs. */
  is_seckill?: Numeric
  /** 1: the member has it, and can't buy it again. */
  is_buy?: Numeric
  /** 0: it has no timed flash sale. */
  limit_time?: Numeric
  /** Seconds that its flash sale still runs. */
  time_remaining?: Numeric
}

/** A row of a room's cart. */
export interface RoomGoodsItem extends RoomGoods {
  classArray?: { title?: string }[]
  classtitle?: string
  /** 1 while the anchor explains it. */
  ffs?: Numeric
  /** When a live begins, as text. */
  liveTime?: string
  /** In fen. */
  originalPrice?: Numeric
  packageFields?: Numeric
  shelves?: Numeric
  /** It may be given a flash sale. */
  set_seckill?: Numeric
  seckill_id?: Numeric
  /** The name of the anchor who sells it. */
  nickname?: string
}

export const Shelves = { on: 1, off: 2 } as const

/** `type` 0: every kind. `master` 1: the anchor's view, 2: a viewer's. */
type ShelfQuestion = { type: Numeric; master: 1 | 2 } & PageFields & { member_id: Numeric; group_id: string }
/** The room's goods as those of the anchor's shop. */
export const shopGoods = live<ShelfQuestion, { data: RoomGoodsItem[]; shopname: string }>('/Api/SmallShop/getShopCarList')
/** The same for a room that is run from a browser. */
export const roomGoods = live<ShelfQuestion, { data: RoomGoodsItem[] }>('/Api/SmallShop/getShopCarLists')

/** `live_status` 1: during the show. `ins` is the item's place in the list. */
type Shelving = { item_id: Numeric; type: Numeric; live_status?: number; ins: number }
export const putOnShelf = live<Shelving>('/Api/SmallShop/carUpperShop')
export const takeOffShelf = live<Shelving>('/Api/SmallShop/carDownShop')

/** Begins or ends the anchor's explanation of an item. */
export const explainGoods = live<{ group_id: string; item_id: Numeric; type: Numeric }>('/Lives/Courseware/abc10', { once: true })

/** `price` comes in fen and goes in CNY. `num` pieces, for `time` minutes. */
export interface SeckillSettings {
  seckill_id: Numeric
  price: Numeric
  num: Numeric
  time: Numeric
}

export const flashSaleSettings = live<{ seckill_id: ''; type: Numeric; item_id: Numeric }, { data: SeckillSettings }>(
  '/Lives/SecKillProject/qnLiveSecKillGoodsDetail',
)
export const setFlashSale = live<{ type: Numeric; item_id: Numeric; live_status: number; roomnumber: string } & SeckillSettings>(
  '/Lives/SecKillProject/addQnLiveSecKillGoods',
)

export interface PushedGoods extends RoomGoods {
  icon?: string
}

export const pushedGoods = live<void, { response_data: PushedGoods[] }>('/Api/Integral/pushGoods')

export interface FlashSaleItem extends RoomGoods {
  /** Unix seconds. */
  seckill_end_time?: Numeric
  /** In fen. */
  old_price?: Numeric
}

/** One thing that a room sells, wherever it is shown by itself. */
export const goodsDetail = live<{ type: Numeric; id: Numeric }, { data: FlashSaleItem }>('/api/SmallShop/getShopCarInfo')

/** `shelves`: 1 on the shelf, 2 off it. */
export const flashSaleOf = live<{ type: Numeric; id: Numeric; shelves: Numeric }, { data: FlashSaleItem }>(
  '/Api/SmallShop/getShopCarInfoBySecKill',
)

/** The `code` of `cartState`. `open` is also the `certification` of a room that sells. */
export const CartCondition = { unqualified: 1, open: 2, unopened: 3 } as const

export const cartState = live<{ roomnumber?: string }>('/Lives/LiveOfo/lookCondition')

export interface LiveCartCondition {
  title: string
  /** 0: the anchor doesn't meet it. */
  checked: Numeric
}
/** `message` is a note on them. */
export const cartConditions = live<void, { data: LiveCartCondition[]; message: string }>('/Lives/LiveOfo/getCondition')

/** Its `code` is 2 for a cart that is open now, and 3 where the order `prove_id` is to be paid first; `price` is in fen. */
export const CartOpening = { opened: 2, feeDue: 3 } as const
export const openCart = live<void, { price: Numeric; prove_id: string }>('/Lives/LiveOfo/setCondition')
export const CART_PAY_PATH = '/Pay/payCondition'

export interface LiveCouponCard {
  /** The card's own; `coupon_id` is the coupon's. */
  id: Numeric
  coupon_id?: Numeric
  type?: Numeric
  istype?: Numeric
  coupon_type?: Numeric
  title?: string
  live_price?: Numeric
  use_price?: Numeric
  /** 1 from `min_price` to `max_price`, 2 a single value */
  price_type?: Numeric
  min_price?: Numeric
  max_price?: Numeric
  price_type_txt?: string
  /** 2 selects the second layout. */
  price_type_pc?: Numeric
  /** 1 free to take, 2 sold at `pay_price` */
  rule_type?: Numeric
  rule_type_txt?: string
  rule_type_txt1?: string
  pay_price?: Numeric
  /** The price before the deduction `youhui`. */
  pay_price_old?: Numeric
  youhui?: Numeric
  is_receive?: Numeric
  /** 1 for oneself, 2 as a gift */
  jiacan?: Numeric
}

/** Offers the room the vouchers that go out with the begin of a show. */
export const giveOpeningVouchers = live<{ GroupId: string; flowNumber: string; record_id: Numeric }>(
  '/Lives/LiveOrder/GiveVouchersss',
  { once: true },
)

export interface LuckyBag {
  lucky_id: Numeric
  /** Seconds left. */
  countdown?: Numeric
  comment_keyword?: string
}

export interface LuckyBagWinners {
  /** `win_price` in whole coins. */
  winners?: { member_id?: Numeric; nickname?: string; head_img?: string; win_price?: Numeric }[]
  total_win_count?: Numeric
}

export const drawLuckyBag = live<{ lucky_id: Numeric }>('/lives/LiveLuckybag/drawLuckybag', { once: true })
export const luckyBagWinners = live<{ lucky_id: Numeric }, { data: LuckyBagWinners }>('/lives/LiveLuckybag/getWinList')

export interface FanGroup {
  /** The group's id in messaging. */
  number: string
  name?: string
  faceurl?: string
  count?: Numeric
}

/** `txt` heads the list. */
export const fanGroups = live<PageFields & { member_id: Numeric; is_group?: 1 }, { data: FanGroup[]; txt: string }>(
  '/Api/User/getGroupInfo',
)

/** `MsgContent` is the tip for the group. The code `ALREADY_ADMITTED`, for somebody who is a member, counts as a success. */
export const joinFanGroup = live<{ group_id: string; MsgContent: string }>('/api/User/joinGroup')
export const ALREADY_ADMITTED = 2
