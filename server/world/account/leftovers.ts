/** What keeps an account from being deleted: money, an order that isn't over, a running membership. */
import { inCny } from '@/core/money'
import { formatTime } from '@/core/time'
import type { Leftover } from '@/features/account/settings/api'
import { DepositKind } from '@/features/money/deposits/api'
import { CommissionIssueState } from '@/features/promotion/referrals/api'
import { upcoming } from '../live/appointments'
import { liveProducts, roomOf, roomOnAir } from '../live/lives'
import { heldGrade, miravelEndOf } from '../memberships/memberships'
import { depositsOf } from '../money/deposits'
import { type Holdings, holdingsOf } from '../money/wallet'
import { isUnderWay, withdrawals } from '../money/withdrawals'
import { type Order, orders } from '../orders/orders'
import { ticketHolders } from '../orders/seats'
import { waitingBillsOf } from '../orders/settlement'
import { issueStateOf, shareOf } from '../orders/shares'
import { promotions } from '../promotion/promotionOrders'
import { frozenOf, fundOf, waitingOf } from '../stores/funds'
import { salesOf } from '../stores/shops'
import { stores } from '../stores/stores'
import { type Member, memberById } from './members'

const PURSE = '/pages/min/my/myWallet'
const EARNINGS = '/pages/min/my/cashWidthdraw1?istype=1'
const HOLDINGS: Partial<Record<keyof Holdings, [title: string, url: string]>> = {
  earningsDeposit: ['收益押金', '/pages/min/my/cashWidthdraw1?istype=2'],
  commission: ['业绩提成', '/pages/min/my/cashWidthdraw1?istype=3'],
  presidentDeposit: ['总裁押金', '/pages/min/my/scholarship/scholarship?istype=1'],
  lecturerDeposit: ['讲师押金', '/pages/min/my/scholarship/scholarship?istype=4'],
  cartDeposit: ['小黄车押金', PURSE],
}

const sum = (amounts: number[]) => amounts.reduce((total, fen) => total + fen, 0)

/** The sum of the member's shares in others' orders that the platform hasn't reviewed yet, in fen. */
function underReview(member: Member, as: 'shop' | 'promoter') {
  const brought =
    as === 'shop'
      ? salesOf(member.id).map(order => ({ order, fen: shareOf(order, as) }))
      : promotions().filter(({ promoter }) => promoter === member)
  return sum(brought.flatMap(({ order, fen }) => (issueStateOf(order, as) === CommissionIssueState.unreviewed ? [fen] : [])))
}

function moneyOf(member: Member): Leftover[] {
  const onItsWay = withdrawals().filter(one => one.member === member.id && !one.storeId && isUnderWay(one))
  const deposits = Object.entries(depositsOf(member)).filter(([type]) => Number(type) < DepositKind.firstFee)
  const amounts: [title: string, fen: number | undefined, url: string][] = [
    ['Quarni币', member.coins, PURSE],
    ['余额', member.amount, EARNINGS],
    ['待结算', sum(waitingBillsOf(member).map(({ fen }) => fen)), PURSE],
    ['审核中的推广收益', underReview(member, 'promoter'), '/pages/min/generalization/generalization'],
    ['审核中的商城收益', underReview(member, 'shop'), '/pages/min/make/order'],
    ['提现中', sum(onItsWay.map(({ fen }) => fen)), EARNINGS],
    ...Object.entries(HOLDINGS).map(([name, [title, url]]): (typeof amounts)[number] => [
      title,
      holdingsOf(member)[name as keyof Holdings],
      url,
    ]),
    ['保证金', sum(deposits.map(([, fen]) => fen)), '/pages/min/setting/paySecurityList'],
    ...stores().flatMap((store): typeof amounts => {
      const url = `/pages/min/store-money/store-money?store_id=${store.id}`
      return store.ownerId === member.id ? [[store.name, fundOf(store) + waitingOf(store) + frozenOf(store), url]] : []
    }),
  ]
  return amounts.flatMap(([title, fen, url]) => (fen ? [{ title, value: inCny(fen), url }] : []))
}

/** Where the member finds an order that they have bought, or have to serve. */
function pageFor({ id }: Member, order: Order) {
  if (order.member === id) return order.kind.page?.(order) ?? '/pages/min/order/index'
  const party = order.kind.concerns(order, memberById(order.member)!).find(({ member }) => member === id)
  return party?.moneyOnly ? undefined : party?.page
}

function ordersOf(member: Member): Leftover[] {
  const found = [...orders().values()].filter(order => order.status === 'paid' && order.kind.isOwed?.(order))
  return found.flatMap(order => {
    const url = pageFor(member, order)
    const title = order.kind.listing?.row(order, 'buyer').title ?? order.title
    return url ? [{ title: `未完成：${title}`, value: inCny(order.fen), url }] : []
  })
}

export function leftoversOf(member: Member): Leftover[] {
  const room = roomOf(member.id)
  const classes = liveProducts().filter(one => one.anchorId === member.id && ticketHolders(one).length)
  const lives = (roomOnAir(member.id) ? 1 : 0) + (room ? upcoming(room).length : 0) + classes.length
  const memberships = [
    { title: heldGrade(member.id)?.grade.title ?? '', end: heldGrade(member.id)?.end, url: '/pages/vipinfo/index/index' },
    { title: 'Miravel会员', end: miravelEndOf(member.id), url: '/pages/home/miravelMember/miravelMember' },
  ]
  return [
    ...moneyOf(member),
    ...ordersOf(member),
    ...(lives ? [{ title: '直播', value: `${lives}场`, url: '/pages/min/chenh/listche' }] : []),
    ...memberships.flatMap(({ title, end, url }) => (end ? [{ title, value: `${formatTime(end)}到期`, url }] : [])),
  ]
}
