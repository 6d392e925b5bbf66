/** Healing camps: held online, and sold like offline courses. A member may bring relatives along. */
import { same } from '@/platform/basics'
import { state } from '../state'
import { hasEnded, type OfflineCourse, offlineCourseById, SampleClass } from './offlineCourses'
import { FIRST_RELATIVE } from './relatives'

export interface Camp {
  id: number
  /** The offline course as which it is sold. */
  course: OfflineCourse
  /** 1 personal growth, 2 self-help, 3 parents and children */
  kind: number
  summary: string
  /** How many relatives one member may sign in. */
  places: number
  /** The ids of the relatives who take part. */
  signedIn: Set<number>
}

const SEEDS: [kind: number, summary: string, places: number, signedIn?: number[]][] = [
  [1, '和家人一起，练习好好说话', 3, [FIRST_RELATIVE]],
  [2, '七个晚上，把睡眠找回来', 2],
  [3, '先和自己和好，再和孩子和好', 2],
  [2, '情绪来的时候，先稳住自己', 2],
]

export const camps = state(() =>
  SEEDS.map(([kind, summary, places, signedIn], index): Camp => {
    const course = offlineCourseById(SampleClass.camp + index)!
    return { id: index + 1, course, kind, summary, places, signedIn: new Set(signedIn) }
  }),
)
export const campById = (id: unknown) => camps().find(camp => same(camp.id, id))
export const isOver = ({ course }: Camp) => hasEnded(course)
