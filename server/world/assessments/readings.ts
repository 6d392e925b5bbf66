/** The orders of card readings. Each paid one has a group, in which its counsellor answers the buyer. */
import { formatTime } from '@/core/time'
import { ReadingKind } from '@/features/assessments/readingOrders/material'
import { writeCard } from '@/features/kit/sending/cards'
import { same } from '@/platform/basics'
import type { Content } from '@/platform/im/types'
import { routeText } from '@/platform/routes'
import { settings } from '@/platform/settings'
import { sayInGroup } from '../../messaging/chats'
import { records, type Stored } from '../../messaging/records'
import { membersOf, newGroup } from '../../messaging/seed'
import { icon } from '../../samples/addresses'
import { couponObstacle, returnCoupon, spendCoupon } from '../money/coupons'
import { type Order, type OrderKind, orders } from '../orders/orders'
import { movePoints } from '../points/ledger'

export interface Reading {
  /** A `ReadingKind`. */
  kind: number
  question: string
  /** The cards, photos or number codes. */
  material: object
  couponId?: number
  /** Both come with the payment. */
  counsellorId?: number
  groupID?: string
  finished?: true
}
export type ReadingOrder = Order<Reading>

export const REPLIES_PER_READER = 5
const POINTS = 5
/** The first of them who isn't the buyer gets the order. */
const ON_DUTY = [2, 3]

export const READING_OFFERS: Record<string, { title: string; picture: string }> = {
  [ReadingKind.tarot]: { title: '塔罗解读', picture: icon('sparkles-fill') },
  [ReadingKind.numberCodes]: { title: '数字密码', picture: icon('counter-2-fill') },
  [ReadingKind.handwriting]: { title: '笔迹分析', picture: icon('quill-pen-fill') },
  [ReadingKind.ohCards]: { title: 'OH卡解读', picture: icon('photo-album-fill') },
}

export const isReading = (appraisal_id = '') => Object.hasOwn(READING_OFFERS, appraisal_id)

export const groupFor = ({ title, member, paidAt, detail }: ReadingOrder, ...otherReaders: string[]) =>
  newGroup(detail.groupID!, title, settings.readingAccount, {
    avatar: READING_OFFERS[detail.kind]!.picture,
    createTime: paidAt,
    joinOption: 'NeedPermission',
    members: membersOf(settings.readingAccount, String(member), String(detail.counsellorId), ...otherReaders),
    client: String(member),
  })

export const openingCard = ({ material }: Reading): Content => ({
  type: 'TIMCustomElem',
  payload: writeCard('systemtljd', '', material),
})

export const reading: OrderKind<Reading> = {
  isOwed: ({ detail }) => !detail.finished,
  freeWithoutPin: true,
  obstacle: ({ detail }, buyer) => couponObstacle(detail, buyer),
  paid(order, buyer) {
    const { detail } = order
    const groupID = `reading-${crypto.randomUUID()}`
    Object.assign(detail, { groupID, counsellorId: ON_DUTY.find(id => id !== buyer.id) })
    spendCoupon(detail)
    records().groups.set(groupID, groupFor(order))
    sayInGroup(settings.readingAccount, groupID, openingCard(detail))
    if (detail.question) sayInGroup(buyer.id, groupID, detail.question)
    movePoints(buyer, POINTS, '预约解读')
    return { integral: POINTS }
  },
  refunded({ detail }, buyer) {
    returnCoupon(detail)
    // Points that are spent already are owed: else ordering and cancelling would mint them.
    movePoints(buyer, -POINTS, '取消解读', { mayOwe: true })
    sayInGroup(settings.readingAccount, detail.groupID!, '订单已取消，本次解读结束。')
  },
  concerns: ({ title, detail }) => [
    { member: detail.counsellorId ?? 0, page: '/pages/Interviewer/index', did: `请您做一次${title}` },
  ],
  page: ({ id }) => routeText('/pages/Myevaluation/tl_order_detail', { order_id: id }),
}

/** Those that were paid, the newest first. */
export const readings = () =>
  [...orders().values()]
    .filter((order): order is ReadingOrder => order.kind === reading && !!order.paidAt)
    .sort((a, b) => b.paidAt! - a.paidAt! || b.id - a.id)

export const readingById = (id: unknown) => readings().find(order => same(order.id, id))
export const readingIn = (groupID: string) => readings().find(({ detail }) => detail.groupID === groupID)
export const readingsFor = (counsellorId: number) => readings().filter(({ detail }) => detail.counsellorId === counsellorId)

export const isOpen = ({ status, detail }: ReadingOrder) => status === 'paid' && !detail.finished

/** What was taken back is no answer, nor is the grey line about somebody who leaves. */
const hasWords = ({ revoked, content }: Stored) => !revoked && content.type !== 'TIMGroupTipElem'

/** Until the counsellor has written in the group the buyer may cancel; from then on, finish. */
const isAnswered = ({ detail }: ReadingOrder) =>
  records().messages.some(
    said => said.kind === 'GROUP' && said.to === detail.groupID && same(said.from, detail.counsellorId) && hasWords(said),
  )

export const mayCancel = (order: ReadingOrder) => isOpen(order) && !isAnswered(order)
export const mayFinish = (order: ReadingOrder) => isOpen(order) && isAnswered(order)

/** What the lists of both sides say about an order. `status`: 2 open, 3 finished, 4 refunded. */
export const readingFacts = ({ id, title, status, paidAt, detail }: ReadingOrder) => ({
  order_id: id,
  group_id: detail.groupID!,
  appraisal_id: detail.kind,
  title,
  thumb: READING_OFFERS[detail.kind]!.picture,
  status: status === 'refunded' ? 4 : detail.finished ? 3 : 2,
  created_time: formatTime(paidAt, 'YYYY-MM-DD HH:MM'),
})
