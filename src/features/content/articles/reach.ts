import type { Numeric } from '@/core/endpoints'
import { formatPrice } from '@/core/money'
import { pages } from '@/platform/pages'
import { Brought, type Reach } from './api'

/** Opens the list behind a figure: of one article, or without an id of all the member's articles. */
export const openBrought = (type: number, article_id?: Numeric) =>
  pages.open('/pages/home/miravelMember/infoList', article_id ? { type, article_id } : { type })

export function reachFigures(reach: Reach, articleId?: Numeric) {
  const listed = (type: number) => () => openBrought(type, articleId)
  const tips = { value: Number(reach.tip) ? formatPrice(reach.tip) : 0, small: `/${reach.tipnum || 0}人` }
  return [
    { label: '引流人次', value: reach.views },
    { label: '转发人数', value: reach.forward },
    { label: '打赏金额', ...tips, open: listed(Brought.tips) },
    { label: '私信量', value: reach.private, open: listed(Brought.contacts) },
    { label: '订单', value: reach.order_num, open: listed(Brought.orders) },
  ]
}
