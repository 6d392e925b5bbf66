import { main, type Numeric } from '@/core/endpoints'
import type { ArticleListItem } from '@/features/content/articles/api'
import type { CourseListItem } from '@/features/courses/cards/api'

interface KeywordFields {
  keywords: string
  /** The keyword once more; absent without one. */
  title?: string
  page: number
  num: number
  type: number
  is_type: number
}

export const searchCourses = main<KeywordFields, { response_data: { lists: CourseListItem[]; count: Numeric } }>(
  '/Project/project_list',
)
export const searchArticles = main<KeywordFields, { data: ArticleListItem[]; count: Numeric }>('/Article/article_list_keywords')
