import IconAffiliation from '~icons/mingcute/link-3-fill'
import IconFund from '~icons/mingcute/wallet-4-fill'
import IconState from '~icons/mingcute/safety-certificate-fill'
import IconOrders from '~icons/mingcute/bill-fill'

/** What an owner finds for their hypnosis centres, and for their offline stores. */
export const consoleOf = (type: number) =>
  [
    { title: '订单管理', icon: IconOrders, page: '/pages/min/order-management/store', query: { type } },
    { title: '挂靠管理', icon: IconAffiliation, page: '/pages/min/Store-management/store-mdlist', query: { type } },
    { title: '认证状态', icon: IconState, page: '/pages/min/Store-management/store-depend', query: { type } },
    { title: '门店资金', icon: IconFund, page: '/pages/min/Store-management/store-mdlist', query: { mdzj: 1, type } },
  ] as const
