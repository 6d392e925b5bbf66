import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ArticleListItem } from '@/features/content/articles/api'
import type { OwnVideo, Work } from '@/features/content/works/api'
import type { PointsAward } from '@/features/kit/notices/api'

/** What `myArticles` lists. */
export const OwnPieces = { articles: 1, videos: 2 } as const

/** A row of the member's own articles or videos, with all fields that its editor needs. */
export interface OwnArticle extends ArticleListItem, Work, OwnVideo {
  article_type?: Numeric
  class_id?: Numeric
  postscript_id?: Numeric
  card_id?: Numeric
}

/** The member's own articles or videos: `type` is one of `OwnPieces`, `status` an `ArticleStatus`. */
export const myArticles = main<
  { type: Numeric; status: Numeric; case_type?: 1 } & Partial<PageFields & PageFields<'num'>>,
  { data: OwnArticle[]; count: Numeric }
>('/Article/getNewsList')

export const deleteArticle = main<{ id: Numeric; status?: Numeric }>('/Article/my_article_del', { once: 'untilHeard' })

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

/** The kinds of a work, as `type`. */
export const WorkKind = { video: 2, course: 3 } as const

export interface WorkToPublish {
  type: number
  thumb_type: 0
  /** The video's address, and its cover's. `thumb3` is always empty. */
  thumb1: string
  thumb2: string
  thumb3: ''
  title: string
  info: string
  /** Empty for a new work. */
  id: Numeric
}
export const publishWork = main<WorkToPublish, { intdata: PointsAward }>('/Article/article_add', { once: 'untilHeard' })
