import { main, type Numeric, type PageFields, rest } from '@/core/endpoints'
import type { CourseListItem, SpecialTopic } from '@/features/courses/cards/api'

export const courseBanners = main<void, { data: { banner_id?: Numeric; banner_img: string; banner_url?: string }[] }>(
  '/ProjectNew/getProjectBanner',
)
export const courseAdverts = main<void, { data: { img?: string; url?: string }[] }>('/project/ad')
export const hotCourses = main<void, { data: CourseListItem[] }>('/ProjectNew/getHotProject', { uncoded: true })

export const topicList = main<Partial<PageFields>, { data: SpecialTopic[]; count: Numeric }>('/ProjectNew/projectTopocs', {
  uncoded: true,
})
export const topicDetail = main<{ id: Numeric }, { data: SpecialTopic & { list?: CourseListItem[] } }>(
  '/ProjectNew/projectTopocInfo',
)

/** `price` is a text in CNY. */
export const offlineCourseList = main<
  PageFields & { project_type: Numeric; keywords?: string },
  { data: { id: Numeric; thumb?: string; title?: string; price?: string }[]; count: Numeric }
>('/FloorClass/getClassDataV1')

/** `project_type` 0: of every kind. */
export const everyCourse = rest<
  { project_type: number; project_id: string; title: string; price_id: string; page: number; num: number },
  { response_data: { lists: CourseListItem[]; count: Numeric } }
>('/project/project/project_lists')
