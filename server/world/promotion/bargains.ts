/** Bargains: a member has a course for nothing once enough friends have each cut its price. */
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { refreshScreensOf } from '../../messaging/pushes'
import { type Member, memberById } from '../account/members'
import { tellMember } from '../chat/notices'
import { type Course, courseById } from '../courses/courses'
import { grantCourse, owns } from '../courses/studies'
import { daysAgo, nextId, SEEDS_FROM, state } from '../state'
import { referrerOf } from './referrals'

const CUTS_NEEDED = 3
const DAYS = 2

export interface Bargain {
  id: number
  owner: number
  course: Course
  /** Unix seconds, as in the cuts. */
  expires: number
  /** The newest first. */
  cuts: { by: number; at: number }[]
}

const FIRST = SEEDS_FROM.promotion + 300

/** The newest first. */
export const bargains = state((): Bargain[] => [
  { id: FIRST, owner: 1, course: courseById(36)!, expires: daysAgo(-1.2), cuts: [{ by: 201, at: daysAgo(0.3) }] },
  { id: FIRST + 1, owner: 1, course: courseById(38)!, expires: daysAgo(3), cuts: [{ by: 203, at: daysAgo(4) }] },
])

export const bargainOf = (owner: unknown, course?: Course) =>
  bargains().find(one => one.course === course && same(one.owner, owner))

export const isWon = ({ cuts }: Bargain) => cuts.length >= CUTS_NEEDED
/** Also once its owner has bought the course. */
export const isOver = (bargain: Bargain) =>
  !isWon(bargain) && (bargain.expires <= daysAgo(0) || owns(bargain.owner, bargain.course.id))

export function startBargain(owner: Member, course: Course) {
  bargains().unshift({ id: nextId(), owner: owner.id, course, expires: daysAgo(-DAYS), cuts: [] })
}

export const sharesCut = ({ cuts }: Bargain) => cuts.length / CUTS_NEEDED

/** Somebody whom the owner has brought since it began; ids rise with time. */
export const isNewcomer = ({ id, owner }: Bargain, helper: Member) => helper.id > id && referrerOf(helper)?.id === owner

/** With the last cut that is needed, the owner gets the course. */
export function cut(bargain: Bargain, helper: Member) {
  const { owner, course, cuts } = bargain
  for (const { by } of cuts) refreshScreensOf(by)
  cuts.unshift({ by: helper.id, at: daysAgo(0) })
  if (isWon(bargain)) grantCourse(owner, course)
  const news = isWon(bargain)
    ? `砍价成功，课程《${course.title}》已归您所有。`
    : `${helper.nickname}帮您砍了一刀：《${course.title}》。`
  tellMember(
    memberById(owner)!.id,
    { title: '砍价进度', text: news },
    routeText('/pages/min/poster/Bargain-price/Bargain-price', { open_id: course.id }),
  )
}
