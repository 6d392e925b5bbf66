/** A member's own shop: its page, its things and its cover. */
import * as api from '@/features/stores/personalShop/api'
import { same } from '@/platform/basics'
import { answer, forMembers, notLoggedIn, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { icon } from '@server/samples/addresses'
import { goneFor, isShown } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { rooms } from '@server/world/live/lives'
import { shopRows } from '@server/world/stores/shopRows'
import {
  catalogue,
  distributionOf,
  isSame,
  NO_SHOP_OF_ONES_OWN,
  ofShop,
  shopOf,
  THEMES,
  themeOf,
  without,
} from '@server/world/stores/shops'

const { SmallShopItemType: Type } = api
const NO_ITEM = refuse('商品不存在或已下架')

const as = '13800000002'
examples({
  '/pages/min/make/make': { query: { small_shop_id: 2, from_member_id: 2 }, visitors: true },
  '/pages/min/make/item': { query: { type: 6 }, as },
  '/pages/min/make/add_set_meal': { as },
  '/pages/min/make/add_souse_item': { query: { type: 2 }, as },
  '/pages/min/make/image': { query: { image: THEMES[0]!.thumb }, as },
})

forMembers(api.shopStatus, (_, { id }) => ({ is_equity: Number(!!shopOf(id)) }))

answer(api.shopRecord, ({ member_id }, viewer) => {
  if (!member_id && !viewer) return notLoggedIn('main')
  const shop = shopOf(member_id || viewer?.id)
  if (!shop) return same(member_id, viewer?.id) ? NO_SHOP_OF_ONES_OWN : goneFor(viewer, refuse('该商城不存在'), Number(member_id))
  const { thumb, colour } = themeOf(shop)
  return {
    data: {
      shop_name: shop.name,
      head_img: memberById(shop.ownerId)!.head_img,
      is_iss: Number(shop.ownerId === viewer?.id),
      bj: {
        thumb,
        colour,
        icon: icon('pencil-2'),
        icon1: icon('group-3'),
        icon2: icon('chat-3'),
        icon3: icon('user-heart'),
      },
    },
  }
})

forMembers(
  api.renameShop,
  ofShop(({ shopname }, shop) => {
    const name = shopname.trim()
    if (!name || name.length > 8) return refuse('名称须为1至8个字')
    shop.name = name
  }),
)

answer(api.shopItems, (fields, viewer) => {
  const shop = shopOf(Number(fields.member_id) || viewer?.id)
  return { response_data: shopRows(shop?.wares ?? [], fields, viewer) }
})
forMembers(api.shopCatalogue, (fields, member) => ({ response_data: shopRows(catalogue(), fields, member) }))

forMembers(
  api.addItem,
  ofShop(({ id, type }, shop) => {
    const ware = catalogue().find(isSame({ type: Number(type), id: Number(id) }))
    if (!ware) return NO_ITEM
    if (shop.wares.some(isSame(ware))) return
    shop.wares.unshift(ware)
    const { on, offered } = distributionOf(shop.ownerId)
    if (on && ware.type !== Type.rights) offered.unshift(ware)
  }),
)

forMembers(
  api.removeItem,
  ofShop(({ id, type }, shop) => {
    const ware = { type: Number(type), id: Number(id) }
    const distribution = distributionOf(shop.ownerId)
    shop.wares = without(shop.wares, ware)
    distribution.offered = without(distribution.offered, ware)
  }),
)

/** The question names no member: every shop shows whatever a viewer in a browser can watch. */
answer(api.shopLives, ({ PageNum, PageSize }) => {
  const rows = rooms().flatMap(({ show, anchorId, number, title, cover, flowNumber }) =>
    isShown(anchorId) && show?.kind === 'pushed'
      ? {
          roomnumber: number,
          roomtitle: show.title || title,
          roombg: cover,
          nickname: memberById(anchorId)!.nickname,
          is_live: 0,
          appointment_id: 0,
          flownumber: flowNumber,
        }
      : [],
  )
  return paged(rows, { page: PageNum, limit: PageSize })
})

forMembers(
  api.shopCovers,
  ofShop((fields, shop) =>
    paged(
      THEMES.map(({ id, thumb }) => ({ id, thumb, is: Number(id === themeOf(shop).id) })),
      fields,
    ),
  ),
)

forMembers(
  api.chooseCover,
  ofShop(({ bjid }, shop) => {
    const theme = THEMES.find(({ id }) => same(id, bjid))
    if (!theme) return refuse('封面不存在')
    shop.themeId = theme.id
  }),
)
