import { formatPrice, toFen } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/money/earnings/api'
import { bindAccount, boundAlipay } from '@/features/money/payoutAccounts/api'
import { MOBILE_OR_MAIL } from '@/features/money/payoutAccounts/checks'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { withdrawFund } from '@/features/money/storeFund/api'
import { answer, app, forMembers, paged, type Refusal, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { type Member, memberById, memberByMobile } from '@server/world/account/members'
import { isAmount } from '@server/world/money/amounts'
import { cardsOf, type Entry, holdingsOf, pinRefusal, receive, spend } from '@server/world/money/wallet'
import { billOf, channelName, feeOf, isUnderWay, type Withdrawal, withdrawals } from '@server/world/money/withdrawals'
import { daysAgo, nextId, state } from '@server/world/state'
import { whyKept } from '@server/world/stores/funds'
import { storeById, storeOwnedBy } from '@server/world/stores/stores'

const { WithdrawalChannel: Channel, WithdrawalState: State } = api

const WITH_THE_PLATFORM: number[] = [State.inReview, State.toPay, State.crediting]

function reviewWithdrawals(kind: string, about: { title: string; page?: string }, areTheirs: (one: Withdrawal) => boolean) {
  reviewed(kind, {
    ...about,
    waiting: () => withdrawals().filter(one => areTheirs(one) && WITH_THE_PLATFORM.includes(one.status)),
    member: one => one.member,
    facts(one) {
      const { tax, tax_rate, amountnew } = feeOf(one)
      return {
        ...(one.storeId && { 门店: storeById(one.storeId)!.name }),
        方式: channelName(one.channel),
        金额: formatPrice(one.fen),
        税费: `${tax} / ${tax_rate}`,
        实际到账: amountnew,
        时间: formatTime(one.at),
      }
    },
    // Earnings that go to WeChat wait for their owner to confirm the transfer.
    pass: one => void (one.status = one.channel === Channel.wechat && !one.storeId ? State.toConfirm : State.paid),
    reject(one, remark) {
      Object.assign(one, { status: State.refused, remark, returnedAt: daysAgo(0) })
      if (!one.storeId) receive(memberById(one.member)!, 'amount', one.fen, { title: '提现退回' })
    },
  })
}
reviewWithdrawals('withdrawal', { title: '提现申请', page: '/pages/min/my/cashWidthdraw1?istype=1' }, one => !one.storeId)
reviewWithdrawals('storeWithdrawal', { title: '门店资金提现' }, one => !!one.storeId)

const earningsWithdrawalsOf = (member: Member) => withdrawals().filter(one => one.member === member.id && !one.storeId)
const isAtSister = (member?: Member) => !!member && 'sisterPoints' in holdingsOf(member)

answer(api.sisterMembership, ({ mobile }) => (isAtSister(memberByMobile(mobile)) ? undefined : refuse('不是会员')))

forMembers(api.earningsSummary, (_, member) => {
  const frozen_money = earningsWithdrawalsOf(member)
    .filter(isUnderWay)
    .reduce((sum, { fen }) => sum + fen, 0)
  return { response_data: { amount_info: { amount: member.amount, frozen_money } } }
})

forMembers(api.feeQuote, ({ amount, pay_type }) => feeOf({ channel: Number(pay_type), fen: Math.max(0, toFen(amount)) }))

/** Amounts in fen. */
interface Purse {
  storeId?: number
  channels: number[]
  least?: number
  most?: number
  /** Gives the refusal where it holds too little. */
  take(fen: number, bill: Entry): Refusal | void
}

function accountRefusal(member: Member, channel: number, card: string) {
  if (channel === Channel.wechat) return member.wx_openid ? undefined : refuse('未绑定微信账号')
  if (channel === Channel.alipay) return member.alipay_account ? undefined : refuse('未绑定支付宝账号')
  if (channel === Channel.card) return cardsOf(member).some(({ id }) => same(id, card)) ? undefined : refuse('银行卡不存在')
  return isAtSister(member) ? undefined : refuse('不支持该提现方式')
}

function withdrawFrom(
  { storeId, channels, least = 1, most = Infinity, take }: Purse,
  member: Member,
  { type, amount, digest, card = '' }: { type: string; amount: string; digest: string; card?: string },
) {
  const [channel, fen] = [Number(type), Number(amount)]
  if (!isAmount(fen)) return refuse('提现金额不正确')
  if (fen < least) return refuse(`提现金额不能低于${formatPrice(least)}元`)
  if (fen > most) return refuse(`单笔提现不可大于${most / 100}`)
  if (!channels.includes(channel)) return refuse('不支持该提现方式')
  const refusal =
    pinRefusal(member, digest) ??
    accountRefusal(member, channel, card) ??
    take(fen, { ...billOf({ channel, fen }), sn: `T${nextId()}` })
  if (refusal) return refusal
  withdrawals().unshift({ id: nextId(), member: member.id, storeId, channel, status: State.inReview, fen, at: daysAgo(0) })
}

forMembers(api.withdraw, ({ type, bank_id: card, amount, pay_password: digest }, member) => {
  const channels = [Channel.alipay, Channel.card, Channel.rozavod]
  const take: Purse['take'] = (fen, bill) => spend(member, 'amount', fen, bill)
  return withdrawFrom({ channels, most: 500_000, take }, member, { type, amount, digest, card })
})

forMembers(withdrawFund, ({ store_id, type, amount, pay_password }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return refuse('门店不存在')
  const channels = [Channel.wechat, Channel.alipay]
  // Nothing is taken here: what a store's fund holds is worked out from its withdrawals.
  const take = (fen: number) => whyKept(store, fen)
  return withdrawFrom({ storeId: store.id, channels, least: 10_000, take }, member, { type, amount, digest: md5(pay_password) })
})

forMembers(api.withdrawals, (fields, member) => ({
  response_data: {
    lists: paged(earningsWithdrawalsOf(member), fields).data.map(one => ({
      ...feeOf(one),
      id: one.id,
      cash_type: one.channel,
      cash_type_txt: channelName(one.channel),
      status: one.status,
      cash_money: one.fen,
      cash_time: formatTime(one.at, 'YYYY-MM-DD HH:MM'),
      remark: one.remark,
    })),
  },
}))

forMembers(api.merchantTransfer, ({ id }, member) => {
  const request = earningsWithdrawalsOf(member).find(one => same(one.id, id))
  if (request?.status !== State.toConfirm) return refuse('该笔提现无需确认')
  request.ticket ??= md5(`transfer ${request.id} ${Math.random()}`)
  return { mchld: 'local-merchant', appId: 'local-app', package: request.ticket }
})

app.post('/local/pay/transfer', async context => {
  const ticket = new URLSearchParams(await context.req.text()).get('package')
  const request = withdrawals().find(one => one.ticket === ticket)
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
