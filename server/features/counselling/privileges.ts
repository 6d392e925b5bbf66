import { toFen } from '@/core/money'
import { formatTime, unixNow } from '@/core/time'
import * as api from '@/features/counselling/privileges/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { banner, cover } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import {
  type Consultation,
  consultations,
  counselling,
  paymentOf,
  placeConsultation,
  seedConsultations,
  Status,
  Use,
} from '@server/world/counselling/consultations'
import { counsellorById, servicesOf } from '@server/world/counselling/counsellors'
import { MONTH, type Option, options, optionsOf, PERIODS, type Tier, TIERS } from '@server/world/counselling/privileges'
import { isAmount } from '@server/world/money/amounts'
import { type OrderKind, paySeller, SALES } from '@server/world/orders/orders'
import { drop, daysAgo, nextId } from '@server/world/state'
import { shopIdOf } from '@server/world/stores/shops'

const listPriceOf = ({ monthly, period }: Option) => monthly * period.months
const priceOf = (option: Option) => Math.round((listPriceOf(option) * option.period.percent) / 100)

/** Its minutes are an order like any other, which ends with its term. */
interface Privilege extends Consultation {
  option: Option
  /** The colleague to whom the counsellor asks to hand it on. */
  offeredTo?: number
}
const isPrivilege = (order: Consultation): order is Privilege => order.withPrivilege

const termsOf = (option: Option, clientId: number) => ({
  clientId,
  counsellorId: option.counsellorId,
  serviceId: servicesOf(option.counsellorId)[0]?.id ?? 0,
  title: `${option.tier.title}专属咨询`,
  seconds: option.tier.minutes * 60 * option.period.months,
  listPrice: listPriceOf(option),
  fen: priceOf(option),
  withPrivilege: true,
  option,
})
const running = ({ period }: Option, paidAt: number) => ({
  status: Status.paid,
  paidAt,
  acceptedAt: paidAt,
  validUntil: paidAt + period.months * MONTH,
})

const privilege: OrderKind<Consultation> = {
  isOwed: counselling.isOwed,
  // The counsellor earns it month by month.
  earned: ({ detail: { paidAt, validUntil } }) =>
    (Math.floor((Math.min(daysAgo(0), validUntil) - paidAt) / MONTH) * MONTH) / (validUntil - paidAt),
  seller: counselling.seller,
  get listing() {
    return counselling.listing
  },
  obstacle({ detail }, buyer) {
    const { option } = detail as Privilege
    if (!options().includes(option)) return '该特权已调整，请重新下单'
    return holds(buyer, option.counsellorId, option.tier) ? '您已开通该特权' : undefined
  },
  paid(order) {
    const { option } = order.detail as Privilege
    Object.assign(order.detail, running(option, order.paidAt!))
    paySeller(order, memberById(option.counsellorId)!, { title: '特权收益', remarks: '收益按月计入余额。' })
  },
  concerns: ({ detail: { counsellorId, title } }) => [{ member: counsellorId, page: SALES, did: `购买了您的特权“${title}”` }],
}

const [SELLER, REGULAR, FIRST_ID] = [101, 201, 450]
const seeded = (tier: number, period: number, days: number, own: Partial<Privilege>) => {
  const option = optionsOf(SELLER, TIERS[tier])[period]!
  return { ...termsOf(option, REGULAR), ...running(option, daysAgo(days)), ...own }
}
seedConsultations(() =>
  [
    seeded(1, 1, 12, { offeredTo: 3 }),
    seeded(2, 0, 20, { status: Status.refunded }),
    seeded(0, 0, 55, { status: Status.finished, use: Use.finished }),
  ].map((terms, index) => ({ ...terms, id: FIRST_ID + index })),
)

examples({
  '/pages/min/qy/qy': { query: { member_id: 3, istype: api.OfferMode.purchase }, visitors: true },
  '/pages/min/qy/more/more': { query: { typetitle: TIERS[0]!.title, ...textsOf(TIERS[0]!) }, visitors: true },
  '/pages/min/qy/index/index': { as: '13800000201' },
})

/** Those that were paid, the newest first. */
const bought = () => consultations().filter(order => isPrivilege(order) && !!order.paidAt) as Privilege[]

const isOver = ({ status, validUntil }: Privilege) => status !== Status.paid || validUntil <= unixNow()

function holds(member: Member | undefined, counsellorId: number, tier?: Tier): boolean {
  return bought()
    .filter(order => order.clientId === member?.id && !isOver(order))
    .some(({ option }) => option.counsellorId === counsellorId && (!tier || option.tier === tier))
}

function textsOf({ minutes, usual }: Tier) {
  return {
    txt1: `有效期内每月含 ${minutes} 分钟专属咨询，可随时文字联系咨询师，或进入专属咨询室。`,
    txt2: `每月 ${usual} 元左右；3 个月 9.5 折，6 个月 9 折，12 个月 8 折。`,
  }
}

answer(api.privilegeState, ({ member_id }, viewer) => ({
  ismy: Number(same(viewer?.id, member_id)),
  isaceive: Number(optionsOf(+member_id).length > 0),
  isbuy: Number(holds(viewer, +member_id)),
}))

answer(api.privilegeTiers, ({ from_member_id }, viewer) => {
  const counsellorId = +from_member_id
  const tiers = TIERS.map((tier): api.PrivilegeTier => {
    const offered = optionsOf(counsellorId, tier)
    return {
      id: tier.id,
      typetitle: tier.title,
      price: offered[0] ? offered[0].monthly / 100 : '',
      equity: banner(tier.id + 2, `每月 ${tier.minutes} 分钟专属咨询`, tier.motto),
      ...textsOf(tier),
      is_true: Number(offered.length > 0),
      is_buy: Number(holds(viewer, counsellorId, tier)),
      monthlist: PERIODS.map(period => ({
        id: period.id,
        name: period.name,
        type: Number(offered.some(one => one.period === period)),
      })),
      noblelist: offered.map(one => ({
        id: one.id,
        name: one.period.name,
        price: priceOf(one) / 100,
        oldprice: listPriceOf(one) / 100,
      })),
    }
  })
  return { data: tiers.filter(tier => tier.is_true || viewer?.id === counsellorId) }
})

forMembers(api.publishTier, ({ type, price, from_member_id, monthid }, member) => {
  const tier = TIERS.find(({ id }) => same(id, type))
  const periods = PERIODS.filter(({ id }) => monthid.split(',').includes(String(id)))
  if (!counsellorById(member.id) || !same(member.id, from_member_id)) return refuse('只有咨询师本人可以开通')
  if (!tier) return refuse('特权不存在')
  if (!isAmount(toFen(price))) return refuse('请输入价格')
  if (!periods.length) return refuse('请选择时长')
  for (const old of optionsOf(member.id, tier)) drop(options(), one => one === old)
  options().push(...periods.map(period => ({ id: nextId(), counsellorId: member.id, tier, period, monthly: toFen(price) })))
})

forMembers(api.orderPrivilege, ({ noble_id, small_shop_id }, member) => {
  const option = options().find(({ id }) => same(id, noble_id))
  if (!option) return refuse('该特权已调整，请重新进入')
  if (option.counsellorId === member.id) return refuse('不能购买自己的特权')
  if (holds(member, option.counsellorId, option.tier)) return refuse('您已开通该特权')
  const order = placeConsultation({ ...termsOf(option, member.id), shopId: shopIdOf(small_shop_id) }, privilege)
  // Without a consultation's bill it doesn't use up the discount on a first order.
  Object.assign(paymentOf(order), { title: `购买特权·${option.tier.title}`, bill: undefined })
  return { data: { sn: order.sn, price: order.fen } }
})

function rowOf(order: Privilege, viewer: Member): api.PrivilegeOrder {
  const { option, status } = order
  const [buyer, counsellor] = [memberById(order.clientId)!, memberById(order.counsellorId)!]
  return {
    sn: order.sn,
    group_id: order.roomId,
    hour_second: order.secondsLeft,
    paytime: formatTime(order.paidAt, 'YYYY-MM-DD HH:MM'),
    exptime: formatTime(order.validUntil),
    is_t: viewer === buyer ? 2 : 1,
    member_id: buyer.id,
    mnickname: buyer.nickname,
    nickname: buyer.nickname,
    to_member_id: counsellor.id,
    tnickname: counsellor.nickname,
    tname: counsellor.nickname,
    typetitle: option.tier.title,
    icon2: cover(option.tier.id, 'service'),
    price: order.fen,
    byjn: option.period.name,
    order_status: status === Status.refunded ? Status.refunded : Status.paid,
    is_daoqi: Number(isOver(order)),
  }
}

forMembers(api.privilegeOrders, (fields, member) => {
  const page = (concerns: (order: Privilege) => unknown) =>
    paged(
      bought().flatMap(order => (concerns(order) ? rowOf(order, member) : [])),
      fields,
    )
  return {
    ...page(order => order.clientId === member.id || order.counsellorId === member.id),
    orderin: page(order => order.offeredTo === member.id).data,
    orderque: page(order => order.offeredTo && order.clientId === member.id).data,
  }
})
