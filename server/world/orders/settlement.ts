/** Shares that wait until their order can't be called off any more. */
import { formatPrice } from '@/core/money'
import { PayType } from '@/features/money/payment/payTypes'
import { beforeAnswering } from '../../frame'
import type { Member } from '../account/members'
import { tellParty } from '../chat/notices'
import type { Bill } from '../money/wallet'
import { type Order, orders, WALLET } from './orders'
import { payOut } from './shares'

const waitingIn = (order: Order) =>
  order.status === 'paid' ? (order.shares ?? []).filter(({ waiting, fen }) => waiting && fen) : []

/** A member's, as their ledger shows them: the newest first. */
export const waitingBillsOf = ({ id }: Member) =>
  [...orders().values()]
    .flatMap(waitingIn)
    .filter(({ member }) => member === id)
    .sort((a, b) => b.at - a.at)
    .map(({ waiting, member, fen, paid = 0, at }): Bill => {
      const { title, ...entry } = waiting!
      return {
        remarks: '订单不能再取消时，自动计入余额。',
        ...entry,
        title: `${title}（待结算）`,
        member,
        fen: fen - paid,
        at,
        direction: 'in',
        payType: PayType.earnings,
      }
    })

beforeAnswering(() => {
  for (const order of orders().values())
    for (const share of waitingIn(order)) {
      const { title } = share.waiting!
      const due = payOut(order, share)
      if (due) tellParty(share.member, { title: '收益到账', text: `您的${title}${formatPrice(due)}元已到账。` }, WALLET)
    }
})
