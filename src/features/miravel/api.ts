import { live, main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ArticleListItem } from '@/features/articles/api'
import type { CourseListItem, Promotion } from '@/features/courses/api'

/** A row's `type`. Rows of other kinds are not shown. */
export const FeedKind = { article: 1, courses: 4, promotion: 99 } as const

export interface CourseShelf {
  project?: CourseListItem[]
}
export type FeedRow = { type: Numeric } & (ArticleListItem | CourseShelf | Promotion)

/** The mixed feed in pages; or, with `tuijian`, a few articles: 1 the popular ones, 2 those for relaxing. */
export const articleFeed = main<
  Partial<PageFields> & { keywords?: string; adverts?: ''; tuijian?: 1 | 2 },
  { data: { data: FeedRow[]; count: Numeric } }
>('/Article/article_list_new_new')

/** The days since the member last published. `tig` 1: remind them of it, for `sin` seconds. */
export const daysWithoutPost = main<void, { day: Numeric; sin: Numeric; tig: Numeric }>('/Article/updateDay')

export const unfinishedOrders = main<void, { response_data: { buy_order: Numeric; sale_order: Numeric } }>(
  '/Saleorder/get_count_order_one_houre',
)

export const questionnaireDue = live<void, { data: { is_popup: Numeric } }>('/Demand/DemandGuide/popUpByTime')
