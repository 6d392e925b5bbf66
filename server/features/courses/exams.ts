import * as api from '@/features/courses/exams/api'
import { PASS_MARK } from '@/features/courses/exams/questions'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import {
  bestScore,
  certificatesOf,
  examsOf,
  isOpenTo,
  issue,
  pictureOf,
  SEEDED_SHEET,
  sheets,
  studiedFor,
  TOTAL_CERTIFICATE,
} from '@server/world/courses/exams'
import { type BankQuestion, type Exam, EXAMS, SampleExam } from '@server/world/courses/examSeeds'
import { nextId } from '@server/world/state'

const { single, multiple, trueOrFalse } = api.GuideQuestionKind
/** How many questions of each kind a paper has. */
const DRAWN = { [single]: 2, [multiple]: 2, [trueOrFalse]: 1 }
const PAPER_SIZE = Object.values(DRAWN).reduce((sum, count) => sum + count)
const FULL_MARKS = 100
const NO_EXAM = refuse('考试不存在')

const freshQuestion = ({ id, kind, title, options }: BankQuestion): api.GuideQuestion => ({
  id,
  title,
  toptype: kind,
  answers: options.map((text, index) => ({ aid: 'ABCD'[index]!, title: text })),
  myass: '',
})

function draw({ bank }: Exam) {
  const shuffled = bank.map(question => ({ question, lot: Math.random() })).sort((a, b) => a.lot - b.lot)
  const ofKind = (kind: string) => shuffled.flatMap(({ question }) => (same(question.kind, kind) ? freshQuestion(question) : []))
  return Object.entries(DRAWN).flatMap(([kind, count]) => ofKind(kind).slice(0, count))
}

examples({
  '/pages/course/answer/index': { query: { guide_id: SampleExam.oneMinute, is_lock: 1 } },
  '/pages/course/answer/an-d': { query: { guide_id: SampleExam.passed, duration: 30, data: draw(EXAMS[0]!) } },
  '/pages/course/answer/jump/jump': { query: { zong: 80, guide_id: SampleExam.passed, record_id: SEEDED_SHEET } },
})

const examOf = (member: Member, id: string) => examsOf(member).find(exam => same(exam.id, id))

forMembers(api.examList, (fields, member) => {
  const rows = examsOf(member).map((exam): api.GuideExam => ({
    guide_id: exam.id,
    key1: exam.label,
    title: exam.title,
    schedule: studiedFor(member, exam),
    is_lock: Number(isOpenTo(member, exam)),
    score: bestScore(member, exam),
    is_papers: Number(!!pictureOf(member, exam.id)),
  }))
  return {
    ...paged(rows, fields),
    qualified: Number(certificatesOf(member).some(({ id, earned }) => id === TOTAL_CERTIFICATE && earned)),
    certificate: Number(!!pictureOf(member, TOTAL_CERTIFICATE)),
    zongtitle: '通过全部章节考试，即可获得总证书',
  }
})

// A locked exam tells its facts, but not its questions.
forMembers(api.examPaper, ({ guide_id }, member) => {
  const exam = examOf(member, guide_id)
  if (!exam) return NO_EXAM
  return {
    data: {
      guide_id: exam.id,
      duration: exam.minutes,
      questions: isOpenTo(member, exam) ? draw(exam) : [],
      totalNum: PAPER_SIZE,
      danNum: DRAWN[single],
      duoNum: DRAWN[multiple],
      totalscore: FULL_MARKS,
      t1: `1. ${PASS_MARK}分及格，多选题全部选对才得分。`,
      t2: '2. 中途退出会保留答案，计时不会停止。',
      t3: '3. 可以重复考试，按最高分记录成绩。',
    },
  }
})

forMembers(api.handInPaper, ({ guide_id, testpaper }, member) => {
  const exam = examOf(member, guide_id)
  if (!exam) return NO_EXAM
  if (!isOpenTo(member, exam)) return refuse('请先学习课程,课程还未解锁')
  // A question counts once, however often it is sent.
  const sent = new Map(
    Object.values(readJson<(api.GuideQuestion | null)[]>(testpaper) ?? []).map(one => [Number(one?.id), one?.myass]),
  )
  const answers = [...sent].slice(0, PAPER_SIZE).flatMap(([id, given]) => {
    const question = exam.bank.find(one => one.id === id)
    return question ? { question, given: String(given ?? '') } : []
  })
  const score = (answers.filter(({ question, given }) => given === question.key).length * FULL_MARKS) / PAPER_SIZE
  const id = nextId()
  sheets().push({ id, member: member.id, exam: exam.id, score, answers })
  return { score, record_id: id }
})

forMembers(api.answerSheet, ({ record_id }, member) => {
  const sheet = sheets().find(one => same(one.id, record_id) && one.member === member.id)
  if (!sheet) return refuse('答题记录不存在')
  const testper = sheet.answers.map(({ question, given }) => ({
    ...freshQuestion(question),
    myass: given,
    zheng: question.key,
    ...(question.kind === trueOrFalse && { type: 1, answer: question.key }),
  }))
  return { data: { testper } }
})

const isIssued = (member: Member, id: number) => pictureOf(member, id) || issue(member, id)

forMembers(api.examCertificate, ({ guide_id }, member) => (isIssued(member, Number(guide_id)) ? {} : refuse('请先通过考试')))
forMembers(api.totalCertificate, (_, member) => (isIssued(member, TOTAL_CERTIFICATE) ? {} : refuse('请先完成章节考试')))
