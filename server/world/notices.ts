/** What waits for each member to see it. */
import type { GiftedMembership } from '@/features/chat/noticeCounts/api'
import type { MoneyNotice } from '@/features/kit/notices/boxes'
import { state } from './state'

interface Inbox {
  unreadNotices: number
  readAnnouncements: Set<number>
  /** In the order-taking centre. */
  waitingOrders: number
  /** Earnings that the member hasn't been told of. */
  money: MoneyNotice[]
  /** A membership that somebody has given. */
  gift?: GiftedMembership
  /** What became of a gift that the member gave. */
  giftNews?: string
  /** Coupons of the membership that haven't been announced. */
  membershipCoupons: number
}

const inbox = (own: Partial<Inbox> = {}): Inbox => ({
  unreadNotices: 0,
  readAnnouncements: new Set(),
  waitingOrders: 0,
  money: [],
  membershipCoupons: 0,
  ...own,
})

const EARNED = [
  { title: '语音咨询收入', amount: 24_000 },
  { title: '《21 天情绪自愈课》售出', amount: 6930 },
]

const inboxes = state(
  () =>
    new Map([
      [1, inbox({ unreadNotices: 2 })],
      [2, inbox({ unreadNotices: 5, waitingOrders: 2, money: [...EARNED] })],
      [3, inbox({ unreadNotices: 1, membershipCoupons: 3 })],
      [4, inbox({ gift: { grade_id: 1, title: '黄金会员', record_id: 1 } })],
    ]),
)

export function inboxOf(memberId: number) {
  if (!inboxes().has(memberId)) inboxes().set(memberId, inbox())
  return inboxes().get(memberId)!
}

export const announcements = state(() => [{ id: 1, title: '夜间倾听服务现已开放至凌晨两点' }])
