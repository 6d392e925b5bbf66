/** What stands between two members: their open orders, the free messages without one, and burning. */
import { openOrders, reduceTime } from '@/features/chat/orderTime/api'
import { freeMessages } from '@/features/chat/window/api'
import { stretchesOf } from '@/features/counselling/slots/grid'
import { editPairSettings, pairSettings, recordPairMessage } from '@/features/kit/sending/api'
import { presenceKey, toMember } from '@/features/kit/sending/targets'
import { readJson } from '@/platform/routes'
import { settings } from '@/platform/settings'
import { forMembers, Refusal, refuse } from '@server/frame'
import { refusing } from '@server/messaging/accounts'
import { seenMessage } from '@server/messaging/chats'
import { areApart, isShown } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { isTalkingPast } from '@server/world/calls/meetings'
import { hasBegun, type PaidTalk, paidTalk, talksOn } from '@server/world/calls/minutes'
import { isLinkMic } from '@server/world/calls/rooms'
import { isPresent, isSeenOnline } from '@server/world/chat/presence'
import { endOf, ServicePlace } from '@server/world/counselling/calendar'
import { type Consultation, consultationsOf, isOpen, isUsable, Refund } from '@server/world/counselling/consultations'
import { counsellorById } from '@server/world/counselling/counsellors'
import { mayCome, usableUntil } from '@server/world/counselling/lifetimes'
import { needsInServiceBetween, needTitle } from '@server/world/counselling/needs'
import { daysAgo, state } from '@server/world/state'

const FREE_MESSAGES = 20
const NO_LIMIT = 999_999

/** "member peer": whose messages to whom disappear once they are read. */
const burning = state(() => new Set<string>())
/** The free messages that were sent: "sender receiver", by the message's id. */
const freeOnes = state(() => new Map<string, string>())

const pairKey = (member: Member, peerId: string) => presenceKey(member.id, toMember(peerId))

/** Who holds a privilege may write also when all its minutes are talked. */
const isHeld = (order: Consultation) =>
  order.withPrivilege && !order.secondsLeft && isOpen(order) && order.refund !== Refund.underReview

const openBetween = (member: Member, peerId: string) =>
  consultationsOf(member).filter(
    order =>
      (isUsable(order) || isHeld(order)) &&
      (order.clientId === member.id ? order.counsellorId : order.clientId) === Number(peerId),
  )

const hasOpenOrder = (member: Member, peerId: string) =>
  openBetween(member, peerId).length + needsInServiceBetween(member, peerId).length > 0

const isCounted = (member: Member, peerId: string) =>
  !counsellorById(member.id) && !!counsellorById(peerId) && !hasOpenOrder(member, peerId)

const timeLeft = (seconds: number) => `余${Math.floor(seconds / 60)}分钟`

/** How long the order's time can wait: for a booked hour until it ends, else as long as it can be used at all. */
const offeredUntil = (order: Consultation) =>
  order.booking && endOf(order.booking) > daysAgo(0) ? endOf(order.booking) : usableUntil(order)

forMembers(openOrders, ({ to_member_id }, member) => {
  const needs = needsInServiceBetween(member, to_member_id)
    .filter(need => need.member === member.id)
    .map(({ sn, detail }) => ({
      sn,
      title: `${timeLeft(detail.secondsLeft)} · ${needTitle(detail)}`,
      type: 3,
      hour_second: detail.secondsLeft,
      subscribe_id: 0,
    }))
  // A visit and link-mic minutes are kept for what they were bought for, and a booking for its hour.
  const others = openBetween(member, to_member_id)
    .filter(
      order => order.clientId === member.id && order.secondsLeft && order.place === ServicePlace.online && !isLinkMic(order),
    )
    .filter(order => !order.booking || mayCome(order))
    // What can't wait comes first, such as a booked hour that is due.
    .toSorted((a, b) => offeredUntil(a) - offeredUntil(b))
    .map(({ sn, title, secondsLeft, serviceId, booking, withPrivilege }) => ({
      sn,
      title: [timeLeft(secondsLeft), ...(booking ? [stretchesOf(booking.slots)] : []), title].join(' · '),
      type: withPrivilege ? 4 : serviceId ? 1 : 2,
      hour_second: secondsLeft,
      // A booked hour can't be prolonged: the next one may be somebody else's.
      subscribe_id: booking ? 0 : serviceId,
    }))
  // The app uses the first order unless the client picks another. Needs lead, as they are paid for this very talk.
  const data = [...needs, ...others]
  return { data, count: data.length, is_yue: Number(hasOpenOrder(member, to_member_id)) }
})

function whyPaused({ client, counsellor, order }: PaidTalk) {
  if (areApart(client, counsellor)) return '屏蔽期间计时暂停'
  if (order && !hasBegun(order)) return '预约时间还没到，暂不计时'
  return isPresent(counsellor, presenceKey(client, toMember(counsellor))) ? '' : '对方不在聊天中，计时暂停'
}

forMembers(reduceTime, ({ sn }, member) => {
  const talk = paidTalk(member, sn)
  if (talk?.client !== member.id) return refuse('订单不存在')
  talksOn(talk, () => !whyPaused(talk) && isPresent(talk.client, pairKey(member, String(talk.counsellor))))
  return { hour_second: talk.left(), pause: whyPaused(talk) }
})

forMembers(freeMessages, ({ stuff_id }, member) => {
  if (!isCounted(member, stuff_id)) return { count: NO_LIMIT, hua: '' }
  const used = [...freeOnes().values()].filter(way => way === `${member.id} ${stuff_id}`).length
  const hua = isShown(stuff_id)
    ? `你好，我是${memberById(stuff_id)?.nickname}。这里很安全，想到什么都可以慢慢说，我看到就会回复你。`
    : ''
  return { count: Math.max(0, FREE_MESSAGES - used), hua }
})

forMembers(recordPairMessage, ({ prams }, member) => {
  const me = String(member.id)
  const message = refusing(() => seenMessage(me, String(readJson<{ ID: string }>(prams)?.ID)))
  if (message instanceof Refusal || message.from !== me || message.kind !== 'C2C') return refuse('消息不存在')
  if (isCounted(member, message.to)) freeOnes().set(message.ID, `${me} ${message.to}`)
})

forMembers(pairSettings, ({ to_account }, member) => ({
  data: {
    online: isSeenOnline(member.id, to_account) || to_account === settings.serviceAccount ? 1 : 2,
    talks: Number(isSeenOnline(member.id, to_account) && isTalkingPast(member.id, Number(to_account))),
    burn: burning().has(`${member.id} ${to_account}`) ? 1 : 2,
  },
}))

forMembers(editPairSettings, ({ to_account, burn }, member) => {
  const burns = burn === '1'
  if (burns && !hasOpenOrder(member, to_account)) return refuse('咨询期间才能开启阅后即焚')
  burning()[burns ? 'add' : 'delete'](`${member.id} ${to_account}`)
})
