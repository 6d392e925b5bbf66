import * as api from '@/features/money/deposits/api'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { consultations, paymentOf } from '@server/world/counselling/consultations'
import { needsClaimedBy } from '@server/world/counselling/needs'
import {
  type Deposit,
  depositsOf,
  due,
  giveBack,
  guarantors,
  kindOf,
  KINDS,
  lodging,
  paidInto,
  paymentsInto,
} from '@server/world/money/deposits'
import { pinRefusal } from '@server/world/money/wallet'
import { isUnderReview } from '@server/world/orders/afterSales'
import { createOrder } from '@server/world/orders/orders'

const { DepositKind: Kind, SecurityDepositState: State } = api

function recordOf(member: Member, { type, title, price, listPrice = 0, rules }: Deposit): api.DepositRecord {
  const content = rules.map((rule, index) => `&lt;p&gt;${index + 1}. ${rule}&lt;/p&gt;`).join('')
  const my_amount = paidInto(member, type)
  return {
    type,
    title,
    price,
    my_amount,
    min_price: price,
    original_price: listPrice,
    content,
    now_go_pay: Number(my_amount < price),
  }
}

forMembers(api.deposits, ({ type }, member) => {
  const kinds = KINDS.filter(kind => same(type, Kind.all) || same(type, kind.type))
  return kinds.length ? { response_data: { lists: kinds.map(kind => recordOf(member, kind)) } } : refuse('保证金类型不存在')
})

function order(member: Member, { type, title }: Deposit) {
  const { sn, fen } = createOrder(lodging, member, { title, fen: due(member, type), detail: { type } })
  return { response_data: { sn }, price: fen }
}

forMembers(api.depositOrder, ({ type }, member) => {
  const kind = kindOf(type)
  if (!kind) return refuse('保证金类型不存在')
  return due(member, kind.type) > 0 ? order(member, kind) : refuse('当前账号保证金充足！')
})

forMembers(api.affiliationFeeOrder, (_, member) =>
  due(member, Kind.affiliation) > 0 ? order(member, kindOf(Kind.affiliation)!) : refuse('挂靠费已交纳', 3333),
)

function onlineState(member: Member) {
  if (due(member, Kind.online) > 0) return State.unpaid
  return member.is_open_now === 1 ? State.paid : State.returnable
}
forMembers(api.securityDepositState, (_, member) => ({ code: onlineState(member) }))

forMembers(api.hasDeposit, (_, member) => (due(member, Kind.online) > 0 ? refuse('请先交纳咨询保证金') : undefined))

/** Somebody has paid this member for a consultation or a need that isn't over, or complains about it. */
const isOwing = (member: Member) =>
  [
    ...consultations().flatMap(order => (order.counsellorId === member.id ? paymentOf(order) : [])),
    ...needsClaimedBy(member),
  ].some(order => order.status === 'paid' && (order.kind.isOwed?.(order) || isUnderReview(order)))

const isHeld = (member: Member, type: number) =>
  type === Kind.online ? onlineState(member) !== State.returnable : type >= Kind.firstFee

forMembers(api.returnDeposit, ({ type, pay_password }, member) => {
  const kind = kindOf(type)
  const refusal = pinRefusal(member, md5(pay_password))
  if (refusal) return refusal
  if (!kind || !paidInto(member, kind.type) || isHeld(member, kind.type)) return refuse('该款项当前不可退还')
  if ((kind.type === Kind.online || kind.type === Kind.inStore) && isOwing(member))
    return refuse('您有进行中的订单或未处理的投诉，暂时不能退还')
  giveBack(member, paymentsInto(kind.type), paidInto(member, kind.type), { title: `退还${kind.title}` })
  depositsOf(member)[kind.type] = 0
  // Without this deposit the guarantee ends, even if the app doesn't switch it off.
  if (kind.type === Kind.slowResponse) guarantors().delete(member.id)
})

forMembers(api.slowResponseGuarantee, ({ is_slow }, member) => {
  if (is_slow !== '1') return void guarantors().delete(member.id)
  if (due(member, Kind.slowResponse) > 0) return refuse('请先交纳慢必赔保证金')
  guarantors().add(member.id)
})

const as = '13800000002'
examples({
  '/pages/min/setting/paySecurity': { query: { type: Kind.inStore }, as },
  '/pages/min/setting/paySecurityList': { as },
  '/pages/min/setting/securityManage': { query: { type: Kind.slowResponse }, as },
  '/pages/min/setting/mdpaymoney': { query: { store_id: 1, number: 1 }, as },
})
