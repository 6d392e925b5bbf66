/** Who holds which grade and who is a Miravel member, until when, and the plans. */
import { same } from '@/platform/basics'
import { beforeAnswering } from '../../frame'
import { vipGrades } from '../money/buyers'
import { after, DAY, daysAgo, state } from '../state'

export const YEAR = 365

export interface Grade {
  id: number
  title: string
  /** In fen, as is `activation`: what the receiver of a gift pays. */
  yearPrice: number
  activation: number
}

/** It is only ever given, and brings no discount. */
const study: Grade = { id: 5, title: '畅学会员', yearPrice: 9900, activation: 990 }
const gold: Grade = { id: 1, title: '黄金会员', yearPrice: 19_800, activation: 0 }
const diamond: Grade = { id: 2, title: '钻石会员', yearPrice: 39_800, activation: 0 }

/** The lowest first. */
const GRADES = [study, gold, diamond]
export const SOLD_GRADES = [gold, diamond]

export const gradeById = (id: unknown) => GRADES.find(grade => same(grade.id, id))
export const soldGrade = (id: unknown) => SOLD_GRADES.find(grade => same(grade.id, id))
export const outranks = (one: Grade, other: Grade) => GRADES.indexOf(one) > GRADES.indexOf(other)

export interface Plan {
  id: number
  grade: Grade
  title: string
  days: number
  /** In fen. */
  price: number
  formerPrice: number
}

const TERMS = [
  { title: '一年', days: YEAR, share: 1 },
  { title: '三个月', days: 90, share: 0.3 },
  { title: '一个月', days: 30, share: 0.125 },
]

/** Of each grade the year comes first. */
export const PLANS = SOLD_GRADES.flatMap(grade =>
  TERMS.map(({ share, ...term }, index): Plan => {
    const inWholeYuan = (factor: number) => Math.round((grade.yearPrice * share * factor) / 100) * 100
    return { ...term, id: grade.id * 10 + index + 1, grade, price: inWholeYuan(1), formerPrice: inWholeYuan(1.25) }
  }),
)
export const planById = (id: unknown) => PLANS.find(plan => same(plan.id, id))

/** Unix seconds, by member. */
const vipEnds = state(
  () =>
    new Map([
      [2, daysAgo(-200)],
      [3, daysAgo(-240)],
    ]),
)

beforeAnswering(() => {
  for (const [memberId, end] of vipEnds()) if (end <= daysAgo(0)) vipGrades().delete(memberId)
})

export function heldGrade(memberId: number) {
  const grade = gradeById(vipGrades().get(memberId))
  return grade && { grade, end: vipEnds().get(memberId) ?? 0 }
}

/** The member holds a higher one. */
export function isBeneath(grade: Grade, memberId: number) {
  const held = heldGrade(memberId)
  return !!held && outranks(held.grade, grade)
}

/** The grade from today on, in place of whatever was held. */
export function startGrade(memberId: number, grade: Grade, days: number, from = daysAgo(0)) {
  vipEnds().set(memberId, after(from, days))
  vipGrades().set(memberId, grade.id)
}

/** Time that is left is added; that of a lower grade is converted by price. */
export function grantGrade(memberId: number, grade: Grade, days: number) {
  const held = heldGrade(memberId)
  const left = held ? (held.end - daysAgo(0)) * (held.grade.yearPrice / grade.yearPrice) : 0
  startGrade(memberId, grade, days, daysAgo(0) + left)
}

export const daysUntil = (end: number) => Math.ceil((end - daysAgo(0)) / DAY)

const miravelEnds = state(
  () =>
    new Map([
      [2, daysAgo(-210)],
      [3, daysAgo(-700)],
    ]),
)

export const isMiravel = (memberId: number) => (miravelEnds().get(memberId) ?? 0) > daysAgo(0)

/** Unix seconds; none for who isn't a member now. */
export const miravelEndOf = (memberId: number) => (isMiravel(memberId) ? miravelEnds().get(memberId) : undefined)

export const grantMiravel = (memberId: number, days: number) =>
  void miravelEnds().set(memberId, after(miravelEndOf(memberId) ?? daysAgo(0), days))
