import { toFen } from '@/core/money'
import { formatTime, unixNow } from '@/core/time'
import * as api from '@/features/counselling/privileges/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { banner, cover } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import {
  consultations,
  paymentOf,
  placeConsultation,
  seedConsultations,
  seededSn,
  Status,
} from '@server/world/counselling/consultations'
import { counsellorById, servicesOf } from '@server/world/counselling/counsellors'
import { MONTH, type Option, options, optionsOf, PERIODS, type Tier, TIERS } from '@server/world/counselling/privileges'
import { createOrder, type Order, type OrderKind, orders, paySeller, SALES, seedOrders } from '@server/world/orders/orders'
import { daysAgo, nextId } from '@server/world/state'
import { shopIdOf, type ThroughShop } from '@server/world/stores/shops'

const listPriceOf = ({ monthly, period }: Option) => monthly * period.months
const priceOf = (option: Option) => Math.round((listPriceOf(option) * option.period.percent) / 100)

interface Privilege extends ThroughShop {
  option: Option
  /** The order that holds its minutes and its room. */
  consultationSn?: string
  /** The colleague to whom the counsellor asks to hand it on. */
  offeredTo?: number
}

const minutesOf = ({ counsellorId, tier, period }: Option, clientId: number, paidAt: number) => ({
  clientId,
  counsellorId,
  serviceId: servicesOf(counsellorId)[0]?.id ?? 0,
  title: `${tier.title}专属咨询`,
  seconds: tier.minutes * 60 * period.months,
  listPrice: 0,
  paidAt,
  acceptedAt: paidAt,
  validUntil: paidAt + period.months * MONTH,
})

const privilege: OrderKind<Privilege> = {
  seller: ({ detail }) => detail.option.counsellorId,
  obstacle({ detail: { option } }, buyer) {
    if (!options().includes(option)) return '该特权已调整，请重新下单'
    return holds(buyer, option.counsellorId, option.tier) ? '您已开通该特权' : undefined
  },
  paid(order, buyer) {
    const { option } = order.detail
    const minutes = placeConsultation({ ...minutesOf(option, buyer.id, order.paidAt!), status: Status.paid })
    Object.assign(paymentOf(minutes), { status: 'paid', paidAt: order.paidAt, payType: order.payType })
    order.detail.consultationSn = minutes.sn
    paySeller(order, memberById(option.counsellorId)!, { title: '特权收益' })
  },
  concerns: ({ detail: { option } }) => [
    { member: option.counsellorId, page: SALES, did: `购买了您的特权“${option.tier.title}”` },
  ],
}

const purchaseOf = (option: Option) => ({
  title: `购买特权·${option.tier.title}`,
  fen: priceOf(option),
  listFen: listPriceOf(option),
  detail: { option },
})

const [SELLER, REGULAR, MINUTES_ID] = [101, 201, 450]
const seedOption = (tier: number, period: number) => optionsOf(SELLER, TIERS[tier])[period]!

seedConsultations(() => [{ id: MINUTES_ID, ...minutesOf(seedOption(1, 1), REGULAR, daysAgo(12)) }])
seedOrders<Privilege>(() => {
  const common = { kind: privilege, member: REGULAR }
  const running = { option: seedOption(1, 1), consultationSn: seededSn(MINUTES_ID), offeredTo: 3 }
  return [
    { ...common, ...purchaseOf(running.option), detail: running, status: 'paid', days: 12 },
    { ...common, ...purchaseOf(seedOption(2, 0)), status: 'refunded', days: 20 },
    { ...common, ...purchaseOf(seedOption(0, 0)), status: 'paid', days: 55 },
  ]
})

examples({
  '/pages/min/qy/qy': { query: { member_id: 3, istype: api.OfferMode.purchase }, visitors: true },
  '/pages/min/qy/more/more': { query: { typetitle: TIERS[0]!.title, ...textsOf(TIERS[0]!) }, visitors: true },
  '/pages/min/qy/index/index': { as: '13800000201' },
})

/** Those that were paid, the newest first. */
const bought = () =>
  [...orders().values()]
    .filter((order): order is Order<Privilege> => order.kind === privilege && !!order.paidAt)
    .sort((a, b) => b.paidAt! - a.paidAt!)
const endOf = ({ paidAt, detail }: Order<Privilege>) => paidAt! + detail.option.period.months * MONTH

function holds(member: Member | undefined, counsellorId: number, tier?: Tier): boolean {
  return bought()
    .filter(order => order.member === member?.id && order.status === 'paid' && endOf(order) > unixNow())
    .some(({ detail: { option } }) => option.counsellorId === counsellorId && (!tier || option.tier === tier))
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
  if (toFen(price) <= 0) return refuse('请输入价格')
  if (!periods.length) return refuse('请选择时长')
  for (const old of optionsOf(member.id, tier)) options().splice(options().indexOf(old), 1)
  options().push(...periods.map(period => ({ id: nextId(), counsellorId: member.id, tier, period, monthly: toFen(price) })))
})

forMembers(api.orderPrivilege, ({ noble_id, small_shop_id }, member) => {
  const option = options().find(({ id }) => same(id, noble_id))
  if (!option) return refuse('该特权已调整，请重新进入')
  if (option.counsellorId === member.id) return refuse('不能购买自己的特权')
  if (holds(member, option.counsellorId, option.tier)) return refuse('您已开通该特权')
  const purchase = purchaseOf(option)
  const { sn, fen } = createOrder(privilege, member, {
    ...purchase,
    detail: { ...purchase.detail, shopId: shopIdOf(small_shop_id) },
  })
  return { data: { sn, price: fen } }
})

function rowOf(order: Order<Privilege>, viewer: Member): api.PrivilegeOrder {
  const { option, consultationSn } = order.detail
  const [buyer, counsellor] = [memberById(order.member)!, memberById(option.counsellorId)!]
  return {
    sn: consultationSn ?? order.sn,
    group_id: consultations().find(({ sn }) => sn === consultationSn)?.roomId ?? 0,
    paytime: formatTime(order.paidAt, 'YYYY-MM-DD HH:MM'),
    exptime: formatTime(endOf(order)),
    is_t: viewer === buyer ? 2 : 1,
    member_id: buyer.id,
    mnickname: buyer.nickname,
    nickname: buyer.nickname,
    to_member_id: counsellor.id,
    tnickname: counsellor.nickname,
    tname: counsellor.name,
    typetitle: option.tier.title,
    icon2: cover(option.tier.id, 'service'),
    price: order.fen,
    byjn: option.period.name,
    order_status: order.status === 'paid' ? Status.paid : Status.refunded,
    is_daoqi: Number(endOf(order) <= unixNow()),
  }
}

forMembers(api.privilegeOrders, (fields, member) => {
  const page = (concerns: (order: Order<Privilege>) => unknown) =>
    paged(
      bought().flatMap(order => (concerns(order) ? rowOf(order, member) : [])),
      fields,
    )
  return {
    ...page(order => order.member === member.id || order.detail.option.counsellorId === member.id),
    orderin: page(order => order.detail.offeredTo === member.id).data,
    orderque: page(order => order.detail.offeredTo && order.member === member.id).data,
  }
})
