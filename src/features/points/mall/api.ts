import { main, type Numeric } from '@/core/endpoints'

export interface MallGoods {
  goods_id: Numeric
  goods_title: string
  goods_img: string
  /** The name of its category. */
  goods_typename: string
  textspan: string
  /** In Davoder, for one piece. */
  goods_integral: Numeric
  /** In CNY, for one piece. */
  goods_cost: Numeric
  /** Pieces exchanged so far. */
  goods_sales: Numeric
  /** Pieces left. Not every server says so. */
  goods_stock?: Numeric
}

export interface MallGoodsType {
  goods_type: Numeric
  goods_typename: string
}

export const Delivery = { byPost: 1, none: 2 } as const

export interface GoodsDetail extends MallGoods {
  goods_info: string
  goods_send: Numeric
  /** The level that a member needs. */
  goods_sill: Numeric
}
/** Goods above it are out of reach. */
export const HIGHEST_LEVEL = 3
export const MOST_PIECES = 10

/** All of them, or those that match the keywords. */
export const mallGoods = main<{ keywords?: string }, { data: MallGoods[] }>('/IntegralAll/getAllGoods')
export const goodsTypes = main<void, { data: MallGoodsType[] }>('/IntegralAll/getAllType')
export const goodsInfo = main<{ goods_id: Numeric }, { data: GoodsDetail }>('/IntegralAll/getGoodsInfo')

interface Exchange {
  goods_id: Numeric
  nums: number
  pay_password: string
  /** 0 where nothing is sent. */
  address_id: Numeric
}
export const NO_PIN = 3
/** After a lost answer a person confirms again, and that is still the same exchange. */
export const exchangeGoods = main<Exchange, { order_id: Numeric }>('/IntegralAll/exchangeGoods', { once: 'untilHeard' })

export const ExchangeState = { waiting: 1, shipped: 2, finished: 3, notShipped: 7 } as const

export interface ExchangeOrder {
  order_id: Numeric
  goods_img: string
  goods_title: string
  nums: Numeric
  /** As text. */
  createtime: string
  status: Numeric
}
export const exchangeOrders = main<void, { data: ExchangeOrder[] }>('/IntegralAll/getMyOrder')
export const confirmReceipt = main<{ order_id: Numeric }>('/IntegralAll/confirmReceipt', { once: 'untilHeard' })

export interface ExchangeOrderDetail extends Omit<ExchangeOrder, 'createtime' | 'status'> {
  /** Unix seconds. */
  createtime: Numeric
  /** In Davoder. */
  integral: Numeric
  /** In CNY, for one piece. */
  goods_cost: Numeric
  pay_sn: string
  /** 0 where nothing is sent. */
  address_id: Numeric
  /** The waybill; empty until it is shipped. */
  send_sn: string
  name: string
  mobile: string
  /** Province, city and area. */
  address: string
  address_detail: string
}
export const exchangeOrder = main<{ order_id: Numeric }, { data: ExchangeOrderDetail }>('/IntegralAll/getOrderInfo')
