import * as api from '@/features/money/deposits/api'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/members'
import { createOrder, type OrderKind } from '@server/world/orders'
import { daysAgo, nextId, state } from '@server/world/state'
import { affiliations, storeById } from '@server/world/stores'
import { pinRefusal, receive } from '@server/world/wallet'

const { DepositKind: Kind, SecurityDepositState: State } = api

const RETURN_RULE = '没有进行中的订单和未处理的投诉时，可随时申请退还，款项退回收益余额。'
const FEE_RULES = ['认证费用于资质核验与人工审核，交纳后 3 个工作日内完成。', '认证费不是保证金，交纳后不予退还。']

/** Prices in fen. */
const KINDS = [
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
    price: 36_500,
    rules: ['挂靠后可使用门店的咨询室接待来访者，有效期一年。', '挂靠申请审核中或挂靠期间，年费不予退还。'],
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
type Deposit = (typeof KINDS)[number]

const accounts = state<Record<number, Record<number, number>>>(() => ({
  2: { [Kind.online]: 50_000, [Kind.inStore]: 92_000, [Kind.slowResponse]: 20_000 },
  3: { [Kind.online]: 50_000, [Kind.inStore]: 100_000 },
}))
/** Fen paid, by kind. */
export const depositsOf = (member: Member) => (accounts()[member.id] ??= {})
/** The members whose slow-response guarantee is on. */
export const guarantors = state(() => new Set([2]))

const kindOf = (type: unknown) => KINDS.find(kind => same(kind.type, type))
const paidInto = (member: Member, type: number) => depositsOf(member)[type] ?? 0
export const due = (member: Member, type: number) => kindOf(type)!.price - paidInto(member, type)
const affiliationsOf = (member: Member) => affiliations().filter(one => one.counsellorId === member.id && one.status !== 3)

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

const lodging: OrderKind<{ type: number }> = {
  obstacle: ({ fen, detail }, buyer) => (fen === due(buyer, detail.type) ? undefined : '应交金额已变化，请重新下单'),
  paid: ({ fen, detail: { type } }, buyer) => void (depositsOf(buyer)[type] = paidInto(buyer, type) + fen),
}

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

function isHeld(member: Member, type: number) {
  if (type === Kind.online) return onlineState(member) !== State.returnable
  return type === Kind.affiliation ? affiliationsOf(member).length > 0 : type >= Kind.firstFee
}

forMembers(api.returnDeposit, ({ type, pay_password }, member) => {
  const kind = kindOf(type)
  const refusal = pinRefusal(member, md5(pay_password))
  if (refusal) return refusal
  if (!kind || !paidInto(member, kind.type) || isHeld(member, kind.type)) return refuse('该款项当前不可退还')
  receive(member, 'amount', paidInto(member, kind.type), { title: `退还${kind.title}` })
  depositsOf(member)[kind.type] = 0
})

forMembers(api.slowResponseGuarantee, ({ is_slow }, member) => {
  if (is_slow !== '1') return void guarantors().delete(member.id)
  if (due(member, Kind.slowResponse) > 0) return refuse('请先交纳慢必赔保证金')
  guarantors().add(member.id)
})

forMembers(api.storeAffiliation, ({ store_id, status }, member) => {
  const store = storeById(store_id)
  if (!store) return refuse('门店不存在')
  const standing = affiliationsOf(member).find(one => one.storeId === store.id)
  if (status === '99')
    return standing ? void affiliations().splice(affiliations().indexOf(standing), 1) : refuse('尚未挂靠该门店')
  if (standing) return refuse('已申请挂靠该门店，请勿重复提交')
  if (due(member, Kind.affiliation) > 0) return refuse('请先交纳挂靠费')
  affiliations().unshift({ id: nextId(), storeId: store.id, counsellorId: member.id, status: 1, applied: daysAgo(0), decided: 0 })
})

const as = '13800000002'
examples({
  '/pages/min/setting/paySecurity': { query: { type: Kind.inStore }, as },
  '/pages/min/setting/paySecurityList': { as },
  '/pages/min/setting/securityManage': { query: { type: Kind.slowResponse }, as },
  '/pages/min/setting/mdpaymoney': { query: { store_id: 1, number: 1 }, as },
})
