/** The orders of card readings. Each paid one has a group, in which its counsellor answers the buyer. */
import { formatTime } from '@/core/time'
import { ReadingKind } from '@/features/assessments/readingOrders/material'
import { writeCard } from '@/features/kit/sending/cards'
import { same } from '@/platform/basics'
import type { Content } from '@/platform/im/types'
import { routeText } from '@/platform/routes'
import { settings } from '@/platform/settings'
import { sayInGroup } from '../../messaging/chats'
import { hasSpokenIn, records } from '../../messaging/records'
import { membersOf, newGroup } from '../../messaging/seed'
import { icon } from '../../samples/addresses'
import { beforeAnswering } from '../../frame'
import { areApart } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import { LIFETIMES } from '../counselling/lifetimes'
import { changed, everPaidOrdersOf, type Order, type OrderKind, paySeller, refund } from '../orders/orders'
import { movePoints } from '../points/ledger'
import { DAY, daysAgo, endOfDay } from '../state'

export interface Reading {
  /** A `ReadingKind`. */
  kind: number
  question: string
  /** The cards, photos or number codes. */
  material: object
  couponId?: number
  /** The reader, and the group in which they answer; both from the payment on. */
  counsellorId?: number
  groupID?: string
  finished?: true
}
export type ReadingOrder = Order<Reading>

export const REPLIES_PER_READER = 5
const POINTS = 5
const ON_DUTY = [2, 3]
/** The first reader on duty who isn't the buyer, and whom no block parts from them. */
const readerFor = (buyer: Member) => ON_DUTY.find(id => id !== buyer.id && !areApart(id, buyer.id))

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
  obstacle: (_, buyer) => (readerFor(buyer) ? undefined : '暂时没有可以解读的咨询师'),
  paid(order, buyer) {
    const { detail } = order
    const groupID = `reading-${crypto.randomUUID()}`
    Object.assign(detail, { groupID, counsellorId: readerFor(buyer) })
    records().groups.set(groupID, groupFor(order))
    sayInGroup(settings.readingAccount, groupID, openingCard(detail))
    if (detail.question) sayInGroup(buyer.id, groupID, detail.question)
    movePoints(buyer, POINTS, '预约解读')
    return { integral: POINTS }
  },
  refunded({ detail }, buyer) {
    // Points that are spent already are owed: else ordering and cancelling would mint them.
    movePoints(buyer, -POINTS, '取消解读', { mayOwe: true })
    sayInGroup(settings.readingAccount, detail.groupID!, '订单已取消，本次解读结束。')
  },
  concerns: ({ title, detail }) => [
    { member: detail.counsellorId ?? 0, page: '/pages/Interviewer/index', did: `请您做一次${title}` },
  ],
  page: ({ id }) => routeText('/pages/Myevaluation/tl_order_detail', { order_id: id }),
}

export const readings = () => everPaidOrdersOf(reading)

export const readingById = (id: unknown) => readings().find(order => same(order.id, id))
export const readingIn = (groupID: string) => readings().find(({ detail }) => detail.groupID === groupID)
export const readingsFor = (counsellorId: number) => readings().filter(({ detail }) => detail.counsellorId === counsellorId)

export const isOpen = ({ status, detail }: ReadingOrder) => status === 'paid' && !detail.finished

/** Until the counsellor has written in the group the buyer may cancel; from then on, finish. */
const isAnswered = ({ detail }: ReadingOrder) => hasSpokenIn(detail.groupID!, detail.counsellorId)

export const mayCancel = (order: ReadingOrder) => isOpen(order) && !isAnswered(order)
export const mayFinish = (order: ReadingOrder) => isOpen(order) && isAnswered(order)

export function finishReading(order: ReadingOrder) {
  const { title, member, detail } = order
  detail.finished = true
  paySeller(order, memberById(detail.counsellorId)!, { title: `${title}收益` })
  changed(order, { buyer: `您的${title}已完成。`, others: `${memberById(member)!.nickname}的${title}已完成，收益已到账。` })
}

/** Time ends a reading as it ends a consultation. */
beforeAnswering(() => {
  for (const order of readings()) {
    if (!isOpen(order) || endOfDay(order.paidAt! + LIFETIMES.reading.days * DAY) >= daysAgo(0)) continue
    if (isAnswered(order)) {
      finishReading(order)
      continue
    }
    refund(order, { why: '未能解答，已自动退款' })
    changed(order, { buyer: `咨询师未能解答您的${order.title}，费用已原路退回。` })
  }
})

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
