/** Who may sit which exam, what they answered, and the certificates that came of it. */
import { PASS_MARK } from '@/features/courses/exams/questions'
import { courseById } from './courses'
import { type BankQuestion, type Exam, EXAMS, SampleExam } from './examSeeds'
import type { Member } from '../account/members'
import { daysAgo, nextId, state } from '../state'
import { owns, scheduleOf } from './studies'

export interface Sheet {
  id: number
  member: number
  exam: number
  score: number
  answers: { question: BankQuestion; given: string }[]
}

export const SEEDED_SHEET = 1

export const sheets = state((): Sheet[] => {
  const asked = EXAMS[0]!.bank.filter(({ id }) => [1, 2, 4, 5, 7].includes(id))
  const answers = asked.map((question, index) => ({ question, given: index === 1 ? 'A' : question.key }))
  return [
    { id: SEEDED_SHEET, member: 1, exam: SampleExam.passed, score: 80, answers },
    { id: SEEDED_SHEET + 1, member: 211, exam: SampleExam.locked, score: 90, answers: [] },
  ]
})

export const hasExams = (courseId: number) => EXAMS.some(exam => exam.courseId === courseId)
/** Those of the member's courses. */
export const examsOf = (member: Member) => EXAMS.filter(exam => owns(member.id, exam.courseId))
export const studiedFor = (member: Member, exam: Exam) => scheduleOf(member.id, courseById(exam.courseId)!)
export const isOpenTo = (member: Member, exam: Exam) => studiedFor(member, exam) >= 100

export const bestScore = (member: Member, exam: Exam) =>
  Math.max(0, ...sheets().flatMap(sheet => (sheet.member === member.id && sheet.exam === exam.id ? sheet.score : [])))

export interface Certificate {
  id: number
  title: string
  earned: boolean
}

export const TOTAL_CERTIFICATE = 51

/** One for each exam, and last the total one, which takes them all. Once drawn, a further course doesn't take it away. */
export function certificatesOf(member: Member): Certificate[] {
  const single = examsOf(member).map(exam => ({ id: exam.id, title: exam.title, earned: bestScore(member, exam) >= PASS_MARK }))
  const earned = single.every(one => one.earned) || !!issueOf(member, TOTAL_CERTIFICATE)
  const total = { id: TOTAL_CERTIFICATE, title: '心理师实操全部考试', earned }
  return single.length ? [...single, total] : []
}

interface Issued {
  /** The number that is printed on it. */
  number: number
  member: number
  certificate: number
  title: string
  holder: string
  at: number
  file: string
}
/** The pictures that were drawn. Each bears a name, so its `file` can't be guessed. */
export const issued = state<Issued[]>(() => [])

const issueOf = (member: Member, id: number) => issued().find(one => one.member === member.id && one.certificate === id)

/** Empty until it is drawn. */
export function pictureOf(member: Member, id: number) {
  const file = issueOf(member, id)?.file
  return file ? `/local/certificates/${file}` : ''
}

/** Drawn again, it takes the member's present name and keeps its day. Gives the picture; nothing where it isn't earned. */
export function issue(member: Member, id: number) {
  const certificate = certificatesOf(member).find(one => one.id === id && one.earned)
  if (!certificate) return undefined
  const drawn = { holder: member.name || member.nickname, file: `${crypto.randomUUID()}.svg` }
  const before = issueOf(member, id)
  if (before) Object.assign(before, drawn)
  else issued().push({ number: nextId(), member: member.id, certificate: id, title: certificate.title, at: daysAgo(0), ...drawn })
  return pictureOf(member, id)
}
