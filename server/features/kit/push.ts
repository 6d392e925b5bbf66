import { html } from 'hono/html'
import { memberPush, orderPush } from '@/core/api'
import type { PushNotice } from '@/platform/push'
import { routeText } from '@/platform/routes'
import { answerSocket, app, forMembers, refuse } from '@server/frame'
import { acceptPushLine, pushTo } from '@server/messaging/pushes'
import { consultationOf, isParty } from '@server/world/consultations'
import { type Member, memberById, memberByMobile } from '@server/world/members'

const ORDERS = '/pages/min/order/index'

/** It opens the called member's end of the older call page at once. */
function callNotice(caller: Member, order_number: string): Partial<PushNotice> {
  const { id, nickname } = caller
  const url = routeText('/pages/live/rtc', { call: 1, roomId: id, userID: id, fromUserID: id, order_number, userType: 2 })
  return { title: '咨询来电', content: `${nickname}正在呼叫您`, url, payload: { pages: url } }
}

function noticeOf(kind: string, from: Member): Partial<PushNotice> {
  const chat = routeText('/pages/home/chat/chat', { member_id: from.id, name: from.nickname })
  if (kind === '9') return { content: `${from.nickname}给您发来一条消息`, payload: { pages: chat } }
  if (kind === '10') return { content: '咨询时间即将结束', payload: ORDERS }
  return { content: kind === '6' ? `${from.nickname}正在呼叫您` : '您的订单有新的动态', payload: ORDERS }
}

function sendPush({ id, type, order_number }: { id: string; type: string; order_number: string }, from: Member) {
  const addressee = memberById(id)
  if (!addressee) return refuse('用户不存在')
  const order = type === '6' && consultationOf(from, order_number)
  pushTo(id, order && isParty(addressee, order) ? callNotice(from, order.sn) : noticeOf(type, from))
}

forMembers(memberPush, sendPush)
forMembers(orderPush, sendPush)
answerSocket('/socket/push', acceptPushLine)

const fields = {
  mobile: ['Member', '13800000001'],
  title: ['Title', 'Quarnivox'],
  content: ['Text', '您收藏的内容有更新'],
  route: ['Route that a tap opens', '/pages/min/my/enshrine-new'],
  url: ['Route that opens at once (Android, under any title but Quarnivox)', ''],
}

app.on(['GET', 'POST'], '/local/push', async context => {
  const sent = Object.fromEntries(new URLSearchParams(await context.req.text()))
  const { mobile, title, content, route, url } = sent
  const member = memberByMobile(mobile ?? '')
  const outcome = member
    ? `Reached ${pushTo(member.id, { title, content, url, payload: { pages: route } })} open tab(s).`
    : 'No such member.'
  const inputs = Object.entries(fields).map(
    ([name, [label, example]]) => html`<label>${label}<input name="${name}" value="${sent[name] ?? example}" /></label>`,
  )
  return context.html(
    html`<!doctype html>
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width" />
      <link rel="icon" href="/static/logo.svg" />
      <title>Send a push notice</title>
      <style>
        form,
        label {
          display: grid;
          gap: 4px;
        }
        form {
          gap: 16px;
          max-width: 480px;
          margin: 32px auto;
          font: 14px/1.7 system-ui;
        }
        input,
        button {
          padding: 8px;
          font: inherit;
        }
      </style>
      <form method="post">
        <h1>Send a push notice</h1>
        ${inputs}
        <button>Send</button>
        <output>${mobile === undefined ? '' : outcome}</output>
      </form>`,
  )
})
