import { memberPush, orderPush } from '@/core/api'
import { VOICE } from '@/features/orders/buyers/api'
import { same } from '@/platform/basics'
import type { PushNotice } from '@/platform/push'
import { routeText } from '@/platform/routes'
import { answerSocket, forMembers, refuse } from '@server/frame'
import { acceptPushLine, pushTo } from '@server/messaging/pushes'
import { toolForm } from '@server/toolForm'
import { refusalTo } from '@server/world/account/blocks'
import { type Member, memberById, memberByMobile } from '@server/world/account/members'
import { consultationOf, isParty } from '@server/world/counselling/consultations'

/** The list in which they find the order: the seller's or the buyer's. */
const ordersOf = ({ is_sale }: Member) => `/pages/min/order/${same(is_sale, 1) ? 'saleOrder' : 'index'}`

/** It opens the called member's end of the older call page at once. */
function callNotice(caller: Member, order_number: string): Partial<PushNotice> {
  const { id, nickname } = caller
  const call = { call: 1, roomId: id, userID: id, fromUserID: id, order_number, userType: 2, zixun_type: VOICE }
  const url = routeText('/pages/live/rtc', call)
  return { title: '咨询来电', content: `${nickname}正在呼叫您`, url, payload: { pages: url } }
}

function noticeOf(kind: string, from: Member, to: Member): Partial<PushNotice> {
  const chat = routeText('/pages/home/chat/chat', { member_id: from.id, name: from.nickname })
  if (kind === '9') return { content: `${from.nickname}给您发来一条消息`, payload: { pages: chat } }
  if (kind === '10') return { content: '咨询时间即将结束', payload: ordersOf(to) }
  return { content: kind === '6' ? `${from.nickname}正在呼叫您` : '您的订单有新的动态', payload: ordersOf(to) }
}

function sendPush({ id, type, order_number }: { id: string; type: string; order_number: string }, from: Member) {
  const addressee = memberById(id)
  if (!addressee) return refuse('用户不存在')
  const refusal = refusalTo(from.id, id)
  if (refusal) return refusal
  const order = type === '6' && consultationOf(from, order_number)
  pushTo(id, order && isParty(addressee, order) ? callNotice(from, order.sn) : noticeOf(type, from, addressee))
}

forMembers(memberPush, sendPush)
forMembers(orderPush, sendPush)
answerSocket('/socket/push', acceptPushLine)

toolForm(
  '/local/push',
  'Send a push notice',
  {
    mobile: ['Member', '13800000001'],
    title: ['Title', 'Quarnivox'],
    content: ['Text', '您收藏的内容有更新'],
    route: ['Route that a tap opens', '/pages/min/my/enshrine-new'],
    url: ['Route that opens at once (Android, under any title but Quarnivox)', ''],
  },
  ({ mobile, title, content, route, url }) => {
    const member = memberByMobile(mobile)
    if (!member) return 'No such member.'
    return `Reached ${pushTo(member.id, { title, content, url, payload: { pages: route } })} open tab(s).`
  },
)
