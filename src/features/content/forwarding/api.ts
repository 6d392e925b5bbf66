import { main, type Numeric } from '@/core/endpoints'
import type { ArticleContent } from '@/features/content/articles/api'
import type { ArticleForm } from '@/features/content/articles/articleForm'
import type { PointsAward } from '@/features/kit/notices/api'

export const ArticleStatus = { published: 2, rejected: 3, draft: 5 } as const

export interface ArticleToSave extends Omit<ArticleContent, 'id' | 'json' | 'json_type'>, Partial<ArticleForm> {
  /** The article that is being edited; none for a new one. */
  id?: Numeric
  /** The blocks as JSON text. */
  json: string
  postscript_id?: Numeric
  card_id?: Numeric
  status: number
}

/** With a `forward_id` it makes a copy. */
export const addArticle = main<ArticleToSave, { id: Numeric; intdata: PointsAward }>('/Article/article_add_new', {
  once: 'untilHeard',
})

/** A post in the form that the block editor works on. */
export const HeartConvert = main<{ id: Numeric }, { data: ArticleContent }>('/Article/HeartConvert')
