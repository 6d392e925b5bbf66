import type { Context } from 'hono'
import { formatPrice } from '@/core/money'
import * as api from '@/features/money/payment/api'
import { PayType } from '@/features/money/payment/payTypes'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { readJson } from '@/platform/routes'
import { answerDirect, app, forMembers, notLoggedIn, Refusal, refuse } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { isSmsCode } from '@server/world/account/sms'
import { isAmount } from '@server/world/money/amounts'
import { cardsOf, holdingsOf, pinRefusal, receive, rechargeBonusFor } from '@server/world/money/wallet'
import {
  createOrder,
  NO_ORDER,
  nobody,
  type Order,
  type OrderKind,
  orderOf,
  settle,
  whyUnpayable,
} from '@server/world/orders/orders'
import { movePoints } from '@server/world/points/ledger'
import { daysAgo, nextId, state } from '@server/world/state'

/** Any of them pays any order: the order itself knows what its payment brings about. */
const PAY_PATHS = `
  /active/active/active_pay /ActiveVip/tipPay /ActiveVip/vipPay /amount/amount_pay /Appraisal/payAppraisalOrder
  /BelvProject/BelvProjectPay /BelvProject/BelvProjectPayMing /BelvProject/pay_change /Coupons/pay /Deposit/pay_deposit
  /Evaluation/payAppraisalOrder /FloorClass/payClassDataV1 /FloorClass/UpgradesPay /GiveProject/payGiveProject
  /Information/orderPay /Integral/payVip /Jlive/pay_live /Label/payAnLabelOrder /Live/live_pay /Lives/LiveOrder/live_pay
  /Lives/LivePlayBack/orderPay /margin/margin/margin_pay /Margin/margin_pay /Nobleorder/payAnNobleOrder /Package/package_pay
  /Pay/CouponPay /Pay/DemandPayCondition /Pay/DemandThankPayCondition /Pay/payCondition /Project/project_pay
  /ProjectCart/project_pay /ProjectGroup/pay /ProjectPromotion/pay /Store/store_affiliation_pay
  /Store/store_send_commission_pay /suborder/suborder/suborder_pay /Subscribe/renewOrderPay /Subscribe/suborder_pay
  /SuperviseGroup/GroupPay /vip/vipPay /VipGive/giveVipPayOrder /VipGive/payGiveVip /YellowDiamond/payOrder /Vuvuradavo/pay`
  .trim()
  .split(/\s+/)

const NO_CARD = refuse('银行卡不存在')

/** What the payment apps and the store know an order by. */
const tickets = state(() => new Map<string, { order: Order; provider: string }>())

function issueTicket(order: Order, provider: string) {
  const ticket = md5(`ticket ${nextId()} ${Math.random()}`)
  tickets().set(ticket, { order, provider })
  return ticket
}

/** WeChat Pay takes a record, Alipay a text. */
function orderText(order: Order, payType: number) {
  if (payType === PayType.alipay)
    return new Response(`out_trade_no=${order.sn}&total_amount=${formatPrice(order.fen)}&sign=${issueTicket(order, 'alipay')}`)
  return Response.json({ package: 'Sign=WXPay', prepayid: issueTicket(order, 'wxpay'), timestamp: daysAgo(0) })
}

/** The card for which the bank has sent a code, by `sn`. */
const codesSent = state(() => new Map<string, string>())
const ownsCard = (member: Member, id: unknown) => cardsOf(member).some(card => same(card.id, id))

function payByCard(member: Member, order: Order, card: string, code: string) {
  if (!ownsCard(member, card)) return NO_CARD
  if (codesSent().get(order.sn) !== card) return refuse('请先获取短信验证码')
  return isSmsCode(code) ? settle(order, PayType.card) : refuse('短信验证码错误')
}

function pay(sent: Record<string, string>, member?: Member) {
  const { sn = '', pay_type, pay_password = '', bank_id = '', sms_code = '' } = sent
  if (!member) return notLoggedIn('main')
  const order = orderOf(member, sn)
  if (!order) return NO_ORDER
  if (order.status === 'unpaid') order.kind.hears?.(order, sent)
  const payType = Number(pay_type)
  switch (payType) {
    case PayType.wechat:
    case PayType.alipay:
      return whyUnpayable(order) ?? orderText(order, payType)
    case PayType.earnings:
    case PayType.coins:
      if (order.kind.freeWithoutPin && order.fen === 0) return settle(order, payType)
      return pinRefusal(member, pay_password) ?? settle(order, payType)
    case PayType.card:
      return payByCard(member, order, bank_id, sms_code)
    default:
      return refuse('不支持的支付方式')
  }
}

for (const path of PAY_PATHS) {
  answerDirect('main', path, pay)
  answerDirect('live', path, pay)
}
answerDirect('mirror', '/api/getWxPay', ({ sn = '' }, member) => pay({ sn, pay_type: String(PayType.wechat) }, member))

const formOf = async (context: Context) => Object.fromEntries(new URLSearchParams(await context.req.text()))

app.post('/local/pay/:provider{wxpay|alipay}', async context => {
  const { order: text = '' } = await formOf(context)
  const { order, provider } = tickets().get(/\b[\da-f]{32}\b/.exec(text)?.[0] ?? '') ?? {}
  if (!order || provider !== context.req.param('provider')) return context.json({ paid: false, reason: NO_ORDER.text })
  const outcome = settle(order, provider === 'wxpay' ? PayType.wechat : PayType.alipay)
  return context.json(outcome instanceof Refusal ? { paid: false, reason: outcome.text } : { paid: true, out_trade_no: order.sn })
})

forMembers(api.cardSms, ({ bank_id, sn }, member) => {
  const order = orderOf(member, sn)
  if (!order) return NO_ORDER
  if (!ownsCard(member, bank_id)) return NO_CARD
  return whyUnpayable(order) ?? void codesSent().set(sn, bank_id)
})

forMembers(api.orderLook, ({ sn }, member) => {
  const order = orderOf(member, sn)
  return order?.status === 'paid' ? {} : { code: 0, msg: '订单尚未支付', lapsed: order && whyUnpayable(order)?.text }
})

forMembers(api.coinsCover, ({ price }, member) => {
  const cha = Number(price) - member.coins
  return cha > 0 ? { code: 0, msg: 'Quarni币余额不足', cha } : {}
})

forMembers(api.exchangePoints, ({ pay_password, number }, member) => {
  if (!member.pinDigest) return refuse('您未设置密码', 3)
  const refusal = pinRefusal(member, pay_password)
  if (refusal) return refusal
  const holdings = holdingsOf(member)
  const left = (holdings.sisterPoints ?? 0) - Number(number)
  if (!/^[1-9]\d*$/.test(number)) return refuse('兑换数量须为正整数')
  if (left < 0) return refuse('Rozavod积分不足')
  holdings.sisterPoints = left
  movePoints(member, Number(number) * 10, 'Rozavod积分兑换')
  return { msg: '兑换成功' }
})

const packages = Object.entries({ 101: 6, 102: 30, 103: 68, 104: 128, 105: 298, 107: 518, 108: 998, 109: 1998 }).map(
  ([product, coins], index): api.RechargePackage => ({
    id: index + 1,
    recharge_coin: coins,
    give_coin: rechargeBonusFor(coins * 100) / 100,
    vip_coin: 0,
    is_new: product,
  }),
)
forMembers(api.rechargePackages, () => ({ data: packages, benefit: 0 }))
forMembers(api.roomRechargePackages, () => ({ data: packages }))

const recharge: OrderKind<{ bonus: number }> = {
  topUp: true,
  paid: ({ fen, detail, title, sn, payType }, buyer) =>
    receive(buyer, 'coins', fen + detail.bonus, { title, sn, payType, kind: 10 }),
  concerns: nobody,
}

forMembers(api.rechargeOrder, ({ amount, amount_giving }, member) => {
  const [fen, bonus] = [Number(amount), Number(amount_giving)]
  if (!isAmount(fen)) return refuse('充值金额不正确')
  if (!isAmount(bonus, 0) || bonus > rechargeBonusFor(fen)) return refuse('赠送金额不正确')
  const { sn } = createOrder(recharge, member, { title: 'Quarni币充值', fen, detail: { bonus } })
  return { response_data: { sn } }
})

/** The store's own record of what it has sold. */
const receipts = state(() => new Map<string, { sn: string; fen: number }>())
/** The ledger's mark for coins that the store has sold. */
const STORE = 6

app.post('/local/pay/products', async context => {
  const ids = (await formOf(context)).ids?.split(',') ?? []
  const offered = packages.filter(({ is_new }) => ids.includes(is_new))
  return context.json(
    offered.map(({ is_new, recharge_coin }) => ({
      id: is_new,
      title: `${recharge_coin} Quarni币`,
      price: `${recharge_coin}.00`,
    })),
  )
})

app.post('/local/pay/store', async context => {
  const { product, username } = await formOf(context)
  const sold = packages.find(({ is_new }) => is_new === product)
  if (!sold) return context.json({ paid: false, reason: '商品不存在' })
  const transactionReceipt = md5(`receipt ${nextId()} ${Math.random()}`)
  receipts().set(transactionReceipt, { sn: String(username), fen: Number(sold.recharge_coin) * 100 })
  return context.json({ paid: true, product, username, transactionReceipt })
})

forMembers(api.storeReceipt, ({ info }, member) => {
  const sale = receipts().get(readJson<{ transactionReceipt?: string }>(info)?.transactionReceipt ?? '')
  const order = sale && orderOf(member, sale.sn)
  return order?.kind.topUp && order.fen === sale?.fen ? settle(order, STORE) : refuse('购买凭证无效')
})
