import { main, type Numeric, rest } from '@/core/endpoints'

export interface CourseChapter {
  id: Numeric
  project_id?: Numeric
  title?: string
  /** A second line, in the audio player. */
  name?: string
  /** Empty for whoever may not play it. */
  class_video?: string
  class_thumb?: string
  /** The review state. */
  status?: Numeric
  /** 1 paid, 2 a free trial */
  pay_type?: Numeric
}

export const chapterList = rest<
  { project_id?: Numeric; page: number; num: number },
  { response_data: { lists: CourseChapter[]; count: Numeric } }
>('/project/project/project_class')

export interface CourseWatchPosition {
  /** The record's id; 0 for a new one. */
  id: Numeric
  project_class_id?: Numeric
  /** Seconds. */
  time: Numeric
}

export const NOTHING_SAVED = 2
export const savedPosition = main<{ project_id?: Numeric }, { response_data: CourseWatchPosition }>('/Project/getProjectLocation')
export const savePosition = main<{ project_id?: Numeric } & CourseWatchPosition>('/Project/addProjectLocation')
