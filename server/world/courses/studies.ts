/** Who has which course, and how far they have come. */
import type { Member } from '../account/members'
import { isOnShelf } from '../counselling/shelf'
import { approvedChapters, type Chapter, type Course, courseById, Sample } from './courses'
import { daysAgo, drop, state } from '../state'

export interface Study {
  member: number
  course: number
  /** Unix seconds. */
  since: number
  /** Of a practical course: its advanced stage is paid for. */
  advanced?: boolean
  /** All through which it has become the member's: as long as one of them stands, it stays. */
  by: Set<Source>
}
/** A number is the id of an order for something else, with which the course comes. */
type Source = 'bought' | 'given' | number

/** The newest first. */
export const studies = state((): Study[] => [
  { member: 1, course: Sample.ownedAudio, since: daysAgo(4.2), by: new Set(['bought']) },
  { member: 1, course: Sample.practical, since: daysAgo(9.5), by: new Set(['bought']) },
  { member: 1, course: Sample.owned, since: daysAgo(16.3), by: new Set(['bought']) },
  { member: 211, course: Sample.practical, since: daysAgo(120), by: new Set(['bought']) },
])

export const studiesOf = (memberId?: number) => studies().filter(study => study.member === memberId)
export const studyOf = (memberId: number | undefined, courseId: number) =>
  studiesOf(memberId).find(one => one.course === courseId)
export const owns = (memberId: number | undefined, courseId: number) => !!studyOf(memberId, courseId)
/** Also one that is gone for others: to its teacher, and to whoever has it. */
export function courseFor(viewer: Member | undefined, id: unknown) {
  const course = courseById(id)
  return course && (isOnShelf(course) || course.teacherId === viewer?.id || owns(viewer?.id, course.id)) ? course : undefined
}

const carts = state(() => new Map<number, Set<number>>())

/** The ids of the courses in a member's cart. */
export function cartOf(memberId: number) {
  if (!carts().has(memberId)) carts().set(memberId, new Set())
  return carts().get(memberId)!
}

/** The one way in which a course becomes somebody's. */
export function grantCourse(memberId: number, course: Course, by: Source = 'given') {
  const known = studyOf(memberId, course.id)
  if (known) return void known.by.add(by)
  studies().unshift({ member: memberId, course: course.id, since: daysAgo(0), by: new Set([by]) })
  cartOf(memberId).delete(course.id)
  course.sold++
}

/** Call it when whatever has brought the course is refunded. A member who also has it in another way keeps it. */
export function withdrawCourse(memberId: number, courseId: number, by: Source) {
  const study = studyOf(memberId, courseId)
  if (!study?.by.delete(by) || study.by.size) return
  drop(studies(), one => one === study)
  courseById(courseId)!.sold--
}

export const mayPlay = (memberId: number | undefined, course: Course, chapter: Chapter) =>
  memberId === course.teacherId || (chapter.status === 1 && (chapter.trial || owns(memberId, course.id)))

const keyOf = (memberId: number, chapterId: number) => `${memberId} ${chapterId}`

/** The furthest that a member has come in a chapter, from 0 to 1. */
const reached = state(() => {
  const seen = [...courseById(Sample.owned)!.chapters, courseById(Sample.practical)!.chapters[0]!]
  return new Map(seen.map(chapter => [keyOf(1, chapter.id), 1]))
})

/** Nobody has to sit through the closing titles. */
const AS_GOOD_AS_WHOLE = 0.95

export const reachedIn = (memberId: number, chapterId: number) => reached().get(keyOf(memberId, chapterId)) ?? 0

export function noteWatching(memberId: number, chapterId: number, share: number) {
  if (share > reachedIn(memberId, chapterId)) reached().set(keyOf(memberId, chapterId), share < AS_GOOD_AS_WHOLE ? share : 1)
}

/** The share of the course that is studied, in whole per cent. */
export function scheduleOf(memberId: number, course: Course) {
  const chapters = approvedChapters(course)
  const whole = chapters.reduce((sum, chapter) => sum + reachedIn(memberId, chapter.id), 0)
  return Math.floor((whole * 100) / (chapters.length || 1))
}

/** Who registered through whose invitation to a course; the newest first. */
export const invitees = state(() => [{ course: Sample.invited as number, inviter: 1, guest: 204, at: daysAgo(1.4) }])

/** For a registration; one that names no course with an invitation offer counts for nothing. */
export function countInvitee(courseId: string, inviterId: string, guest: number) {
  const course = courseById(courseId)
  if (course?.invitesNeeded) invitees().unshift({ course: course.id, inviter: Number(inviterId), guest, at: daysAgo(0) })
}
