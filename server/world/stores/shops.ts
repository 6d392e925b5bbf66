/** Members' own little shops: what each holds, what has been sold through it, and who has tied themself to it. */
import { SmallShopItemType as Type } from '@/features/stores/personalShop/api'
import { same } from '@/platform/basics'
import { refuse } from '../../frame'
import { cover } from '../../samples/addresses'
import { areApart, isShown } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import { Mode, packages, services } from '../counselling/counsellors'
import { options } from '../counselling/privileges'
import { courses } from '../courses/courses'
import { vipGrades } from '../money/buyers'
import { orders } from '../orders/orders'
import { cycle, DAY, daysAgo, SEEDS_FROM, state } from '../state'

/** One thing from a catalogue. Rights go by the id of the counsellor who grants them. */
export interface ShopWare {
  type: number
  id: number
}

export const isSame = (ware: ShopWare) => (other: ShopWare) => other.type === ware.type && other.id === ware.id
export const without = (wares: ShopWare[], ware: ShopWare) => wares.filter(other => !isSame(ware)(other))

/** It is known by its owner's id. */
export interface Shop {
  ownerId: number
  name: string
  themeId: number
  wares: ShopWare[]
}

/** A cover, and a colour that is legible on white. */
export const THEMES = ['#b84a00', '#0f7a48', '#2b62bd', '#8a3f86', '#8f5a00', '#17727d'].map((colour, index) => ({
  id: SEEDS_FROM.stores + 301 + index,
  thumb: cover(index * 3 + 1),
  colour,
}))
export const themeOf = ({ themeId }: Shop) => THEMES.find(({ id }) => id === themeId) ?? THEMES[0]!

/** In a shop one buys online: whoever wants to meet in person books with the counsellor. */
export const catalogue = (): ShopWare[] => [
  ...services().flatMap(({ id, mode }) => (mode === Mode.inPerson ? [] : { type: Type.service, id })),
  ...packages().map(({ id }) => ({ type: Type.package, id })),
  ...courses().flatMap(({ id, insidersOnly }) => (insidersOnly ? [] : { type: Type.course, id })),
  ...[...new Set(options().map(({ counsellorId }) => counsellorId))].map(id => ({ type: Type.rights, id })),
]

/** Some of everything, from another place of each catalogue for each shop. */
function firstWares(place: number) {
  const all = catalogue()
  return [Type.service, Type.package, Type.course, Type.rights].flatMap(type => {
    const kind = all.filter(ware => ware.type === type)
    const taken = type === Type.rights ? 1 : type === Type.service ? 4 : 2
    return Array.from({ length: taken }, (_, index) => cycle(kind, place * 5 + index * 3))
  })
}

const kept = state(() =>
  [
    { ownerId: 2, name: '静宜的解忧小店' },
    { ownerId: 3, name: '知远好眠铺' },
    { ownerId: 101, name: '溪边书屋' },
    { ownerId: 103, name: '好好说话小铺' },
    { ownerId: 105, name: '安然杂货铺' },
    { ownerId: 109, name: '松弛感研究所' },
  ].map((shop, index): Shop => ({ ...shop, themeId: cycle(THEMES, index).id, wares: firstWares(index) })),
)

/** A membership brings a shop, which at first is empty. */
export function shops() {
  for (const ownerId of vipGrades().keys())
    if (!kept().some(shop => shop.ownerId === ownerId))
      kept().push({ ownerId, name: `${memberById(ownerId)!.nickname}的小店`.slice(0, 8), themeId: THEMES[0]!.id, wares: [] })
  return kept().filter(({ ownerId }) => isShown(ownerId))
}

export const shopOf = (ownerId: unknown) => shops().find(shop => same(shop.ownerId, ownerId))

export const NO_SHOP_OF_ONES_OWN = refuse('请先开通高级会员')
/** For `forMembers`: answers whoever has a shop. */
export const ofShop =
  <Fields, Result>(run: (fields: Fields, shop: Shop) => Result) =>
  (fields: Fields, { id }: Member) => {
    const shop = shopOf(id)
    return shop ? run(fields, shop) : NO_SHOP_OF_ONES_OWN
  }

/** For the detail of an order: the owner of the shop through which its buyer came; 0 for none. */
export interface ThroughShop {
  shopId?: number
}
export const shopIdOf = (small_shop_id: unknown) => shopOf(small_shop_id)?.ownerId ?? 0

/** Whatever others have paid for, the newest first; also what has been refunded since. */
export const salesOf = (ownerId: number) =>
  [...orders().values()]
    .filter(order => order.paidAt && order.member !== ownerId && (order.detail as ThroughShop | undefined)?.shopId === ownerId)
    .sort((a, b) => b.paidAt! - a.paidAt! || b.id - a.id)

export const customersOf = (ownerId: number) => [...new Set(salesOf(ownerId).map(({ member }) => member))]

/** Also those that a block has parted. */
export const allTies = state(() => [101, 103, 104, 106, 108].map((memberId, index) => ({ memberId, shopId: index < 4 ? 2 : 3 })))
/** Counsellors who have tied themselves to a shop: its owner's partners. */
export const ties = () => allTies().filter(({ memberId, shopId }) => !areApart(memberId, shopId))

interface Distribution {
  on: boolean
  /** Whether the privileges of the owner's standing are offered too. */
  noble: boolean
  offered: ShopWare[]
}
const distributions = state(
  () =>
    new Map(
      [2, 3].map((ownerId): [number, Distribution] => [
        ownerId,
        { on: true, noble: false, offered: shopOf(ownerId)!.wares.slice(1) },
      ]),
    ),
)
export function distributionOf(memberId: number) {
  if (!distributions().has(memberId)) distributions().set(memberId, { on: false, noble: false, offered: [] })
  return distributions().get(memberId)!
}

/** By an owner to their customers, the newest first. */
export const calls = state(() =>
  [0.2, 1.3, 6.1].map(days => ({ ownerId: 2, customerId: 203, at: Math.floor(daysAgo(0) - days * DAY) })),
)
