/** A store in its owner's hands. */
import { myStores } from '@/features/mine/centre/api'
import { OpenState, ReviewState, StoreType } from '@/features/stores/directory/api'
import * as api from '@/features/stores/management/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { placeByIds } from '@server/world/kit/regions'
import { hoursOf, staffOf } from '@server/world/stores/affiliations'
import { publicStores, type Store, storeOwnedBy, stores } from '@server/world/stores/stores'

const as = '13800000003'
examples({
  '/pages/min/Store-management/store_management': { as },
  '/pages/min/Store-management/store-depend': { query: { type: 1 }, as },
  '/pages/min/Store-management/store-mdlist': { query: { type: 1 }, as },
  '/pages/min/Store-management/store_datum': { query: { store_id: 1 }, as },
  '/pages/min/Store-management/openhours': { query: { store_id: 1 }, as },
  '/pages/min/Store-management/checkCity': { query: { store_id: 1 }, as },
  '/pages/min/Store-management/store-mystore': { as },
  '/pages/min/open-shop/open-shop': { as },
})

const ownedBy = (member: Member) => stores().filter(store => store.ownerId === member.id)

forMembers(myStores, ({ store_type, verif_status }, member) => ({
  count: ownedBy(member).filter(
    ({ kind, review }) => (!+store_type || same(kind, store_type)) && (!+verif_status || same(review, verif_status)),
  ).length,
}))

forMembers(api.storeCounts, (_, member) => {
  const count = (kind: number) => ownedBy(member).filter(store => store.kind === kind).length
  return {
    data: { count1: count(StoreType.hypnosisCentre), count2: count(StoreType.listeningGroup), count3: count(StoreType.offline) },
  }
})

/** Among all of its kind, from 1; 0 until it has passed. */
const rankOf = ({ id, kind }: Store) =>
  publicStores()
    .filter(store => store.kind === kind)
    .sort((a, b) => b.rating - a.rating)
    .findIndex(store => store.id === id) + 1

const rowOf = (store: Store): api.OwnStore => ({
  ...store.place,
  id: store.id,
  store_type: store.kind,
  name: store.name,
  thumb: store.picture,
  address: store.address,
  verif_status: store.review,
  refuse_desc: store.refusal,
  is_self: store.isOpen ? OpenState.open : OpenState.closed,
  help_count: store.peopleServed,
  sale_time: `${hoursOf(store)}小时`,
  count: staffOf(store).length,
  weight: store.level,
  ranking: rankOf(store),
})

forMembers(api.ownStores, ({ store_type, verif_status, ...paging }, member) => {
  const wanted = ownedBy(member).filter(
    ({ kind, review }) => (!+store_type || same(kind, store_type)) && (!+verif_status || same(review, verif_status)),
  )
  return { response_data: paged(wanted, paging).data.map(rowOf) }
})

forMembers(api.storeData, ({ store_id }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return refuse('门店不存在')
  return {
    response_data: {
      ...store.place,
      name: store.name,
      thumb: store.picture,
      store_pic: store.pictures,
      address: store.address,
      phone: store.phone,
      start_time: store.opens,
      end_time: store.closes,
      t_content: store.introduction,
    },
  }
})

const isTime = (text: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text)
export const listFrom = (text: string) => text.split(',').filter(Boolean)

/** What each field of the request changes, or why it can't. */
const CHANGES: Record<string, (text: string) => Partial<Store> | string> = {
  is_self: text => ({ isOpen: same(text, OpenState.open) }),
  start_time: text => (isTime(text) ? { opens: text } : '营业时间格式不正确'),
  end_time: text => (isTime(text) ? { closes: text } : '营业时间格式不正确'),
  name: text => (text ? { name: text } : '门店名称不能为空'),
  phone: text => (/^\d{0,12}$/.test(text) ? { phone: text } : '门店服务电话格式不正确'),
  address: address => ({ address }),
  t_content: introduction => ({ introduction }),
  thumb: picture => (picture ? { picture } : '请上传门店图片'),
  store_pic: text => ({ pictures: listFrom(text) }),
}

forMembers(api.reviseStore, (fields, member) => {
  const store = storeOwnedBy(member, fields.id)
  if (!store) return refuse('门店不存在')
  if (store.review !== ReviewState.passed) return refuse('门店尚未通过认证，暂不可修改')
  const changes: Partial<Store> = {}
  for (const [field, change] of Object.entries(CHANGES)) {
    if (!(field in fields)) continue
    const result = change(fields[field as keyof typeof fields])
    if (typeof result === 'string') return refuse(result)
    Object.assign(changes, result)
  }
  if (fields.province_id) {
    changes.place = placeByIds(fields.province_id, fields.city_id, fields.area_id)
    if (!changes.place.area_id) return refuse('请选择省市区')
  }
  Object.assign(store, changes)
  return { response_data: { id: store.id } }
})

/** The refusal for who may not found a listening group. */
export const groupRefusal = (member: Member) =>
  counsellorById(member.id)?.hoursServed ? undefined : refuse('成为咨询师满三个月后，才可以认证倾听小组')

forMembers(api.mayFoundGroup, (_, member) => groupRefusal(member))
