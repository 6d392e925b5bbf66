import { formatTime } from '@/core/time'
import * as api from '@/features/money/storeFund/api'
import { md5 } from '@/platform/md5'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { pinRefusal } from '@server/world/money/wallet'
import { daysAgo } from '@server/world/state'
import { frozenOf, fundOf, incomesOf, moveToOwner, payoutsOf, totalOf, waitingOf } from '@server/world/stores/funds'
import { storeOwnedBy } from '@server/world/stores/stores'

const example = { query: { store_id: 1 }, as: '13800000003' }
examples({
  '/pages/min/store-money/store-money': example,
  '/pages/min/store-money/transfer': example,
  '/pages/min/store-money/zhuanchu': example,
  '/pages/min/store-money/tixian': example,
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
      waiting_amount: waitingOf(store),
      store_amount_new: totalOf(incomes.filter(({ at }) => formatTime(at) === formatTime(daysAgo(0)))),
      store_amount_list_amount: totalOf(shown),
      store_amount_list: shown.map(({ title, buyer, total, fen, at, waits }) => ({
        subscribe_name: title,
        created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
        member_name: buyer,
        total_price: total,
        amount: fen,
        is_waiting: Number(!!waits),
      })),
    },
  }
})

forMembers(api.storePayouts, ({ store_id, ...paging }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return NO_STORE
  const lists = paged(payoutsOf(store), paging).data.map(({ id, channel, fen, at, fee }) => ({
    ...fee,
    id,
    pay_type: channel,
    created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
    amount: fen,
  }))
  return { response_data: { amount: fundOf(store), frozen_money: frozenOf(store), lists } }
})

forMembers(api.moveToWallet, ({ store_id, amount, pay_password }, member) => {
  const store = storeOwnedBy(member, store_id)
  if (!store) return NO_STORE
  return pinRefusal(member, md5(pay_password)) ?? moveToOwner(store, Number(amount))
})
