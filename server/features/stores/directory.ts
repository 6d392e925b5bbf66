/** Stores as everybody sees them. */
import * as api from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { answer, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { isShown } from '@server/world/account/blocks'
import { isFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { tagsOf } from '@server/world/counselling/counsellorRows'
import { counsellorById } from '@server/world/counselling/counsellors'
import { mentions } from '@server/world/keywords'
import { hoursOf, staffOf, storesOf } from '@server/world/stores/affiliations'
import { fullAddress, positionOf, publicStores, type Store } from '@server/world/stores/stores'

examples({
  '/pages/min/newPage/somnarazhongxin': { visitors: true },
  '/pages/www_md/index': { visitors: true },
  '/pages/xxx_md/index': { visitors: true },
  '/pages/www_md/items': { query: { member_id: 3600 }, visitors: true },
  '/pages/min/Store-management/store_details': { query: { store_id: 1, port: '' }, visitors: true },
  '/pages/min/Store-management/store_details_2': { query: { store_id: 2, port: '', typess: 1 }, visitors: true },
})

const ownerOf = (store: Store) => memberById(store.ownerId)!

/** Without any hours "0.00分钟": the lists show only times above 0. */
const timeServed = (store: Store) => (hoursOf(store) ? `${hoursOf(store)}小时` : '0.00分钟')

const storeRow = (store: Store): api.StoreRecord => ({
  id: store.id,
  store_type: store.kind,
  name: store.name,
  thumb: store.picture,
  store_code: store.code,
  t_content: store.introduction,
  help_count: store.peopleServed,
  sale_time: timeServed(store),
  zuzhuang: isShown(store.ownerId) ? ownerOf(store).nickname : undefined,
  memberArray: staffOf(store)
    .filter(({ counsellorId }) => isShown(counsellorId))
    .map(({ counsellorId: id }) => ({ id, head_img: memberById(id)?.head_img })),
  ...store.place,
})

answer(api.storeList, fields => {
  const degreesTo = (store: Store) => {
    const { latitude, longitude } = positionOf(store)
    return Math.hypot(latitude - +fields.latitude, longitude - +fields.longitude)
  }
  const ranks = new Map<number, (store: Store) => number>([
    [api.StoreOrder.sales, store => -store.peopleServed],
    [api.StoreOrder.hours, store => -hoursOf(store)],
    [api.StoreOrder.distance, degreesTo],
  ])
  const rank = ranks.get(+fields.order) ?? ((store: Store) => -store.rating)
  const isInRegion = ({ place }: Store) =>
    (['province_id', 'city_id', 'area_id'] as const).every(level => !+fields[level] || +fields[level] === place[level])
  const found = publicStores()
    .filter(store => same(store.kind, fields.store_type) && isInRegion(store) && mentions(fields.keywords, store.name))
    .sort((a, b) => rank(a) - rank(b))
  return { response_data: { list: paged(found, fields).data.map(storeRow) } }
})

answer(api.storeDetail, ({ store_id }, viewer) => {
  const store = publicStores().find(({ id }) => same(id, store_id))
  if (!store) return refuse('门店不存在')
  return {
    response_data: {
      ...store.place,
      ...positionOf(store),
      address: store.address,
      store_type: store.kind,
      name: store.name,
      thumb: store.picture,
      store_pic: store.pictures,
      help_count: store.peopleServed,
      sale_time: timeServed(store),
      is_self: store.isOpen ? api.OpenState.open : api.OpenState.closed,
      start_time: store.opens,
      end_time: store.closes,
      tag_ids: store.tags.join(),
      t_content: store.introduction,
      weight: store.level,
      is_attention: Number(isFollowing(viewer?.id, store.id, 'store')),
    },
  }
})

function personRow(memberId: number): api.StoreCounsellor {
  const { id, nickname: name, head_img } = memberById(memberId)!
  const counsellor = counsellorById(id)
  return {
    id,
    member_id: id,
    member: { name, head_img, grade: counsellor?.grade ?? 0 },
    tag_arr: counsellor ? tagsOf(counsellor) : [],
  }
}

answer(api.storePeople, ({ store_id }) => {
  const store = publicStores().find(({ id }) => same(id, store_id))
  if (!store) return refuse('门店不存在')
  const rowsOf = (ids: number[]) => ids.filter(isShown).map(personRow)
  const staff = staffOf(store).map(({ counsellorId }) => counsellorId)
  return { response_data: { storeleader: rowsOf([store.ownerId]), list: rowsOf(staff) } }
})

answer(api.affiliatedStores, ({ member_id }) => {
  const list = storesOf(Number(member_id)).map(store => ({
    store_id: store.id,
    store_info: { id: store.id, name: store.name, thumb: store.picture, address: fullAddress(store) },
  }))
  return { status: Number(list.length > 0), response_data: { list } }
})
