import { live, main, type Numeric, type PageFields, rest } from '@/core/endpoints'
import type { Tags } from '@/features/kit/people/api'

/** `is_equity` 1: the member may run a personal shop. */
export const shopStatus = main<void, { is_equity: Numeric }>('/SmallShop/getMyShopStatus')

export const SmallShopItemType = { all: 0, service: 1, package: 2, course: 3, live: 4, rights: 6, membership: 9 } as const

/** The look that its owner has chosen. */
export interface ShopTheme {
  /** The cover. */
  thumb?: string
  /** Pictures beside the name, the partners, the way to reach the owner, and the customers. */
  icon?: string
  icon1?: string
  icon2?: string
  icon3?: string
  colour?: string
}

export interface SmallShopRecord {
  shop_name?: string
  /** The owner's face. */
  head_img?: string
  /** 1: codes can be redeemed for it. */
  is_iss?: Numeric
  bj?: ShopTheme
}
export const shopRecord = main<{ member_id?: Numeric }, { data: SmallShopRecord }>('/SmallShop/getMyShopInfo')
export const renameShop = main<{ shopname: string }>('/SmallShop/editMyShopInfo')
/** What its owner has earned through it, in fen. */
export const shopRevenue = main<void, { payprice: Numeric }>('/Shop/getShopZong')

/** What a row holds depends on its kind; prices are in fen. */
export interface ShopItemRow {
  /** Of rights, the member who grants them. */
  id?: Numeric
  /** A `SmallShopItemType`, in mixed lists. */
  is_type?: Numeric
  title?: string
  price?: Numeric
  head_img?: string
  /** Who sells it: 0 a single counsellor, else the `StoreType` of their store. */
  store_type?: Numeric
  /** 1: it is in the member's own shop. */
  is_my?: Numeric
  /** 1: the member distributes it. */
  retail?: Numeric

  /** Of a service. */
  member?: { name?: string; grade?: Numeric; sale_time?: Numeric }
  tag_arr?: Tags

  /** Of a package, of rights and of a live: whose it is. */
  nickname?: string
  tag_name?: string
  /** Two texts: how long it holds, and the time that it contains. */
  validity?: string
  ready_second?: string

  /** Of a course. */
  cover_thumb?: string
  project_type?: Numeric

  /** Of a live. */
  roomnumber?: string
  roomtitle?: string
  roombg?: string
  is_live?: Numeric
  appointment_id?: Numeric
  flownumber?: string

  /** Of a counsellor in the list by levels; `status` 1: distributed. */
  member_id?: Numeric
  status?: Numeric
}

export interface ShopItemFields {
  type: Numeric
  page: number
  /** How many rows a page has; some screens say it as `pageSize`. */
  limit?: number
  pageSize?: number
  /** Whose shop, if not one's own. */
  member_id?: Numeric
  keywords?: string
  province_id?: Numeric
  city_id?: Numeric
  /** Who sells it: 1 hypnosis centres, 2 listening groups, 3 single counsellors. */
  order_by?: Numeric
}
interface ShopItems {
  response_data: { data: ShopItemRow[] | ''; count: Numeric }
}
export const shopItems = main<ShopItemFields, ShopItems>('/Shop/getShopList')
/** Everything that can be put into a shop. */
export const shopCatalogue = main<ShopItemFields, ShopItems>('/Shop/getAllShopList')
/** `noble`, only with type 4: not 0 where the privilege of one's standing is distributed. */
export const distributedItems = main<ShopItemFields, ShopItems & { noble: Numeric }>('/Shop/getMyRetailListAll')
export const shopLives = live<{ PageNum: number; PageSize: number }, { data: ShopItemRow[]; count: Numeric }>(
  '/Lives/Live/getShopList',
)
export const counsellorsByLevel = rest<PageFields<'num'> & { type: number }, { response_data: { lists: ShopItemRow[] } }>(
  '/user/user/member_shop_list',
)

type Item = { id?: Numeric; type: number }
export const addItem = main<Item>('/Shop/addItem')
export const removeItem = main<Item>('/Shop/delItem')
/** `retail`: 1 to distribute it, 2 not to; for all of a counsellor, by the member's id, 0 not to. */
export const distribute = main<Item & { retail: number }>('/Shop/setMyRetail')

/** What the owner has earned by one sale. */
export interface RetailRevenueRecord {
  head_img?: string
  nickname?: string
  /** In CNY. */
  payprice?: Numeric
  uptime?: string
  /** A `CommissionIssueState`. */
  is_issue?: Numeric
}
export const shopSales = main<PageFields, { data: RetailRevenueRecord[]; count: Numeric }>('/Shop/getRetailList')

export interface ShopCustomer {
  member_id: Numeric
  nickname?: string
  head_img?: string
  mobile?: string
  /** When they registered. */
  created_time?: string
}
export const shopCustomers = main<PageFields & { istype: number; keywords: string }, { data: ShopCustomer[]; count: Numeric }>(
  '/SmallShop/myShopCustomer',
)

export interface CustomerOrder {
  sn?: string
  /** What was bought, as text. */
  type_name?: string
  /** The buyer, and the seller. */
  nickname?: string
  toname?: string
  pay_time?: string
}
export const customerOrders = main<PageFields & { member_id: Numeric }, { data: CustomerOrder[]; count: Numeric }>(
  '/SmallShop/myShopCustomerOrder',
)

export interface ShopCallRecord {
  head_img?: string
  /** Who has called. */
  call_name?: string
  /** The customer. */
  nickname?: string
  addtime?: string
}
export const shopCalls = main<PageFields & { to_member_id: Numeric }, { data: ShopCallRecord[]; count: Numeric }>(
  '/SmallShop/phoneRecord',
)
export const recordCall = main<{ to_member_id: Numeric }>('/SmallShop/addPhoneRecord', { once: true })

/** A counsellor who has tied themself to the shop. */
export interface ShopPartner {
  id: Numeric
  member_id?: Numeric
  member?: { name?: string; head_img?: string; grade?: Numeric }
  tag_arr?: Tags
}
export const shopPartners = main<PageFields<'num'> & { istype: Numeric; keywords: string }, { response_data: ShopPartner[] }>(
  '/Shop/getShopPartner',
)

/** `is` 1: the one in use. */
export interface ShopCover {
  id: Numeric
  thumb?: string
  is?: Numeric
}
export const shopCovers = main<PageFields & { image?: string }, { data: ShopCover[] }>('/SmallShop/getShopImage')
export const chooseCover = main<{ bjid: Numeric }>('/SmallShop/changeShopImage')

/** `onoff` 1: the member distributes. Both 0 and 2 are off. */
export const distribution = main<void, { data: { onoff: Numeric } }>('/Shop/getMemberSetup')
export const switchDistribution = main<{ onoff: 0 | 1 | 2 }>('/Shop/setMemberSetup')
export const switchNoble = main<{ noble: 0 | 1 }>('/Shop/setnoble')

export interface OtherShop {
  /** Its owner. */
  member_id: Numeric
  shop_name?: string
  /** Its orders. */
  count?: Numeric
  /** 1: the member has tied themself to it. */
  is_bang?: Numeric
}
export const allShops = main<
  PageFields<'num'> & { istype: Numeric; keywords: string },
  { response_data: { lists: OtherShop[]; count: Numeric } }
>('/Shop/getAllShop')
export const bindShop = main<{ shop_id: Numeric }>('/Shop/bindShop')
export const unbindShop = main<{ shop_id: Numeric }>('/Shop/unbindShop')
