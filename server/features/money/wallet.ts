import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/money/wallet/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { type Bill, bills, holdingsOf } from '@server/world/money/wallet'
import { waitingBillsOf } from '@server/world/orders/settlement'

const CHANNELS: Record<number, string> = { 1: '微信', 2: '支付宝', 3: '余额', 4: 'Quarni币', 7: '银行卡' }

const billsOf = (member: Member) => [...waitingBillsOf(member), ...bills().filter(bill => bill.member === member.id)]

const rowOf = ({ id, kind, title, sn, fen, listFen, payType, direction, at, description }: Bill): api.WalletLedgerRow => ({
  id,
  version: kind ? 1 : 2,
  do_type: kind,
  title,
  sn,
  amount: fen,
  total_price: listFen ?? fen,
  pay_type: payType,
  type: direction === 'out' ? 1 : 2,
  money: `${fen ? (direction === 'out' ? '-' : '+') : ''}${formatPrice(fen)}`,
  created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
  description,
})

forMembers(api.walletSummary, (_, member) => {
  const { earningsDeposit = 0, commission = 0, presidentDeposit = 0, lecturerDeposit = 0, cartDeposit = 0 } = holdingsOf(member)
  const { coins, amount } = member
  const held = earningsDeposit + commission + presidentDeposit + lecturerDeposit + cartDeposit
  return {
    data: {
      property: formatPrice(coins + amount + held),
      currency: formatPrice(coins),
      amount: formatPrice(amount),
      deposit: formatPrice(earningsDeposit),
    },
  }
})

forMembers(api.ledger, ({ pay_type, ...paging }, member) => {
  const wanted = billsOf(member).filter(bill => !Number(pay_type) || same(bill.payType, pay_type))
  return { data: paged(wanted, paging).data.map(rowOf) }
})

forMembers(api.billingDetail, ({ id }, member) => {
  const bill = billsOf(member).find(one => same(one.id, id))
  if (!bill) return refuse('账单不存在')
  const { money, created_time } = rowOf(bill)
  const pairs = {
    订单号: bill.sn,
    [bill.direction === 'out' ? '支付方式' : '到账方式']: CHANNELS[bill.payType],
    交易时间: created_time,
  }
  const description = Object.entries(pairs).flatMap(([title, details]) => (details ? { title, details } : []))
  return { data: { title: bill.title, money, description, remarks: bill.remarks ?? null } }
})

forMembers(api.commission, (_, member) => {
  const fen = holdingsOf(member).commission
  return fen === undefined ? refuse('暂无业绩提成') : { revenue: formatPrice(fen) }
})

const award = (fen: number | undefined) => (fen === undefined ? refuse('暂无押金', 2) : { price: formatPrice(fen) })
forMembers(api.presidentDeposit, (_, member) => award(holdingsOf(member).presidentDeposit))
forMembers(api.lecturerDeposit, (_, member) => award(holdingsOf(member).lecturerDeposit))

forMembers(api.cartDeposit, (_, member) => ({ price_pay: formatPrice(holdingsOf(member).cartDeposit ?? 0) }))

examples({
  '/pages/min/my/order_details': { query: { infos: rowOf(bills()[1]!), selectType: 1 } },
  '/pages/min/my/billingdetails2': { query: { id: 1 } },
})
