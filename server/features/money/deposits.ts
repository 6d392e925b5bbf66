import * as api from '@/features/money/deposits/api'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { consultations, Status } from '@server/world/counselling/consultations'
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

/** Somebody has paid this member for a consultation that isn't over. */
const isOwing = ({ id }: Member) =>
  consultations().some(({ counsellorId, status }) => counsellorId === id && (status === Status.waiting || status === Status.paid))

function isHeld(member: Member, type: number) {
  if (type === Kind.online) return onlineState(member) !== State.returnable || isOwing(member)
  if (type === Kind.inStore) return isOwing(member)
  return type >= Kind.firstFee
}

forMembers(api.returnDeposit, ({ type, pay_password }, member) => {
  const kind = kindOf(type)
  const refusal = pinRefusal(member, md5(pay_password))
  if (refusal) return refusal
  if (!kind || !paidInto(member, kind.type) || isHeld(member, kind.type)) return refuse('该款项当前不可退还')
  giveBack(member, paymentsInto(kind.type), paidInto(member, kind.type), { title: `退还${kind.title}` })
  depositsOf(member)[kind.type] = 0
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
