import { formatTime } from '@/core/time'
import { placeNames } from '@/features/kit/regions/places'
import * as api from '@/features/points/mall/api'
import { answer, forMembers, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { goodsPicture } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import { grantCoupon } from '@server/world/money/coupons'
import { pinRefusal } from '@server/world/money/wallet'
import { addressOf } from '@server/world/points/addresses'
import {
  CATEGORIES,
  type Exchange,
  exchanges,
  GOODS,
  goodsById,
  leftOf,
  paidFor,
  returnedFor,
  soldOf,
} from '@server/world/points/exchanges'
import { movePoints } from '@server/world/points/ledger'
import { daysAgo, nextId } from '@server/world/state'
import { same } from '@/platform/basics'

const { ExchangeState: State } = api
const NO_GOODS = refuse('商品已下架')

const rowOf = (goods: (typeof GOODS)[number]): api.MallGoods => ({
  goods_id: goods.id,
  goods_title: goods.title,
  goods_img: goodsPicture(goods.picture),
  goods_typename: goods.category,
  textspan: goods.line,
  goods_integral: goods.points,
  goods_cost: goods.worth,
  goods_sales: soldOf(goods),
  goods_stock: leftOf(goods),
})

answer(api.mallGoods, ({ keywords }) => ({
  data: GOODS.filter(({ title, category, line }) => `${title} ${category} ${line}`.includes(keywords.trim()))
    .sort((a, b) => soldOf(b) - soldOf(a))
    .map(rowOf),
}))

answer(api.goodsTypes, () => ({ data: CATEGORIES.map((goods_typename, index) => ({ goods_type: index + 1, goods_typename })) }))

answer(api.goodsInfo, ({ goods_id }) => {
  const goods = goodsById(goods_id)
  if (!goods) return NO_GOODS
  const goods_send = goods.coupon ? api.Delivery.none : api.Delivery.byPost
  return { data: { ...rowOf(goods), goods_info: goods.info, goods_send, goods_sill: goods.level } }
})

forMembers(api.exchangeGoods, ({ goods_id, nums, pay_password, address_id }, member) => {
  const goods = goodsById(goods_id)
  const pieces = Number(nums)
  if (!goods) return NO_GOODS
  if (!(Number.isInteger(pieces) && pieces >= 1 && pieces <= api.MOST_PIECES)) return refuse('兑换数量有误')
  if (goods.level > api.HIGHEST_LEVEL) return refuse('等级不足')
  const address = goods.coupon ? undefined : addressOf(member, address_id)
  if (!goods.coupon && !address) return refuse('请填写配送地址')
  if (leftOf(goods) < pieces) return refuse('商品库存不足')
  if (!member.pinDigest) return refuse('您未设置密码', api.NO_PIN)
  const refusal = pinRefusal(member, pay_password) ?? movePoints(member, -goods.points * pieces, paidFor(goods))
  if (refusal) return refusal

  const { coupon } = goods
  if (coupon) for (let piece = 0; piece < pieces; piece++) grantCoupon(member, coupon)
  const order: Exchange = {
    id: nextId(),
    member: member.id,
    goods,
    pieces,
    at: daysAgo(0),
    status: coupon ? State.finished : State.waiting,
    address: address && { ...address },
    waybill: '',
  }
  exchanges().unshift(order)
  return { msg: '兑换成功', order_id: order.id }
})

const orderOf = (member: Member, id: string) => exchanges().find(one => one.member === member.id && same(one.id, id))
const NO_ORDER = refuse('兑换记录不存在')

const headOf = ({ id, goods, pieces }: Exchange) => ({
  order_id: id,
  goods_img: goodsPicture(goods.picture),
  goods_title: goods.title,
  nums: pieces,
})

forMembers(api.exchangeOrders, (_, member) => ({
  data: exchanges()
    .filter(one => one.member === member.id)
    .map(one => ({ ...headOf(one), createtime: formatTime(one.at, 'YYYY-MM-DD HH:MM'), status: one.status })),
}))

forMembers(api.exchangeOrder, ({ order_id }, member) => {
  const order = orderOf(member, order_id)
  if (!order) return NO_ORDER
  const { goods, pieces, address } = order
  return {
    data: {
      ...headOf(order),
      createtime: order.at,
      integral: goods.points * pieces,
      goods_cost: goods.worth,
      pay_sn: `DH${order.at}${order.id}`,
      send_sn: order.waybill,
      address_id: address?.id ?? 0,
      name: address?.name ?? '',
      mobile: address?.mobile ?? '',
      address: address ? placeNames(address.place).join('') : '',
      address_detail: address?.detail ?? '',
    },
  }
})

forMembers(api.confirmReceipt, ({ order_id }, member) => {
  const order = orderOf(member, order_id)
  if (!order) return NO_ORDER
  if (order.status !== State.shipped) return refuse('该商品尚未发货或已确认收货')
  order.status = State.finished
  return { msg: '确认收货成功' }
})

reviewed<Exchange>('exchange', {
  title: '兑换订单',
  page: '/pages/PointsMall/conversion',
  passed: '您兑换的商品已发货，请留意查收。',
  rejected: ({ goods, pieces }) => `您兑换的“${goods.title}”未能发货，${goods.points * pieces}Davoder已退回`,
  waiting: () => exchanges().filter(({ status }) => status === State.waiting),
  member: ({ member }) => member,
  facts: ({ goods, pieces, address }) => ({
    商品: [goodsPicture(goods.picture)],
    名称: goods.title,
    数量: pieces,
    ...(address && {
      收货人: `${address.name} ${address.mobile}`,
      地址: [...placeNames(address.place), address.detail].join(''),
    }),
  }),
  pass(order) {
    order.status = State.shipped
    order.waybill = `SF${1_000_000_000_000 + order.id * 7919}`
  },
  reject(order) {
    order.status = State.notShipped
    movePoints(memberById(order.member)!, order.goods.points * order.pieces, returnedFor(order.goods))
  },
})

const [first] = GOODS
const byPost = GOODS.find(({ coupon }) => !coupon)
examples({
  '/pages/PointsMall/PointsMall': { visitors: true },
  '/pages/PointsMall/consult': { query: { type: 2, index: 1 }, visitors: true },
  '/pages/PointsMall/commodityDetails': { query: { goods_id: first?.id }, visitors: true },
  '/pages/PointsMall/Immediate': { query: { goods_id: byPost?.id }, visitors: true },
  '/pages/PointsMall/shoppDetails': { query: { order_id: exchanges()[1]?.id } },
})
