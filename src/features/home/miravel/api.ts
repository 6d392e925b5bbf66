import { live, main, type Numeric } from '@/core/endpoints'
import type { ArticleListItem } from '@/features/content/articles/api'
import type { CourseListItem, Promotion } from '@/features/courses/cards/api'
import { same } from '@/platform/basics'

/** A row's `type`. Rows of other kinds are not shown. */
export const FeedKind = { article: 1, courses: 4, promotion: 99 } as const

interface RowOfKind {
  article: ArticleListItem
  courses: { project?: CourseListItem[] }
  promotion: Promotion
}
export type FeedRow<Kind extends keyof RowOfKind = keyof RowOfKind> = { type: Numeric } & RowOfKind[Kind]

export const isKind = <Kind extends keyof RowOfKind>(row: { type: Numeric }, kind: Kind): row is FeedRow<Kind> =>
  same(row.type, FeedKind[kind])

/** The days since the member last published. `tig` 1: remind them of it, for `sin` seconds. */
export const daysWithoutPost = main<void, { day: Numeric; sin: Numeric; tig: Numeric }>('/Article/updateDay')

export const unfinishedOrders = main<void, { response_data: { buy_order: Numeric; sale_order: Numeric } }>(
  '/Saleorder/get_count_order_one_houre',
)

export const questionnaireDue = live<void, { data: { is_popup: Numeric } }>('/Demand/DemandGuide/popUpByTime')
