import { DepositKind as Kind } from '@/features/money/deposits/api'
import { AFFILIATION_FEE } from '@/features/stores/affiliation/api'
import { same } from '@/platform/basics'
import type { Member } from '../account/members'
import { nobody, type Order, type OrderKind, paidOrdersOf, refund, refundPart } from '../orders/orders'
import { state } from '../state'
import { type Entry, receive } from './wallet'

const RETURN_RULE = '没有进行中的订单和未处理的投诉时，可随时申请退还，款项原路退回。'
const FEE_RULES = ['认证费用于资质核验与人工审核，交纳后 3 个工作日内完成。', '认证费不是保证金，交纳后不予退还。']

/** Prices in fen. */
export const KINDS = [
  {
    type: Kind.online,
    title: '线上咨询保证金',
    price: 50_000,
    rules: [
      '发布线上咨询服务前需交纳保证金，用于保障来访者的权益。',
      '无故爽约或违反咨询伦理的，平台将从保证金中先行赔付。',
      `关闭即时咨询后，${RETURN_RULE}`,
    ],
  },
  {
    type: Kind.inStore,
    title: '线下咨询保证金',
    price: 100_000,
    rules: ['发布到店咨询服务前需交纳保证金，用于保障来访者的权益。', '余额低于应交金额时，需补足后才能继续接单。', RETURN_RULE],
  },
  {
    type: Kind.affiliation,
    title: '门店挂靠年费',
    price: AFFILIATION_FEE,
    rules: [
      '挂靠后可使用门店的咨询室接待来访者，有效期一年。',
      '一份年费用于挂靠一家门店，申请通过后不再退还；未通过或没有等到答复的，原路退回。',
    ],
  },
  {
    type: Kind.slowResponse,
    title: '慢必赔保证金',
    price: 20_000,
    rules: [
      '开通后，你的服务将展示“慢必赔”标识。',
      '超时未回应来访者的，平台将从保证金中赔付。',
      '退还保证金后，慢必赔保障同时关闭。',
    ],
  },
  { type: 9, title: '倾听师认证费', price: 9900, rules: FEE_RULES },
  { type: 10, title: '塔罗咨询师认证费', price: 19_900, listPrice: 29_900, rules: FEE_RULES },
]

export type Deposit = (typeof KINDS)[number]

const accounts = state<Record<number, Record<number, number>>>(() => ({
  2: { [Kind.online]: 50_000, [Kind.inStore]: 92_000, [Kind.slowResponse]: 20_000 },
  3: { [Kind.online]: 50_000, [Kind.inStore]: 100_000 },
}))

/** Fen paid, by kind. */
export const depositsOf = (member: Member) => (accounts()[member.id] ??= {})

/** The members whose slow-response guarantee is on. */
export const guarantors = state(() => new Set([2]))

export const kindOf = (type: unknown) => KINDS.find(kind => same(kind.type, type))

export const paidInto = (member: Member, type: number) => depositsOf(member)[type] ?? 0

export const due = (member: Member, type: number) => kindOf(type)!.price - paidInto(member, type)

export const lodging: OrderKind<{ type: number }> = {
  obstacle: ({ fen, detail }, buyer) => (fen === due(buyer, detail.type) ? undefined : '应交金额已变化，请重新下单'),
  paid: ({ fen, detail: { type } }, buyer) => void (depositsOf(buyer)[type] = paidInto(buyer, type) + fen),
  concerns: nobody,
}

/** The last one first. */
export const paymentsInto = (type: number) => paidOrdersOf(lodging).filter(({ detail }) => detail.type === type)

/** One store takes the yearly fee that was paid in advance. Gives its order. */
export function takeStoreFee(member: Member) {
  depositsOf(member)[Kind.affiliation] = 0
  return paymentsInto(Kind.affiliation).find(order => order.member === member.id)
}

/** Refunds the latest payments first, each to where it came from. What they don't cover goes into the member's earnings. */
export function giveBack(member: Member, paid: Order[], fen: number, entry: Entry) {
  let left = fen
  for (const order of paid.filter(one => one.member === member.id)) {
    const own = Math.min(left, order.fen)
    left -= own
    if (own === order.fen) refund(order)
    else refundPart(order, own / order.fen)
  }
  if (left) receive(member, 'amount', left, entry)
}
