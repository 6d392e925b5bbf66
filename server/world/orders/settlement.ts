/** Shares that wait until their order can't be called off any more. */
import { formatPrice } from '@/core/money'
import { PayType } from '@/features/money/payment/payTypes'
import { beforeAnswering } from '../../frame'
import type { Member } from '../account/members'
import { tellParty } from '../chat/notices'
import type { Bill } from '../money/wallet'
import { type Order, orders, WALLET } from './orders'
import { isRevocable, payOut } from './shares'

const waitingIn = (order: Order) =>
  order.status === 'paid' ? (order.shares ?? []).filter(({ waiting, fen }) => waiting && fen) : []

/** A member's, as their ledger shows them: the newest first. */
export const waitingBillsOf = ({ id }: Member) =>
  [...orders().values()]
    .flatMap(waitingIn)
    .filter(({ member }) => member === id)
    .sort((a, b) => b.at - a.at)
    .map(({ waiting, member, fen, at }): Bill => {
      const { title, ...entry } = waiting!
      return {
        remarks: '订单不能再取消时，自动计入余额。',
        ...entry,
        title: `${title}（待结算）`,
        member,
        fen,
        at,
        direction: 'in',
        payType: PayType.earnings,
      }
    })

beforeAnswering(() => {
  for (const order of orders().values()) {
    const shares = waitingIn(order)
    if (!shares.length || isRevocable(order)) continue
    for (const share of shares) {
      const text = `您的${share.waiting!.title}${formatPrice(share.fen)}元已到账。`
      payOut(share)
      tellParty(share.member, { title: '收益到账', text }, WALLET)
    }
  }
})
