import { type Numeric, rest } from '@/core/endpoints'

export interface Remark {
  id: Numeric
  member_id?: Numeric
  name?: string
  content?: string
}

export interface CourseComment extends Remark {
  head_img?: string
  /** Unix seconds. */
  created_time?: Numeric
  /** The replies; `feather_name` is whom each answers. */
  child?: (Remark & { feather_name?: string })[]
}

export const courseComments = rest<
  { project_id?: Numeric; page?: number; num?: number; count?: number },
  { response_data: { lists: CourseComment[]; count: Numeric } }
>('/project/project/project_comment_lists')

/** `comment_pid` is the comment or reply that is answered; 0 for none. */
export const addCourseComment = rest<{ project_id?: Numeric; content: string; comment_pid: Numeric }>(
  '/project/project/project_comment',
  { once: 'untilHeard' },
)
