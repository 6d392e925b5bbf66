import { live, main, type Numeric, type PageFields } from '@/core/endpoints'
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

/**
 * The mixed feed in pages; or, with `tuijian`, a few articles: 1 the popular ones, 2 those for relaxing.
 * With `aaa` 1, `data` is the rows themselves.
 */
export const articleFeed = main<
  Partial<PageFields> & { keywords?: string; adverts?: ''; tuijian?: 1 | 2; aaa?: 1 },
  { data: { data: FeedRow[]; count: Numeric } | (FeedRow[] & { data?: undefined; count?: undefined }) }
>('/Article/article_list_new_new')

/** The days since the member last published. `tig` 1: remind them of it, for `sin` seconds. */
export const daysWithoutPost = main<void, { day: Numeric; sin: Numeric; tig: Numeric }>('/Article/updateDay')

export const unfinishedOrders = main<void, { response_data: { buy_order: Numeric; sale_order: Numeric } }>(
  '/Saleorder/get_count_order_one_houre',
)

export const questionnaireDue = live<void, { data: { is_popup: Numeric } }>('/Demand/DemandGuide/popUpByTime')
