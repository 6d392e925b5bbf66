import { main, type Numeric, type PageFields } from '@/core/endpoints'

/** Each is 1 for yes: the viewer is this member; the member offers privileges; the viewer has bought one. */
export interface PrivilegeState {
  ismy: Numeric
  isaceive: Numeric
  isbuy: Numeric
}
export const privilegeState = main<{ member_id: Numeric }, PrivilegeState>('/Nobleorder/isActivate')

/** The `istype` of the offer page. */
export const OfferMode = { setUp: 1, purchase: 2 } as const

export interface PrivilegePeriod {
  id: Numeric
  name: string
  /** 1: offered */
  type: Numeric
}

/** Prices are in CNY. */
export interface PrivilegeOption {
  id: Numeric
  name?: string
  price?: Numeric
  oldprice?: Numeric
}

export interface PrivilegeTier {
  id: Numeric
  typetitle?: string
  /** For a month, in CNY. */
  price?: Numeric
  /** A picture of what it grants. */
  equity?: string
  txt1?: string
  txt2?: string
  /** 1: the counsellor has opened it */
  is_true?: Numeric
  /** Above 0: the viewer has bought it. */
  is_buy?: Numeric
  monthlist?: PrivilegePeriod[]
  noblelist?: PrivilegeOption[]
}

export const privilegeTiers = main<{ from_member_id?: Numeric }, { data: PrivilegeTier[] }>('/Noble/nobleType')
/** `type` is the tier, `monthid` its periods. */
export const publishTier = main<{ type: Numeric; price: string; from_member_id?: Numeric; monthid: Numeric[] }>('/Noble/nobleAdd')
/** `price` is in fen. */
export const orderPrivilege = main<{ noble_id: Numeric; small_shop_id: Numeric }, { data: { sn: string; price: Numeric } }>(
  '/Nobleorder/placeAnNobleOrder',
  { once: 'untilHeard' },
)
export const PRIVILEGE_PAY_PATH = '/Nobleorder/payAnNobleOrder'

export interface PrivilegeOrder {
  sn: string
  paytime?: string
  exptime?: string
  /** 2: the viewer bought it; else they sold it. */
  is_t?: Numeric
  /** The buyer; `nickname` stands on transfer requests. */
  member_id: Numeric
  mnickname?: string
  nickname?: string
  /** The counsellor. */
  to_member_id: Numeric
  tnickname?: string
  tname?: string
  typetitle?: string
  icon2?: string
  /** In fen. */
  price?: Numeric
  /** The period, as text. */
  byjn?: string
  /** 2 paid, 4 refunded */
  order_status?: Numeric
  /** 0 while it runs. */
  is_daoqi?: Numeric
  /** Seconds of consultation that are left. */
  hour_second?: Numeric
  /** Its consulting room; 0 while there is none. */
  group_id?: Numeric
}

/** `orderin` asks the viewer to take an order over; `orderque` are orders that a counsellor asks to hand on. */
export const privilegeOrders = main<
  PageFields,
  { data: PrivilegeOrder[]; orderin: PrivilegeOrder[]; orderque: PrivilegeOrder[]; count: Numeric }
>('/Nobleorder/getAnNobleOrderList')
