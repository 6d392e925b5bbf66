/** Adverts that teachers buy for their courses: by time, by exposures or by clicks. */
import { same } from '@/platform/basics'
import { isShown } from '../account/blocks'
import { type Course, courseById } from '../courses/courses'
import { DAY, daysAgo, SEEDS_FROM, state } from '../state'

export const AREAS: Record<string, string> = { 1: 'Miravel首页', 2: '课程列表', 3: '推荐位' }

export interface AdvertKind {
  type: number
  title: string
  placeholder: string
  unit: string
  /** Of one unit, in fen. */
  price: number
}

const days: AdvertKind = { type: 1, title: '按展示天数', placeholder: '请输入展示天数', unit: '天', price: 1000 }
const exposures: AdvertKind = { type: 2, title: '按曝光次数', placeholder: '请输入曝光次数', unit: '次曝光', price: 2 }
const clicks: AdvertKind = { type: 3, title: '按点击次数', placeholder: '请输入点击次数', unit: '次点击', price: 20 }

/** The first of an area is the one that its form starts with. */
export const KINDS: Record<string, AdvertKind[]> = {
  1: [days, exposures, clicks],
  2: [{ ...days, price: 600 }, exposures, clicks],
  3: [{ ...days, title: '按份购买', placeholder: '请输入购买数量', unit: '份', price: 1500 }, clicks],
}
export const kindOf = (area: unknown, type: unknown) => KINDS[String(area)]?.find(kind => same(kind.type, type))

/** What its owner can still change. */
export interface AdvertText {
  course: Course
  info: string
  picture: string
}

export interface Advert extends AdvertText {
  id: number
  owner: number
  area: number
  type: number
  num: number
  fen: number
  /** Unix seconds. */
  paidAt: number
  state: 'waiting' | 'draft' | 'running'
  rejection?: string
  paused?: boolean
  exposures: number
  hits: number
  /** By time: the seconds that are left, counted from `since` while it runs. */
  left: number
  since: number
}

const FIRST = SEEDS_FROM.promotion + 500

/** An advert that is bought by days or by shares shows one day for each. */
export const newAdvert = (own: Omit<Advert, 'state' | 'exposures' | 'hits' | 'left' | 'since' | 'paidAt'>): Advert => ({
  ...own,
  paidAt: daysAgo(0),
  state: 'waiting',
  exposures: 0,
  hits: 0,
  left: own.num * DAY,
  since: 0,
})

/** The newest first. */
export const adverts = state((): Advert[] => {
  const seed = (index: number, course: number, area: number, type: number, num: number, own: Partial<Advert>): Advert => {
    const about = courseById(course)!
    const bought = { id: FIRST + index, owner: about.teacherId, area, type, num, fen: kindOf(area, type)!.price * num }
    const text = { course: about, info: `${about.summary}点开试听第一节。`, picture: about.picture }
    return { ...newAdvert({ ...bought, ...text }), paidAt: daysAgo(index + 1), ...own }
  }
  return [
    seed(0, 2, 1, 1, 7, { state: 'running', since: daysAgo(1), exposures: 1260, hits: 87 }),
    seed(1, 21, 2, 2, 5000, { state: 'running', exposures: 1830, hits: 64 }),
    seed(2, 21, 2, 3, 100, { state: 'running', paused: true, exposures: 940, hits: 31 }),
    seed(3, 2, 3, 1, 2, {}),
    seed(4, 21, 1, 1, 3, { state: 'draft', rejection: '宣传图与课程内容不符' }),
    seed(5, 2, 2, 3, 50, { state: 'running', exposures: 2210, hits: 50 }),
  ]
})

/** What is left of it: seconds, exposures or clicks. */
export function leftOf({ type, num, exposures, hits, left, since, paused }: Advert) {
  if (type === 2) return num - exposures
  if (type === 3) return num - hits
  return paused ? left : left - (daysAgo(0) - since)
}
export const hasEnded = (advert: Advert) => advert.state === 'running' && leftOf(advert) <= 0

/** While it is paused, its time stands still. */
export function pause(advert: Advert, paused: boolean) {
  if (!!advert.paused === paused) return
  if (paused) advert.left = leftOf(advert)
  Object.assign(advert, { paused, since: daysAgo(0) })
}

const isShowing = (advert: Advert) => advert.state === 'running' && !advert.paused && !hasEnded(advert)
export const showingIn = (area: number) =>
  adverts().filter(advert => advert.area === area && isShowing(advert) && isShown(advert.course.teacherId))
export const advertFor = (course: Course) => adverts().find(advert => advert.course === course && isShowing(advert))

const byId = (id: unknown) => adverts().find(advert => same(advert.id, id))

/** Counts the adverts among rows that somebody now sees. */
export function seen<Row extends { tuiguang?: unknown }>(rows: Row[]) {
  for (const { tuiguang } of rows) {
    const advert = byId(tuiguang)
    if (advert) advert.exposures++
  }
  return rows
}

/** Somebody has opened the course through it. */
export function clicked(id: unknown, course: Course) {
  const advert = byId(id)
  if (advert?.course === course && isShowing(advert)) advert.hits++
}
