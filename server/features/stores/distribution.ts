/** What a member distributes, and the shops to which counsellors tie themselves. */
import * as api from '@/features/stores/personalShop/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { tagsOf } from '@server/world/counselling/counsellorRows'
import { type Counsellor, counsellorById, counsellors, servicesOf } from '@server/world/counselling/counsellors'
import { mentions } from '@server/world/keywords'
import { serviceFace, shopRows } from '@server/world/stores/shopRows'
import { allTies, catalogue, distributionOf, isSame, ofShop, salesOf, shopOf, shops, ties } from '@server/world/stores/shops'
import { drop } from '@server/world/state'

const { SmallShopItemType: Type } = api

const as = '13800000002'
examples({
  '/pages/min/make/zx-mak': { as },
  '/pages/min/make/add_item': { as },
  '/pages/min/retail/retail': { as },
  '/pages/min/retail/made': { as },
  '/pages/min/retail/shop': { as },
})

forMembers(api.distribution, (_, { id }) => ({ data: { onoff: Number(distributionOf(id).on) } }))

/** Switched on, it begins with all that stands in the member's shop. */
forMembers(api.switchDistribution, ({ onoff }, { id }) => {
  const on = onoff === '1'
  const offered = on ? (shopOf(id)?.wares ?? []).filter(({ type }) => type !== Type.rights) : []
  Object.assign(distributionOf(id), { on, offered })
})
forMembers(api.switchNoble, ({ noble }, { id }) => void (distributionOf(id).noble = noble === '1'))

forMembers(api.distributedItems, (fields, member) => {
  const { offered, noble } = distributionOf(member.id)
  return { response_data: shopRows(offered, fields, member), noble: Number(noble) }
})

/** The goods that a request means. The list by levels sends a counsellor's id, which stands for all their services. */
function namedBy({ id, type }: { id: string; type: string }) {
  const named = counsellorById(id) ? servicesOf(Number(id)).map(one => one.id) : [Number(id)]
  return catalogue().filter(ware => same(ware.type, type) && named.includes(ware.id))
}

forMembers(api.distribute, (fields, { id }) => {
  const mine = distributionOf(id)
  if (!mine.on) return refuse('请先开通分销')
  const named = namedBy(fields)
  if (!named.length) return refuse('商品不存在或已下架')
  const others = mine.offered.filter(ware => !named.some(isSame(ware)))
  mine.offered = fields.retail === '1' ? [...named, ...others] : others
})

/** The tabs of the list by levels: the best, then by qualification. */
const belongsTo = ({ id, bigV }: Counsellor, tab: string) =>
  tab === '0' ? bigV : memberById(id)!.verify_types.some(code => same(code, tab))

forMembers(api.counsellorsByLevel, ({ type, ...paging }, { id: memberId }) => {
  const offered = distributionOf(memberId).offered.filter(ware => ware.type === Type.service)
  const rows = counsellors().flatMap(counsellor => {
    const own = belongsTo(counsellor, type) ? servicesOf(counsellor.id) : []
    if (!own[0]) return []
    const status = Number(own.some(({ id }) => offered.some(ware => ware.id === id)))
    return { ...serviceFace(own[0]).row, id: own[0].id, member_id: counsellor.id, status }
  })
  return { response_data: { lists: paged(rows, paging).data } }
})

forMembers(
  api.shopPartners,
  ofShop((paging, { ownerId }) => {
    const partners = ties().flatMap(tie => (tie.shopId === ownerId && counsellorById(tie.memberId)) || [])
    return {
      response_data: paged(partners, paging).data.map(counsellor => {
        const { id, nickname: name, head_img } = memberById(counsellor.id)!
        return { id, member_id: id, member: { name, head_img, grade: counsellor.grade }, tag_arr: tagsOf(counsellor) }
      }),
    }
  }),
)

const tieTo = (shop_id: string, memberId: number) => ties().find(tie => tie.memberId === memberId && same(tie.shopId, shop_id))

forMembers(api.allShops, ({ keywords, ...paging }, { id: memberId }) => {
  const others = shops().filter(({ ownerId, name }) => ownerId !== memberId && mentions(keywords, name))
  const { count, data } = paged(others, paging)
  const lists = data.map(({ ownerId, name }) => ({
    member_id: ownerId,
    shop_name: name,
    count: salesOf(ownerId).length,
    is_bang: Number(!!tieTo(String(ownerId), memberId)),
  }))
  return { response_data: { count, lists } }
})

forMembers(api.bindShop, ({ shop_id }, { id: memberId }) => {
  const shop = shopOf(shop_id)
  if (!shop || shop.ownerId === memberId) return refuse('不能绑定该商城')
  if (!tieTo(shop_id, memberId)) allTies().push({ memberId, shopId: shop.ownerId })
})

forMembers(api.unbindShop, ({ shop_id }, { id: memberId }) => {
  const tie = tieTo(shop_id, memberId)
  if (tie) drop(allTies(), one => one === tie)
})
