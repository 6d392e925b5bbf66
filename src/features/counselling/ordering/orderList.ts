import { pages } from '@/platform/pages'

/** The member's orders, as they open after a consultation was bought. */
export const openOrders = ({ replaces = false } = {}) =>
  pages[replaces ? 'replace' : 'open']('/pages/min/order/index', { order_info: 9 })
