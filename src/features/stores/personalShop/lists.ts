/** The lists from which an owner fills and sorts their shop. */
import { same } from '@/platform/basics'
import { pages, type ThisPage } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { SmallShopItemType as Type } from './api'
import type { ShopItemListMode } from './ShopItems.vue'

export interface ShopList {
  mode: Exclude<ShopItemListMode, 'display' | 'levels'>
  kind: number
  title: string
  route: Route
  /** The `type` with which the route opens this list. */
  type?: number
}

export const ITEMS = '/pages/min/make/item'
const COURSES = '/pages/min/make/add_souse_item'

const LISTS: ShopList[] = [
  { mode: 'stock', kind: Type.all, title: '全部', route: ITEMS, type: 999 },
  { mode: 'stock', kind: Type.service, title: '店内咨询', route: ITEMS, type: 5 },
  { mode: 'catalogue', kind: Type.service, title: '全部咨询', route: ITEMS, type: 6 },
  { mode: 'retail', kind: Type.service, title: '更多咨询', route: ITEMS, type: 3 },
  { mode: 'stock', kind: Type.package, title: '店内套餐', route: ITEMS, type: 2 },
  { mode: 'catalogue', kind: Type.package, title: '全部套餐', route: '/pages/min/make/add_set_meal' },
  { mode: 'retail', kind: Type.package, title: '更多套餐', route: ITEMS, type: 4 },
  { mode: 'stock', kind: Type.course, title: '店内课程', route: COURSES, type: 4 },
  { mode: 'catalogue', kind: Type.course, title: '全部课程', route: COURSES, type: 2 },
  { mode: 'retail', kind: Type.course, title: '更多课程', route: COURSES, type: 3 },
  { mode: 'stock', kind: Type.rights, title: '店内权益', route: COURSES, type: 6 },
  { mode: 'catalogue', kind: Type.rights, title: '全部权益', route: COURSES, type: 5 },
]

/** An unknown type means the first list of its route. */
export function shopListAt({ route, query }: Pick<ThisPage, 'route' | 'query'>) {
  const lists = LISTS.filter(list => list.route === route)
  return lists.find(({ type }) => same(type, query.type)) ?? lists[0]!
}

/** Undefined where there is no such list. */
export function openerOfList(mode: ShopList['mode'], kind: number) {
  const list = LISTS.find(one => one.mode === mode && one.kind === kind)
  return list && (() => pages.open(list.route, { type: list.type }))
}
