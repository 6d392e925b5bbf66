import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ArticleListItem } from '@/features/articles/api'

export interface SubCategory {
  id: Numeric
  title: string
  /** Carries the title in the picture. */
  img?: string
}

export interface ArticleCategory {
  id: Numeric
  title: string
  thumb?: string
  class?: SubCategory[]
}

export const articleCategories = main<
  Partial<PageFields & { keywords: string }>,
  { count: Numeric; data: ArticleCategory[]; list: ArticleCategory[] }
>('/Article/article_type')

export const categoryArticles = main<
  PageFields & { keywords: string; article_type?: Numeric; class_id?: Numeric },
  { data: { count: Numeric; data: ArticleListItem[] } }
>('/Article/article_list_new_new2')
