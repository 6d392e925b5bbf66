import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ArticleListItem } from '@/features/content/articles/api'
import type { PointsAward } from '@/features/kit/notices/api'

/** What `myArticles` lists. */
export const OwnPieces = { articles: 1, videos: 2 } as const

/** Enough to go on with the editing of one. */
export interface OwnArticle extends ArticleListItem {
  article_type?: Numeric
  class_id?: Numeric
  postscript_id?: Numeric
  card_id?: Numeric
  /** An `ArticleStatus`. */
  status?: Numeric
}

/** The member's own, by an `ArticleStatus`. */
export const myArticles = main<
  { type: Numeric; status: Numeric } & Partial<PageFields & PageFields<'num'>>,
  { data: OwnArticle[]; count: Numeric }
>('/Article/getNewsList')

export const deleteArticle = main<{ id: Numeric; status?: Numeric }>('/Article/my_article_del')

/** `json`: a list of `PostBlock`s. `id` is 0 for a new post. */
export const savePost = main<
  {
    json: string
    id: Numeric
    article_type: Numeric
    postscript_id?: Numeric
    card_id?: Numeric
    status: number
  },
  { id: Numeric; intdata: PointsAward }
>('/Article/article_add_new_new', { once: 'untilHeard' })
