import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/money/storeFund/api'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { forMembers, paged, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { pinRefusal } from '@server/world/money/wallet'
import { daysAgo } from '@server/world/state'
import { frozenOf, fundOf, incomesOf, payouts, payoutsOf, reviewPayout, takeOut, totalOf } from '@server/world/stores/funds'
import { storeById, storeOwnedBy } from '@server/world/stores/stores'

const example = { query: { store_id: 1 }, as: '13800000003' }
examples({
  '/pages/min/store-money/store-money': example,
  '/pages/min/store-money/transfer': example,
  '/pages/min/store-money/zhuanchu': example,
  '/pages/min/store-money/tixian': example,
})

reviewed('storeWithdrawal', {
  title: '门店资金提现',
  waiting: () => payouts().filter(({ state }) => state === 'waiting'),
  member: ({ storeId }) => storeById(storeId)!.ownerId,
  facts: ({ storeId, fen, channel }) => ({
    门店: storeById(storeId)!.name,
    金额: `${formatPrice(fen)}元`,
    提现到: channel === api.PayoutChannel.wechat ? '微信' : '支付宝',
  }),
  pass: payout => void reviewPayout(payout, true),
  reject: payout => void reviewPayout(payout, false),
})

const NO_STORE = refuse('门店不存在')

forMembers(api.storeAccount, ({ store_id, show_time }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return NO_STORE
  const incomes = incomesOf(store)
  const shown = incomes.filter(({ at }) => formatTime(at).startsWith(show_time))
  return {
    response_data: {
      store_amount: fundOf(store),
      store_amount_new: totalOf(incomes.filter(({ at }) => formatTime(at) === formatTime(daysAgo(0)))),
      store_amount_list_amount: totalOf(shown),
      store_amount_list: shown.map(({ title, buyer, total, fen, at }) => ({
        subscribe_name: title,
        created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
        member_name: buyer,
        total_price: total,
        amount: fen,
      })),
    },
  }
})

forMembers(api.storePayouts, ({ store_id, ...paging }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return NO_STORE
  const lists = paged(payoutsOf(store), paging).data.map(({ id, channel, fen, at }) => ({
    id,
    pay_type: channel,
    created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
    amount: fen,
  }))
  return { response_data: { amount: fundOf(store), frozen_money: frozenOf(store), lists } }
})

const LEAST_WITHDRAWAL = 10_000

function moveOut(
  member: Member,
  { store_id, amount, pay_password }: Record<'store_id' | 'amount' | 'pay_password', string>,
  channel: number,
) {
  const store = storeOwnedBy(member, store_id)
  if (!store) return NO_STORE
  return pinRefusal(member, md5(pay_password)) ?? takeOut(store, Number(amount), channel)
}

forMembers(api.moveToWallet, (fields, member) => moveOut(member, fields, api.PayoutChannel.wallet))

forMembers(api.withdrawFund, (fields, member) => {
  const { wechat, alipay } = api.PayoutChannel
  const account = same(fields.type, wechat) ? member.wx_openid : same(fields.type, alipay) && member.alipay_account
  if (!account) return refuse('请先绑定提现账号')
  if (Number(fields.amount) < LEAST_WITHDRAWAL) return refuse(`提现金额不能低于${formatPrice(LEAST_WITHDRAWAL)}元`)
  return moveOut(member, fields, Number(fields.type))
})
