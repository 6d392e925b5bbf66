import { formatPrice, toFen } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/money/earnings/api'
import { bindAccount, boundAlipay } from '@/features/money/payoutAccounts/api'
import { MOBILE_OR_MAIL } from '@/features/money/payoutAccounts/checks'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { answer, app, forMembers, paged, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { type Member, memberById, memberByMobile } from '@server/world/account/members'
import { cardsOf, holdingsOf, pinRefusal, receive, spend } from '@server/world/money/wallet'
import { daysAgo, nextId, state } from '@server/world/state'

const { WithdrawalChannel: Channel, WithdrawalState: State } = api

const TAX_PERCENT = 6
/** In fen. */
const MOST_AT_ONCE = 500_000
const CHANNELS: Record<string, string> = {
  [Channel.wechat]: '微信',
  [Channel.alipay]: '支付宝',
  [Channel.rozavod]: 'Rozavod币',
  [Channel.card]: '银行卡',
}

interface Request {
  id: number
  member: number
  channel: number
  status: number
  fen: number
  /** Unix seconds. */
  at: number
  remark?: string
  /** What WeChat knows the transfer by, once the member has asked for it. */
  ticket?: string
}

/** The newest first. */
const requests = state<Request[]>(() =>
  [
    { days: 1.1, channel: Channel.card, status: State.inReview, fen: 30_000 },
    { days: 2.4, channel: Channel.wechat, status: State.toConfirm, fen: 20_000 },
    { days: 4.2, channel: Channel.card, status: State.toPay, fen: 50_000 },
    { days: 6.7, channel: Channel.rozavod, status: State.crediting, fen: 8800 },
    { days: 9.3, channel: Channel.alipay, status: State.refused, fen: 60_000, remark: '账户姓名与实名信息不一致' },
    { days: 12.6, channel: Channel.alipay, status: State.paid, fen: 100_000 },
  ].map(({ days, ...request }, index) => ({ ...request, id: index + 1, member: 2, at: daysAgo(days) })),
)
const requestsOf = (member: Member) => requests().filter(request => request.member === member.id)
const WITH_THE_PLATFORM: number[] = [State.inReview, State.toPay, State.crediting]

reviewed('withdrawal', {
  title: '提现申请',
  page: '/pages/min/my/cashWidthdraw1?istype=1',
  waiting: () => requests().filter(({ status }) => WITH_THE_PLATFORM.includes(status)),
  member: request => request.member,
  facts: ({ channel, fen, at }) => ({ 方式: CHANNELS[channel]!, 金额: formatPrice(fen), 时间: formatTime(at) }),
  // Through WeChat the money moves only with its owner's word.
  pass: request => void (request.status = request.channel === Channel.wechat ? State.toConfirm : State.paid),
  reject(request, remark) {
    Object.assign(request, { status: State.refused, remark })
    receive(memberById(request.member)!, 'amount', request.fen, { title: '提现退回' })
  },
})
const isAtSister = (member?: Member) => !!member && 'sisterPoints' in holdingsOf(member)

answer(api.sisterMembership, ({ mobile }) => (isAtSister(memberByMobile(mobile)) ? undefined : refuse('不是会员')))

forMembers(api.earningsSummary, (_, member) => {
  const underWay = requestsOf(member).filter(({ status }) => status !== State.paid && status !== State.refused)
  const frozen_money = underWay.reduce((sum, { fen }) => sum + fen, 0)
  return { response_data: { amount_info: { amount: member.amount, frozen_money } } }
})

forMembers(api.feeQuote, ({ amount, pay_type }) => {
  const fen = Math.max(0, toFen(amount))
  const percent = same(pay_type, Channel.rozavod) ? 0 : TAX_PERCENT
  const tax = Math.round((fen * percent) / 100)
  return { tax: formatPrice(tax), tax_rate: `${percent}%`, amountnew: formatPrice(fen - tax) }
})

function channelRefusal(member: Member, channel: number, card: string) {
  if (channel === Channel.alipay) return member.alipay_account ? undefined : refuse('未绑定支付宝账号')
  if (channel === Channel.card) return cardsOf(member).some(({ id }) => same(id, card)) ? undefined : refuse('银行卡不存在')
  return channel === Channel.rozavod && isAtSister(member) ? undefined : refuse('不支持该提现方式')
}

forMembers(api.withdraw, ({ type, bank_id, amount, pay_password }, member) => {
  const [channel, fen] = [Number(type), Number(amount)]
  if (!/^[1-9]\d*$/.test(amount)) return refuse('提现金额不正确')
  if (fen > MOST_AT_ONCE) return refuse(`单笔提现不可大于${MOST_AT_ONCE / 100}`)
  const refusal =
    pinRefusal(member, pay_password) ??
    channelRefusal(member, channel, bank_id) ??
    spend(member, 'amount', fen, {
      title: '余额提现',
      kind: 11,
      sn: `T${nextId()}`,
      description: { pay_type: CHANNELS[channel] },
    })
  if (refusal) return refusal
  requests().unshift({ id: nextId(), member: member.id, channel, status: State.inReview, fen, at: daysAgo(0) })
})

forMembers(api.withdrawals, (fields, member) => ({
  response_data: {
    lists: paged(requestsOf(member), fields).data.map(({ id, channel, status, fen, at, remark }) => ({
      id,
      cash_type: channel,
      cash_type_txt: CHANNELS[channel]!,
      status,
      cash_money: fen,
      cash_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
      remark,
    })),
  },
}))

forMembers(api.merchantTransfer, ({ id }, member) => {
  const request = requestsOf(member).find(one => same(one.id, id))
  if (request?.status !== State.toConfirm) return refuse('该笔提现无需确认')
  request.ticket ??= md5(`transfer ${request.id} ${Math.random()}`)
  return { mchld: 'local-merchant', appId: 'local-app', package: request.ticket }
})

app.post('/local/pay/transfer', async context => {
  const ticket = new URLSearchParams(await context.req.text()).get('package')
  const request = requests().find(one => one.ticket === ticket)
  if (request) request.status = State.paid
  return context.json({ paid: !!request })
})

/** By member. */
const alipayNames = state(() => new Map<number, string>())

forMembers(boundAlipay, (_, { id, alipay_account }) => ({
  response_data: { alipay_account, alipay_name: alipayNames().get(id) ?? '' },
}))

forMembers(bindAccount, ({ alipay_account, alipay_name, wx_openid: code }, member) => {
  if (code) return void Object.assign(member, { wx_openid: md5(`wechat ${code} ${member.id}`), wx_name: member.nickname })
  if (!MOBILE_OR_MAIL.test(alipay_account) || alipay_name.length < 2) return refuse('支付宝账号或姓名不正确')
  member.alipay_account = alipay_account
  alipayNames().set(member.id, alipay_name)
})

const as = '13800000002'
examples({
  '/pages/min/my/withdrawal': { as },
  '/pages/min/my/cashWidthdraw': { as },
  '/pages/min/my/cashWidthdraw1': { query: { istype: 1 }, as },
  '/pages/min/my/authentication': { query: { bind_type: 1 }, as },
  '/pages/min/my/myvip': { as: '13800000003' },
})
