import { main, type Numeric } from '@/core/endpoints'
import type { ArticleListItem } from '@/features/content/articles/api'

export const ARTICLE_ITEM = 1

/** Only an item whose `type` is `ARTICLE_ITEM` carries an article. */
export type FeedItem = ArticleListItem & { type?: Numeric }

export const followedArticles = main<
  { keywords: string; page: number; num: number },
  { response_data: { count: Numeric; lists: FeedItem[] } }
>('/Article/my_attention_article')
