import * as api from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { mentions } from '@server/world/keywords'
import { cities } from '@server/world/kit/regions'
import { receive } from '@server/world/money/wallet'
import { createOrder, type OrderKind } from '@server/world/orders/orders'
import { daysAgo, nextId } from '@server/world/state'
import { affiliations, type Store, storeById, stores } from '@server/world/stores/stores'

const { AffiliationState: State } = api

const OWNER = '13800000003'
examples({
  '/pages/min/newPage/somnarazhongxin': { visitors: true },
  '/pages/min/newPage/guakaomendian': { as: '13800000002' },
  '/pages/min/newPage/fafangticheng': { query: { store_id: 1 }, as: OWNER },
  '/pages/min/newPage/givemoney': { query: { store_id: 1, infos: { id: 4, member_id: 111, nickname: '韩立言' } }, as: OWNER },
})

const ownerOf = (store: Store) => memberById(store.ownerId)!
const typeOf = (store: Store) => (store.hypnosisCentre ? api.StoreType.hypnosisCentre : api.StoreType.offline)
const staffOf = (store: Store, status: unknown = State.affiliated) =>
  affiliations().filter(one => one.storeId === store.id && same(one.status, status))
const hoursOf = (store: Store) =>
  [store.ownerId, ...staffOf(store).map(one => one.counsellorId)].reduce(
    (sum, id) => sum + (counsellorById(id)?.hoursServed ?? 0),
    0,
  )

function storeRow(store: Store): api.StoreRecord {
  return {
    id: store.id,
    store_type: typeOf(store),
    name: store.name,
    thumb: store.picture,
    help_count: store.peopleServed,
    zuzhuang: ownerOf(store).name,
    memberArray: staffOf(store).map(({ counsellorId: id }) => ({ id, head_img: memberById(id)?.head_img })),
  }
}

answer(api.storeList, fields => {
  const degreesTo = (store: Store) => {
    const city = cities.find(({ id }) => id === ownerOf(store).city_id)!
    return Math.hypot(city.latitude - +fields.latitude, city.longitude - +fields.longitude)
  }
  const ranks = new Map<number, (store: Store) => number>([
    [api.StoreOrder.sales, store => -store.peopleServed],
    [api.StoreOrder.hours, store => -hoursOf(store)],
    [api.StoreOrder.distance, degreesTo],
  ])
  const rank = ranks.get(+fields.order) ?? ((store: Store) => -store.rating)
  const isInRegion = (store: Store) =>
    (['province_id', 'city_id', 'area_id'] as const).every(level => !+fields[level] || +fields[level] === ownerOf(store)[level])
  const found = stores()
    .filter(store => same(typeOf(store), fields.store_type) && isInRegion(store) && mentions(fields.keywords, store.name))
    .sort((a, b) => rank(a) - rank(b))
  return { response_data: { list: paged(found, { page: fields.page, limit: fields.num }).data.map(storeRow) } }
})

answer(api.affiliatedStores, ({ member_id }) => {
  const joined = stores().filter(store => staffOf(store).some(one => same(one.counsellorId, member_id)))
  const list = joined.map(({ id, name, picture, address }) => ({
    store_id: id,
    store_info: { id, name, thumb: picture, address },
  }))
  return { status: Number(list.length > 0), response_data: { list } }
})

/** A refused application stands in nobody's way. */
const standing = (member: Member, storeId: number) =>
  affiliations().find(one => one.counsellorId === member.id && one.storeId === storeId && one.status <= State.affiliated)

forMembers(api.affiliableStores, ({ type, status, ...paging }, member) => {
  const rows = stores()
    .filter(store => same(typeOf(store), type) && store.ownerId !== member.id)
    .filter(store => same(standing(member, store.id)?.status ?? api.NOT_JOINED, status))
    .map(store => ({
      id: store.id,
      store_id: store.id,
      status: String(standing(member, store.id)?.status ?? State.none),
      thumb: store.picture,
      name: store.name,
      help_count: store.peopleServed,
      sale_time: `${hoursOf(store)}小时`,
      count: staffOf(store).length,
    }))
  const { count, data } = paged(rows, paging)
  return { response_data: { count, list: data } }
})

const APPLIED_ALREADY = '已申请挂靠该门店，请勿重复提交'

const application: OrderKind<{ storeId: number }> = {
  obstacle: ({ detail }, buyer) => standing(buyer, detail.storeId) && APPLIED_ALREADY,
  paid({ detail: { storeId } }, { id: counsellorId }) {
    affiliations().unshift({ id: nextId(), storeId, counsellorId, status: State.waiting, applied: daysAgo(0), decided: 0 })
  },
}

forMembers(api.changeAffiliation, ({ store_id, status }, member) => {
  const store = storeById(store_id)
  if (!store) return refuse('门店不存在')
  const own = standing(member, store.id)
  if (status === '99') return own ? void affiliations().splice(affiliations().indexOf(own), 1) : refuse('尚未挂靠该门店')
  if (own) return refuse(APPLIED_ALREADY)
  if (!counsellorById(member.id)) return refuse('请先完成咨询师认证')
  if (store.ownerId === member.id) return refuse('不能挂靠自己的门店')
  const { sn } = createOrder(application, member, {
    title: '门店挂靠费',
    fen: api.AFFILIATION_FEE,
    detail: { storeId: store.id },
  })
  return { response_data: { sn } }
})

const ownStore = (member: Member, id: string) => stores().find(store => same(store.id, id) && store.ownerId === member.id)

forMembers(api.storeCounsellors, ({ store_id, status, ...paging }, member) => {
  const store = ownStore(member, store_id)
  if (!store) return refuse('门店不存在')
  const { count, data } = paged(staffOf(store, status), paging)
  const list = data.map(({ id, counsellorId, status }) => {
    const { head_img, nickname } = memberById(counsellorId)!
    const { peopleHelped, hoursServed } = counsellorById(counsellorId) ?? {}
    return {
      id,
      status,
      member_id: counsellorId,
      head_img,
      nickname,
      help_count: peopleHelped ?? 0,
      sale_time: `${hoursServed ?? 0}小时`,
    }
  })
  return { response_data: { count, list } }
})

const commission: OrderKind<{ payeeId: number }> = {
  paid: ({ sn, fen, detail, bill }) => receive(memberById(detail.payeeId)!, 'amount', fen, { ...bill, title: '门店提成', sn }),
}

forMembers(api.commissionOrder, ({ store_id, to_member_id, amount, remarks }, member) => {
  const store = ownStore(member, store_id)
  if (!store) return refuse('门店不存在')
  if (!staffOf(store).some(one => same(one.counsellorId, to_member_id))) return refuse('该咨询师未挂靠本门店')
  if (!/^[1-9]\d*$/.test(amount)) return refuse('请输入发放金额')
  const order = { title: '发放提成', fen: +amount, detail: { payeeId: +to_member_id }, bill: { remarks } }
  return { response_data: { sn: createOrder(commission, member, order).sn } }
})
