import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { RecordedCourseRow, SalonRow, SignUpRow } from '@/features/courses/records/rows'

export interface MyCoursesEntry {
  /** "" for none. */
  icon?: string
  name?: string
  /** A route with its query. */
  url?: string
}
export const myCoursesMenu = main<void, { list: MyCoursesEntry[] }>('/ProjectCart/navList')
/** `code` 1: the member may see the demonstration videos. */
export const mayWatchDemonstrations = main('/User/isWhitelist')

type Searched = PageFields & { keywords: '' }

/** The member's Belvane projects, each with its order's number and what was paid. */
export const boughtProjects = main<void, { list: (SignUpRow & { sn?: string })[] }>('/BelvProject/BelvProjectOrderList')
export const boughtLiveCourses = main<Searched, { data: SignUpRow[]; count: Numeric }>('/Jlive/my_buy_list')

export const cancelEnrolment = main<{ order_id: Numeric }>('/FloorClass/getBackClassV1', { once: 'untilHeard' })

export const mySalons = main<Searched, { response_data: { count: Numeric; list: SalonRow[] } }>('/Rozavod/mySignedSalon')
export const myRecordedCourses = main<Searched, { response_data: { count: Numeric; list: RecordedCourseRow[] } }>(
  '/ProjectCart/getMyProjectList',
)

/** The stars for the sponsor, the lecturer and the assistant; 0 for none yet. */
export interface Scores {
  zbf_score: number
  js_score: number
  zj_score: number
}

/** `code` 0 with `data`: it isn't rated yet. `comment` holds all so far, the oldest first. `is_have` 1: anonymous. */
export const ratingOf = main<{ id: Numeric; type: Numeric }, { data: Scores & { is_have: Numeric; comment: string[] } }>(
  '/BelvProject/get_order_detail',
)
export const rate = main<Scores & { id: Numeric; type: Numeric; sn: ''; comment: string; is_have: Numeric }>(
  '/BelvProject/course_comment',
  { once: 'untilHeard' },
)
