import type { RoomGoodsItem } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'

/** All that differs between the two carts. */
export interface CartLook {
  popup: 'shoppingCart_Modal' | 'shoppingCart_newModal'
  list: 'allGoods' | 'cart'
  /** Without one, the shop's name. */
  title?: string
  /** The word on an item's picture. */
  state(item: RoomGoodsItem): string | undefined
  showsClassTitle(item: RoomGoodsItem): boolean
  beforeDuration: string
  /** The anchor has shelf buttons in it. */
  managed?: true
  /** Goods that a sharer is paid for can be shared from it. */
  shares?: true
}

export const CARTS = {
  1: {
    popup: 'shoppingCart_Modal',
    list: 'allGoods',
    title: '所有商品',
    state: item => (same(item.ffs, 1) ? '讲解中' : undefined),
    showsClassTitle: () => true,
    beforeDuration: '/',
    shares: true,
  },
  2: {
    popup: 'shoppingCart_newModal',
    list: 'cart',
    state: item => (Number(item.is_seckill) ? '秒杀中' : undefined),
    showsClassTitle: item => !item.classArray,
    beforeDuration: ' ',
    managed: true,
  },
} satisfies Record<number, CartLook>
