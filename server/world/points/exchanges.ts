/** The goods of the points mall, and what members have exchanged for them. */
import { ExchangeState } from '@/features/points/mall/api'
import { same } from '@/platform/basics'
import { Def, type Definition } from '../money/coupons'
import { daysAgo, SEEDS_FROM, state } from '../state'
import { type Address, addresses } from './addresses'

interface Goods {
  id: number
  category: string
  title: string
  line: string
  /** The name of its picture. */
  picture: string
  /** In Davoder. */
  points: number
  /** In CNY. */
  worth: number
  /** Pieces that were exchanged before the records in `exchanges` begin. */
  soldBefore: number
  /** Pieces in stock when the records in `exchanges` begin. */
  stock: number
  /** The level that a member needs. */
  level: number
  info: string
  /** It comes at once, and nothing is sent. */
  coupon?: Definition
}

const byPost = {
  stock: 200,
  level: 1,
  info: '由平台免费寄出，通常在兑换后3个工作日内发货。\n收到时如有破损，请联系客服补寄。',
}
const couponOf = (coupon: Definition) => ({
  coupon,
  category: '权益好券',
  stock: 5000,
  level: 1,
  info: `兑换后立即到账，可在“我的”的“券包”中查看和使用。\n自到账之日起${coupon.days}天内有效，每件为一张。`,
})

type Row = Omit<Goods, 'id'>
const rows: Row[] = [
  {
    ...couponOf(Def.evaluation),
    title: '认识自己测评券',
    line: '花十分钟，看见自己的另一面',
    picture: 'ticket',
    points: 10,
    worth: 5,
    soldBefore: 2860,
  },
  {
    ...byPost,
    category: '安睡时刻',
    title: '薰衣草安睡香薰蜡烛 手工大豆蜡 约40小时',
    line: '睡前点一盏，让呼吸慢下来',
    picture: 'candle',
    points: 120,
    worth: 39,
    soldBefore: 1214,
  },
  {
    ...byPost,
    category: '书写陪伴',
    title: '情绪日记本 90天引导式书写',
    line: '每天三行，和自己说说话',
    picture: 'notebook-with-decorative-cover',
    points: 90,
    worth: 32,
    soldBefore: 986,
  },
  {
    ...byPost,
    category: '安睡时刻',
    title: '舒缓护手霜 橙花香型',
    line: '从照顾一双手开始',
    picture: 'lotion-bottle',
    points: 80,
    worth: 28,
    soldBefore: 203,
    stock: 0,
  },
  {
    ...couponOf(Def.linkMic),
    title: '连麦解读券 5分钟',
    line: '请老师连麦，为你解读几分钟',
    picture: 'headphone',
    points: 30,
    worth: 10,
    soldBefore: 742,
  },
  {
    ...couponOf(Def.goodNight),
    title: '晚安关怀券 满50减10',
    line: '下一次倾诉，轻一点开始',
    picture: 'crescent-moon',
    points: 40,
    worth: 10,
    soldBefore: 655,
  },
  {
    ...byPost,
    category: '温暖小物',
    title: '陪伴小熊 毛绒公仔 35厘米',
    line: '难过的时候，抱一抱',
    picture: 'teddy-bear',
    points: 260,
    worth: 89,
    soldBefore: 431,
  },
  {
    ...byPost,
    category: '温暖小物',
    title: '暖手陶瓷茶杯 附洋甘菊茶包',
    line: '一杯热茶的时间，留给自己',
    picture: 'teacup-without-handle',
    points: 150,
    worth: 49,
    soldBefore: 388,
  },
  {
    ...byPost,
    category: '温暖小物',
    title: '羊毛混纺围巾 暖橙格纹',
    line: '降温的日子，裹紧一点',
    picture: 'scarf',
    points: 300,
    worth: 99,
    soldBefore: 276,
  },
  {
    ...byPost,
    category: '书写陪伴',
    title: '心理学入门书单 三册装',
    line: '读懂情绪、关系与自己',
    picture: 'books',
    points: 680,
    worth: 138,
    soldBefore: 95,
  },
  {
    ...byPost,
    category: '温暖小物',
    title: '年度珍藏礼盒 高等级专享',
    line: '谢谢你，一路好好照顾自己',
    picture: 'wrapped-gift',
    points: 1200,
    worth: 399,
    soldBefore: 12,
    level: 4,
  },
  {
    ...byPost,
    category: '温暖小物',
    title: '桌面绿植盆栽',
    line: '新品上架，等第一位主人',
    picture: 'potted-plant',
    points: 110,
    worth: 35,
    soldBefore: 0,
    info: '',
  },
]

export const GOODS: Goods[] = rows.map((row, index) => ({ id: SEEDS_FROM.points + 400 + index, ...row }))
export const goodsById = (id: unknown) => GOODS.find(goods => same(goods.id, id))
/** A category's key is its place here, from 1. */
export const CATEGORIES = [...new Set(rows.map(({ category }) => category))]

export interface Exchange {
  id: number
  member: number
  goods: Goods
  pieces: number
  /** Unix seconds. */
  at: number
  status: number
  /** As it was then; none where nothing is sent. */
  address?: Address
  /** Empty until it is shipped. */
  waybill: string
}

/** The client's, of one piece each, the newest first: days ago, the goods' place above, and what has become of it. */
const seeds: [days: number, goods: number, status: number, waybill?: string][] = [
  [1.4, 2, ExchangeState.waiting],
  [4.2, 1, ExchangeState.shipped, 'SF1029384756012'],
  [16.1, 0, ExchangeState.finished],
  [24.3, 3, ExchangeState.notShipped],
]

/** The newest first. */
export const exchanges = state<Exchange[]>(() =>
  seeds.map(([days, place, status, waybill = ''], index) => {
    const goods = GOODS[place]!
    const address = goods.coupon ? undefined : { ...addresses()[0]! }
    return { id: SEEDS_FROM.points + 430 + index, member: 1, goods, pieces: 1, at: daysAgo(days), status, address, waybill }
  }),
)

export const paidFor = ({ title }: Goods) => `兑换：${title}`
export const returnedFor = ({ title }: Goods) => `兑换退回：${title}`

/** What the seeded exchanges have cost and given back, for the points ledger. */
export const SEEDED_COSTS = seeds.flatMap(([days, place, status]): [days: number, by: number, title: string][] => {
  const goods = GOODS[place]!
  const paid: [number, number, string] = [days, -goods.points, paidFor(goods)]
  return status === ExchangeState.notShipped ? [paid, [days - 1, goods.points, returnedFor(goods)]] : [paid]
})

const piecesGone = (goods: Goods) =>
  exchanges()
    .filter(one => one.goods === goods && one.status !== ExchangeState.notShipped)
    .reduce((sum, { pieces }) => sum + pieces, 0)
export const soldOf = (goods: Goods) => goods.soldBefore + piecesGone(goods)
export const leftOf = (goods: Goods) => goods.stock - piecesGone(goods)
