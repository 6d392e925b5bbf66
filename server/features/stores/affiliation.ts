/** Counsellors and stores find each other: applying, deciding, ending, and what an owner pays out. */
import { formatTime } from '@/core/time'
import { DepositKind } from '@/features/money/deposits/api'
import { formatPrice } from '@/core/money'
import * as api from '@/features/stores/affiliation/api'
import { StoreType } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { tagsOf } from '@server/world/counselling/counsellorRows'
import { counsellorById } from '@server/world/counselling/counsellors'
import { isAmount } from '@server/world/money/amounts'
import { due, guarantors, takeStoreFee } from '@server/world/money/deposits'
import { credit } from '@server/world/money/credit'
import { createOrder, nobody, type OrderKind, WALLET } from '@server/world/orders/orders'
import {
  applyTo,
  costsFee,
  decideOn,
  endOfTerm,
  hoursOf,
  leave,
  obstacleToJoining,
  staffOf,
  standingOf,
  stateOf,
} from '@server/world/stores/affiliations'
import { publicStores, type Store, storeById, storeOwnedBy } from '@server/world/stores/stores'

const { AffiliationState: State } = api

const OWNER = '13800000003'
const COUNSELLOR = '13800000002'
/** Works under two hypnosis centres. */
const AFFILIATED = '13800000111'
examples({
  '/pages/min/newPage/guakaomendian': { as: COUNSELLOR },
  '/pages/min/newPage/fafangticheng': { query: { store_id: 1 }, as: OWNER },
  '/pages/min/newPage/givemoney': { query: { store_id: 1, infos: { id: 4, member_id: 111, nickname: '韩立言' } }, as: OWNER },
  '/pages/min/subordinate/subordinate': { as: '13800000118' },
  '/pages/min/Store-management/affiliatedtheheadquarters': { as: COUNSELLOR },
  '/pages/min/Store-management/storeList': { as: COUNSELLOR },
  '/pages/min/Store-management/goMain': { as: AFFILIATED },
  '/pages/min/Store-management/sxcity': { as: AFFILIATED },
  '/pages/min/Store-management/store-depends': { query: { shengid: 1, shiid: 2 }, as: AFFILIATED },
})

forMembers(api.affiliableStores, ({ type, status, ...paging }, member) => {
  const rows = publicStores()
    .filter(store => same(store.kind, type) && store.ownerId !== member.id)
    .filter(store => same(standingOf(member, store)?.status ?? api.NOT_JOINED, status))
    .map(store => ({
      id: store.id,
      store_id: store.id,
      status: String(standingOf(member, store)?.status ?? State.none),
      thumb: store.picture,
      name: store.name,
      help_count: store.peopleServed,
      sale_time: `${hoursOf(store) || '0.00'}小时`,
      count: staffOf(store).length,
      weight: store.level,
    }))
  const { count, data } = paged(rows, paging)
  return { response_data: { count, list: data } }
})

forMembers(api.affiliableCentres, ({ type, province_id, city_id, area_id, ...paging }, member) => {
  const wanted = { province_id, city_id, area_id }
  const isInRegion = ({ place }: Store) =>
    (['province_id', 'city_id', 'area_id'] as const).every(
      level => !+wanted[level].split(',')[0]! || wanted[level].split(',').some(id => same(id, place[level])),
    )
  const found = publicStores().filter(
    store => same(store.kind, type || StoreType.hypnosisCentre) && store.ownerId !== member.id && isInRegion(store),
  )
  const list = paged(found, paging).data.map(store => {
    const own = standingOf(member, store)
    return {
      ...store.place,
      id: store.id,
      name: store.name,
      thumb: store.picture,
      address: store.address,
      is_affiliation: stateOf(member, store),
      start_time: formatTime(own?.decided),
      expire_time: own?.decided ? formatTime(endOfTerm(own)) : '',
    }
  })
  return { response_data: { list } }
})

const application: OrderKind<{ storeId: number }> = {
  obstacle: ({ detail }, buyer) => obstacleToJoining(buyer, storeById(detail.storeId))?.text,
  paid: (order, buyer) => applyTo(storeById(order.detail.storeId)!, buyer, order),
  // The store's owner hears of the application itself.
  concerns: nobody,
}

const publicStore = (id: string) => publicStores().find(store => same(store.id, id))

forMembers(api.changeAffiliation, ({ store_id, status }, member) => {
  const store = publicStore(store_id)
  if (same(status, State.ended)) return leave(store, member)
  const obstacle = obstacleToJoining(member, store)
  if (obstacle || !store) return obstacle
  if (!costsFee(store)) return applyTo(store, member)
  const { sn } = createOrder(application, member, {
    title: '门店挂靠费',
    fen: api.AFFILIATION_FEE,
    detail: { storeId: store.id },
  })
  return { response_data: { sn } }
})

forMembers(api.askAffiliation, ({ store_id, status }, member) => {
  const store = publicStore(store_id)
  if (same(status, State.ended)) return leave(store, member)
  const obstacle = obstacleToJoining(member, store)
  if (obstacle || !store) return obstacle
  if (!costsFee(store)) return applyTo(store, member)
  return due(member, DepositKind.affiliation) > 0 ? refuse('请先交纳挂靠费') : applyTo(store, member, takeStoreFee(member))
})

forMembers(api.storeCounsellors, ({ store_id, status, ...paging }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return refuse('门店不存在')
  const { count, data } = paged(staffOf(store, status), paging)
  const list = data.map(one => {
    const { head_img, nickname } = memberById(one.counsellorId)!
    const counsellor = counsellorById(one.counsellorId)
    return {
      id: one.id,
      status: one.status,
      member_id: one.counsellorId,
      head_img,
      nickname,
      level_id: counsellor?.grade ?? 0,
      vip: Number(!!counsellor?.yellowV),
      is_slow: Number(guarantors().has(one.counsellorId)),
      help_count: counsellor?.peopleHelped ?? 0,
      sale_time: `${counsellor?.hoursServed ?? 0}小时`,
      tag_arr: counsellor ? tagsOf(counsellor) : [],
      created_time: formatTime(one.applied, 'YYYY-MM-DD HH:MM'),
      start_time: formatTime(one.decided),
      expire_time: one.decided ? formatTime(endOfTerm(one)) : '',
    }
  })
  return { response_data: { count, list } }
})

forMembers(api.decideAffiliation, decideOn)
forMembers(api.decideInGroup, decideOn)

const commission: OrderKind<{ payeeId: number }> = {
  withdrawable: true,
  paid: ({ sn, fen, detail, bill }) => credit(memberById(detail.payeeId)!, fen, { ...bill, title: '门店提成', sn }),
  concerns: ({ fen, detail }) => [
    { member: detail.payeeId, page: WALLET, did: `给您发放了${formatPrice(fen)}元提成`, moneyOnly: true },
  ],
}

forMembers(api.commissionOrder, ({ store_id, to_member_id, amount, remarks }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return refuse('门店不存在')
  if (!staffOf(store).some(one => same(one.counsellorId, to_member_id))) return refuse('该咨询师未挂靠本门店')
  if (!isAmount(+amount)) return refuse('请输入发放金额')
  const order = { title: '发放提成', fen: +amount, detail: { payeeId: +to_member_id }, bill: { remarks } }
  return { response_data: { sn: createOrder(commission, member, order).sn } }
})
