import { projectType } from '@/core/text'
import { priceAt } from '@/features/counselling/publishing/discount'
import { ShelfState } from '@/features/counselling/offers/api'
import { same } from '@/platform/basics'
import { whenGone } from '../account/departures'
import { seedCourses } from './courseSeeds'
import { isOnShelf, type Shelved } from '../counselling/shelf'
import { daysAgo, nextId, state } from '../state'

export { COURSE_CLASSES, Sample } from './courseSeeds'

/** The catalogue's tabs: the kinds of course, and the offline courses last. Links name them by position. */
export const COURSE_CATEGORIES = [...[1, 2, 3, 5, 7, 4].map(id => ({ id, name: projectType(id) })), { id: 9, name: '线下课程' }]

export interface Chapter {
  id: number
  title: string
  /** The number that its teacher gave it. */
  sort: number
  /** The address of its video or sound. */
  media: string
  picture: string
  /** The review state: 1 is approved. */
  status: number
  /** Anybody may play it. */
  trial: boolean
}

/** Prices are in fen, times in Unix seconds. */
export interface Course extends Shelved {
  id: number
  /** A counsellor's id. */
  teacherId: number
  classId: number
  title: string
  /** One line, for cards. */
  summary: string
  introduction: string
  /** The cover, and the pictures of the introduction. */
  picture: string
  pictures: string[]
  /** The `project_type`. */
  kind: number
  tags: string[]
  /** In the catalogue's order. */
  chapters: Chapter[]
  /** Before any discount. 0 is free. */
  price: number
  sold: number
  views: number
  published: number
  trailer?: string
  materials?: { address: string; name: string }
  /** As `priceAt` reads it. */
  discount?: { kind: number; scale: number; starts?: number; ends?: number }
  /** A group has `hours` to fill; `ends` 0 offers it for good. */
  group?: { size: number; price: number; hours: number; ends: number }
  /** Friends can cut its price down to nothing. */
  bargain?: boolean
  /** So many registered friends earn it. */
  invitesNeeded?: number
  /** It has exams, homework and an advanced stage. */
  practical?: boolean
  insidersOnly?: boolean
}

/** Also what is off the shelf. */
export const allCourses = state(seedCourses)
/** What can be found and bought. */
export const courses = () => allCourses().filter(isOnShelf)
whenGone(({ id }) => {
  for (const course of allCourses()) if (course.teacherId === id) course.shelf = ShelfState.deleted
})

/** On sale for everybody, by teachers whom nobody signs in as: for seeding orders that are in none of their lists. */
export const townsfolksCourses = () =>
  courses().filter(({ teacherId, price, insidersOnly }) => teacherId > 100 && price && !insidersOnly)

export const courseById = (id: unknown) => allCourses().find(course => same(course.id, id))

export function addCourse(draft: Omit<Course, 'id' | 'chapters' | 'sold' | 'views' | 'published'>) {
  const course: Course = { ...draft, id: nextId(), chapters: [], sold: 0, views: 0, published: daysAgo(0) }
  allCourses().push(course)
  return course
}

/** The catalogue's order: the newest first. */
export const newestCourses = () => [...courses()].sort((a, b) => b.published - a.published)

/** Adds a chapter, approved at once, or with an `id` changes one; either way it takes the place of its number. */
export function putChapter(course: Course, draft: Pick<Chapter, 'title' | 'sort' | 'media'> & Partial<Chapter>) {
  const { id = nextId(), ...given } = draft
  const others = course.chapters.filter(chapter => chapter.id !== id)
  const before = course.chapters.find(chapter => chapter.id === id)
  const chapter: Chapter = { id, picture: course.picture, status: 1, trial: false, ...before, ...given }
  course.chapters = [...others, chapter].sort((a, b) => a.sort - b.sort)
  return chapter
}

export const approvedChapters = (course: Course) => course.chapters.filter(chapter => chapter.status === 1)

const isRunning = ({ starts = 0, ends = 0 }) => starts <= daysAgo(0) && (!ends || ends > daysAgo(0))

export const discountOf = ({ discount }: Course) => (discount && isRunning(discount) ? discount : undefined)

/** What it costs now, whichever way the buyer came. */
export function priceOf(course: Course) {
  const discount = discountOf(course)
  return discount ? priceAt(course.price, discount) : course.price
}

/** Only while a group is cheaper than buying alone. */
export const groupOfferOf = (course: Course) =>
  course.group && isRunning(course.group) && course.group.price < priceOf(course) ? course.group : undefined
