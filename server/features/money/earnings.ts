import { formatPrice, toFen } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/money/earnings/api'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { isAmount } from '@server/world/money/amounts'
import { held, type Holding, type Movement, movementsOf, release } from '@server/world/money/earnings'
import { pinRefusal } from '@server/world/money/wallet'
import { daysAgo } from '@server/world/state'

/** In fen: this much of the earnings deposit can't be moved out. */
const RESERVE = 30_000
const DEPOSIT_KINDS: Record<Movement['cause'], number> = { own: 1, team: 3, grant: 4, transfer: 5, claim: 6 }
const COMMISSION_KINDS = [
  { id: 1, name: '个人业绩', cause: 'own' },
  { id: 2, name: '团队业绩', cause: 'team' },
]

const timeOf = ({ at }: Movement) => formatTime(at, 'YYYY-MM-DD HH:MM')
const amountOf = ({ fen }: Movement) => formatPrice(Math.abs(fen))
const totalOf = (movements: Movement[]) => formatPrice(movements.reduce((sum, { fen }) => sum + fen, 0))
const movableDeposit = (member: Member) => Math.max(0, held(member, 'earningsDeposit') - RESERVE)

const billOf = (movement: Movement & { left: number }): api.BillDetailRecord => ({
  title: movement.title,
  money: `${movement.fen < 0 ? '-' : '+'}${amountOf(movement)}`,
  description: [
    { title: '入账时间', details: timeOf(movement) },
    { title: '账户余额', details: `${formatPrice(movement.left)}元` },
  ],
})

function moveOut(member: Member, holding: Holding, most: number, title: string, sent: { amount: string; pay_password: string }) {
  const refusal = pinRefusal(member, md5(sent.pay_password))
  if (refusal) return refusal
  const fen = toFen(sent.amount)
  if (!isAmount(fen) || !/^\d*\.?\d{0,2}$/.test(sent.amount)) return refuse('转出金额不正确')
  return fen > most ? refuse('转出金额不可大于可转出金额') : release(member, holding, fen, title, 'transfer')
}

forMembers(api.commissionSummary, (_, member) => {
  const fen = held(member, 'commission')
  return { revenue: formatPrice(fen), isrevenue: formatPrice(fen), txt: fen ? '' : '暂无可转出的业绩提成' }
})

forMembers(api.commissionLedger, (fields, member) => ({
  response_data: {
    lists: paged(movementsOf(member, 'commission'), fields).data.map(one => ({
      type: one.fen > 0 ? 1 : 2,
      title: one.title,
      addtime: timeOf(one),
      notice: COMMISSION_KINDS.find(({ cause }) => cause === one.cause)?.name,
      amount: amountOf(one),
      balance: formatPrice(one.left),
    })),
  },
}))

forMembers(api.moveCommission, (sent, member) =>
  moveOut(member, 'commission', held(member, 'commission'), '业绩提成转出到余额', sent),
)

const monthOf = (at: number) => formatTime(at).slice(0, 7)

forMembers(api.commissionMonths, (_, member) => {
  const months = new Set([daysAgo(0), ...movementsOf(member, 'commission').map(({ at }) => at)].map(monthOf))
  return { data: [...months].map(value => ({ value, text: `${value.replace('-', '年')}月` })) }
})

forMembers(api.commissionKinds, () => ({ data: COMMISSION_KINDS.map(({ id, name }) => ({ id, name })) }))

forMembers(api.commissionRecords, (fields, member) => {
  const kind = COMMISSION_KINDS.find(({ id }) => same(id, fields.type))
  if (!kind) return refuse('提成类型不存在')
  const earned = movementsOf(member, 'commission').filter(({ fen, at }) => fen > 0 && monthOf(at) === fields.month)
  const records = earned.filter(({ cause }) => cause === kind.cause)
  const rows = records.map(one => ({ ...billOf(one), addtime: timeOf(one), amount: amountOf(one), price_txt: '已入账' }))
  return {
    ...paged(rows, fields),
    title1: '当月总提成',
    amount: totalOf(earned),
    title: `${kind.name}提成`,
    revenue: totalOf(records),
  }
})

forMembers(api.depositCheck, (_, member) => {
  const txt = `押金超出${RESERVE / 100}元的部分可转出到余额，自己交纳的原路退回`
  const fen = movableDeposit(member)
  return fen ? { txt, can_withdraw: formatPrice(fen) } : { txt, code: 0, msg: '暂无可转出的押金' }
})

forMembers(api.depositLedger, (fields, member) => ({
  response_data: {
    lists: paged(movementsOf(member, 'earningsDeposit'), fields).data.map(one => ({
      ...billOf(one),
      do_type: DEPOSIT_KINDS[one.cause],
      type: one.fen < 0 ? 1 : 2,
      created_time: timeOf(one),
      amount: amountOf(one),
      current: formatPrice(one.left),
    })),
  },
}))

forMembers(api.moveDeposit, (sent, member) =>
  moveOut(member, 'earningsDeposit', movableDeposit(member), '收益押金转出到余额', sent),
)

const as = '13800000002'
examples({
  '/pages/min/my/consultationcurrencyconversion': { query: { istype: 3, amount: '326.00' }, as },
  '/pages/min/my/details': { as },
  '/pages/min/my/yj': {
    query: { info: { title: '推荐课程', money: '+126.00', description: [{ title: '状态', details: '已入账' }] } },
  },
})
