/** Buying a course at a desk, with the phone and the Alipay page that pay for it. */
import { html } from 'hono/html'
import { formatPrice } from '@/core/money'
import * as api from '@/features/website/shop/api'
import { PayType } from '@/features/money/payment/payTypes'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { routeText } from '@/platform/routes'
import { answer, app, catchUp, forMembers, reachedAt, Refusal, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import { examples } from '@server/routeList'
import { qrPicture } from '@server/samples/inline'
import { toolHead } from '@server/toolHead'
import { enrolment, ENROLLING, type Seat, whyNotEnrol } from '@server/world/courses/enrolments'
import { coursesOnSale, offlineCourseById, SampleClass } from '@server/world/courses/offlineCourses'
import { createOrder, type Order, orderOf, seedOrders, settle, whyUnpayable } from '@server/world/orders/orders'
import { nextId, SEEDS_FROM, state } from '@server/world/state'

const UNPAID = SEEDS_FROM.courses + 96
const UNPAID_SN = `QW${UNPAID}`
seedOrders<Seat>(() => {
  const course = offlineCourseById(SampleClass.online)!
  const order = { id: UNPAID, sn: UNPAID_SN, kind: enrolment, member: 1, title: ENROLLING, fen: course.price } as const
  return [{ ...order, status: 'unpaid', days: 0.4, detail: { course } }]
})

examples({
  '/website/item/item': { query: { id: SampleClass.online, tt: 2 }, visitors: true },
  '/website/pay/pay': { query: { id: SampleClass.online, sn: UNPAID_SN, tt: 2 } },
  '/website/cg/cg': { query: { istype: 1 }, visitors: true },
})

forMembers(api.projectOrder, ({ id }, buyer) => {
  const course = coursesOnSale().find(one => same(one.id, id))
  if (!course) return refuse('课程不存在或已下架')
  if (course.kind !== 'project') return refuse('该课程请在APP内报名')
  const obstacle = whyNotEnrol(course, buyer)
  if (obstacle) return refuse(obstacle)
  return { orderno: createOrder(enrolment, buyer, { title: ENROLLING, fen: course.price, detail: { course } }).sn }
})

/** What the payment's pages know an order by. */
const tickets = state(() => new Map<string, Order>())

function issueTicket(order: Order) {
  const ticket = md5(`desk ${nextId()} ${Math.random()}`)
  tickets().set(ticket, order)
  return ticket
}

const PHONE = '/local/pay/phone'
const ALIPAY = '/local/pay/page'

forMembers(api.projectPay, ({ pay_type, sn }, member) => {
  const order = orderOf(member, sn)
  if (!order) return refuse('订单不存在')
  if (order.status === 'paid') return { code: api.ALREADY_PAID, msg: '订单已支付' }
  const refusal = whyUnpayable(order)
  if (refusal) return refusal
  const ticket = issueTicket(order)
  if (same(pay_type, api.PayChannel.wechat)) return { result: `${reachedAt.origin}${PHONE}?ticket=${ticket}` }
  if (!same(pay_type, api.PayChannel.alipay)) return refuse('不支持的支付方式')
  return {
    result: `<form name="alipaysubmit" action="${ALIPAY}" method="get"><input type="hidden" name="ticket" value="${ticket}"></form><script>document.forms['alipaysubmit'].submit();</script>`,
  }
})

forMembers(api.orderStatus, ({ sn }, member) => (orderOf(member, sn)?.status === 'paid' ? {} : refuse('订单尚未支付')))

answer(api.paySuccess, ({ istype, out_trade_no }, member) => {
  const codes = { img1: qrPicture(`${reachedAt.origin}/index.html#/pages/appDownload/index`), img2: '/local/contact-code.svg' }
  if (istype !== '2') return out_trade_no ? { data: codes } : refuse('订单不存在')
  const order = member && (orderOf(member, out_trade_no) as Order<Seat> | undefined)
  if (!order) return refuse('订单不存在')
  if (order.status !== 'paid') return refuse('暂未收到付款，如已支付请稍后再试')
  return { data: { title: order.detail.course?.title, ...codes } }
})

/** The phone that has scanned the code, and the page to which the browser has gone: each pays with one button. */
const PLACES = {
  [PHONE]: { title: '微信支付', colour: '#07a351', payType: PayType.wechat, done: () => '' },
  [ALIPAY]: {
    title: '支付宝',
    colour: '#1268d6',
    payType: PayType.alipay,
    done: (sn: string) => `/index.html#${routeText('/website/cg/cg', { istype: 2, out_trade_no: sn })}`,
  },
}

for (const [path, { title, colour, payType, done }] of Object.entries(PLACES))
  app.on(['GET', 'POST'], path, async context => {
    catchUp()
    const order = tickets().get(context.req.query('ticket') ?? '') as Order<Seat> | undefined
    const outcome = order && context.req.method === 'POST' && settle(order, payType)
    const refusal = outcome instanceof Refusal && outcome.text
    if (outcome && !refusal) {
      // The buyer may have the order open on another device.
      refreshScreensOf(order.member)
      if (done(order.sn)) return context.redirect(done(order.sn), 303)
    }
    const amount = order && `¥ ${formatPrice(order.fen)}`
    return context.html(
      html`<!doctype html>
        ${toolHead(title)}
        <style>
          body {
            max-width: 360px;
            margin: 48px auto;
            padding: 0 24px;
            font: 16px/1.7 system-ui;
            text-align: center;
          }
          b {
            display: block;
            margin: 12px 0 28px;
            font-size: 36px;
          }
          button {
            width: 100%;
            padding: 12px;
            border: 0;
            border-radius: 8px;
            background: ${colour};
            color: #fff;
            font: inherit;
          }
        </style>
        <p>${title}（本地测试）</p>
        <p>${order?.detail.course.title ?? '订单不存在'}</p>
        <b>${amount}</b>
        ${
          !order
            ? ''
            : order.status === 'paid'
              ? html`<p>支付成功</p>`
              : html`<form method="post"><button>确认支付</button></form>`
        }
        <p>${refusal || ''}</p>`,
    )
  })
