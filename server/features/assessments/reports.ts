/** Questions, submissions and reports. */
import { formatTime } from '@/core/time'
import { questionList, submitAnswers } from '@/features/assessments/answering/api'
import type { Question } from '@/features/assessments/answering/questions'
import * as api from '@/features/assessments/reports/api'
import { same } from '@/platform/basics'
import { readJson, readRoute, routeText } from '@/platform/routes'
import { app, forMembers, Refusal, refuse } from '@server/frame'
import { records, type Stored } from '@server/messaging/records'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import { type Evaluation, evaluationById } from '@server/world/assessments/evaluations'
import {
  groupShareById,
  mayRead,
  pointsOf,
  type Submission,
  submissionById,
  submissions,
  submit,
  testGuests,
  testOf,
} from '@server/world/assessments/submissions'
import { answerTo, isPaidFor, waitingOrder } from '@server/world/assessments/testOrders'
import { counsellors, memberOf } from '@server/world/counselling/counsellors'
import { chargeOf } from './evaluations'
import { NO_TEST } from './testOrders'

const FROM_CHAT = '11'
const RECOMMENDED = 4

export const NOT_FOR_YOU = 2

export const withAnswers = (test: Evaluation, answers: string[] = []): Question[] =>
  test.questions.map((question, index) => ({ ...question, useranswer: answers[index] ?? '' }))

const REVIEW = {
  query: {
    list: JSON.stringify([
      {
        id: 1,
        title: '最近睡得好吗',
        option_json: [
          { o_p: 'A', o_n: '很好' },
          { o_p: 'B', o_n: '时好时坏' },
        ],
        useranswer: 'B',
      },
    ] satisfies Question[]),
  },
}

examples({
  '/pages/answer/components/appraisal/components/questionsList': REVIEW,
  '/pages/home/components/appraisal/components/questionsList': REVIEW,
  '/pages/answer/components/appraisal/components/datiyemian': { query: { id: 1 } },
  '/pages/Personalreport/index': { query: { id: 4 } },
})

/** The test, if the member may answer it now. */
export function openTo(member: Member, id: string) {
  const test = evaluationById(id)
  if (!test) return NO_TEST
  return test.sale === 'before' && !isPaidFor(member.id, test.id) ? refuse('请先购买该测评') : test
}

/** The chosen letter for each question. All else that the app sends back is ignored. */
export function lettersIn(content: string, test: Evaluation) {
  const given = Object.values(readJson<(Question | null)[]>(content) ?? [])
  return test.questions.map(question => {
    const letter = given.find(one => same(one?.id, question.id))?.useranswer
    return letter && pointsOf(question, letter) ? letter : ''
  })
}

forMembers(questionList, ({ id }, member) => {
  const test = openTo(member, id)
  return test instanceof Refusal ? test : { response_data: { lists: withAnswers(test) } }
})

function invitesTo(test: Evaluation, { content }: Stored) {
  if (content.type !== 'TIMCustomElem' || content.payload.data !== 'share') return false
  const { id, cepin } = readRoute(String(readJson<{ pageUrl?: string }>(content.payload.extension)?.pageUrl)).query
  return same(id, test.id) && cepin === FROM_CHAT
}

/**
 * Whose invitation was opened last, provided that its card stands in their chat with the member: anybody can put their
 * own id into a link and pass it round.
 */
function inviterOf(member: Member, test: Evaluation) {
  const [latest] = testGuests()
    .filter(guest => guest.guestId === member.id && guest.testId === test.id && guest.lastOpened)
    .sort((a, b) => b.lastOpened! - a.lastOpened!)
  const isCard = (said: Stored) =>
    said.kind === 'C2C' && same(said.from, latest?.inviterId) && same(said.to, member.id) && invitesTo(test, said)
  return records().messages.some(isCard) ? latest?.inviterId : undefined
}

/** Whom an answer from a chat goes to: the group that the test was shared into, else the inviter. */
function addressee(member: Member, test: Evaluation, shareId: string) {
  if (!Number(shareId)) return { inviterId: inviterOf(member, test) }
  const share = groupShareById(shareId)
  const belongs = share?.testId === test.id && records().groups.get(share.groupID)?.members.has(String(member.id))
  return belongs ? { shareId: share.id } : {}
}

function accepted(submission: Submission) {
  const test = testOf(submission)
  const appraisal = { id: test.id, title: test.title, thumb: test.picture }
  return { submit_id: submission.id, is_charge: chargeOf(test), appraisal }
}

forMembers(submitAnswers, ({ appraisal_id, content, cepin, chat_appraisal_id, sn }, member) => {
  const test = openTo(member, appraisal_id)
  if (test instanceof Refusal) {
    // Who tries again after a lost reply has used up their order, and mustn't be told to buy.
    const earlier = submissionById(answerTo(member.id, sn))
    return earlier && same(earlier.testId, appraisal_id) ? accepted(earlier) : test
  }
  const answers = lettersIn(content, test)
  if (answers.includes('')) return refuse('请答完所有题目')
  const submission = submit(member, test, { answers, ...(cepin === FROM_CHAT && addressee(member, test, chat_appraisal_id)) })
  const order = waitingOrder(member.id, test.id)
  if (order) order.detail.answeredBy = submission.id
  return accepted(submission)
})

const LEVELS = ['较低', '中等', '较高']
const ADVICE = {
  trouble: [
    '它暂时没有怎么打扰你的生活，继续保持让你舒服的节奏就好。',
    '它有时会占用你的精力。试着记下它出现的时刻，并每天留十分钟给自己。',
    '这段时间你大概很不容易。不必一个人扛着，可以找信任的人或咨询师聊一聊。',
  ],
  welcome: [
    '这没有好坏之分。如果想多了解这一面，可以从一件小事试起。',
    '你会看情形调整自己。留意一下，哪些时候你最自在。',
    '这是你很鲜明的一面。善用它，也记得给自己留出休息的余地。',
  ],
}

/** Puts a score into words, by its place between the lowest and the highest that the answered questions allow. */
export function analysisOf(submission: Submission) {
  const { questions, measures, welcome } = testOf(submission)
  const answered = questions.filter((_, index) => submission.answers[index])
  const span = answered.reduce((sum, { option_json = [] }) => sum + option_json.length - 1, 0)
  const level = Math.min(LEVELS.length - 1, Math.floor(((submission.score - answered.length) / span) * LEVELS.length))
  return `从你的回答来看，${measures}处于${LEVELS[level]}水平。${ADVICE[welcome ? 'welcome' : 'trouble'][level]}`
}

export const finishedAt = ({ at }: { at: number }) => formatTime(at, 'YYYY-MM-DD HH:MM')

function reportOf(submission: Submission, reader: Member): api.EvaluationResult {
  const test = testOf(submission)
  const author = memberById(submission.memberId)!
  const document = `/files/reports/${submission.documentName}`
  const leadsOn = test.forCounselling && reader === author
  return {
    member_thumb: author.head_img,
    member_name: author.nickname,
    created_time: finishedAt(submission),
    title: test.title,
    score: submission.score,
    qingan: Number(!!test.forCounselling),
    zanalysis: analysisOf(submission),
    analysis: [banner(test.id + 2, '分数只是此刻的你', '它不是诊断，也会慢慢改变')],
    analysis_meixin: test.hasDocument ? { report_url_local: document } : '',
    gfgf: leadsOn ? [{ src: banner(8, '请咨询师为你解读', '下单后，咨询师能看到这份报告') }] : [],
    pages: leadsOn ? routeText('/pages/min/ConsultationDiscounts/ConsultationDiscounts', { qingan_id: submission.id }) : '',
    doc: document,
    question: withAnswers(test, submission.answers),
  }
}

forMembers(api.evaluationResult, ({ appraisal_id, member_id, submit_id }, reader) => {
  const submission = submissions().find(
    one =>
      same(one.testId, appraisal_id) &&
      one.memberId === (Number(member_id) || reader.id) &&
      (!Number(submit_id) || same(one.id, submit_id)) &&
      mayRead(reader, one),
  )
  return submission ? { response_data: reportOf(submission, reader) } : refuse('暂无可查看的测评报告', NOT_FOR_YOU)
})

forMembers(api.recommendedCounsellors, (_, member) => ({
  response_data: counsellors()
    .filter(({ id }) => id !== member.id)
    .slice(0, RECOMMENDED)
    .map(memberOf)
    .map(({ id, head_img, nickname }) => ({ id, head_img, nickname })),
}))

/** Rich text, which every word processor opens. */
const richText = (lines: string[]) =>
  `{\\rtf1\\ansi ${lines.map(line => line.replace(/[^\w ]/g, letter => `\\u${(letter.charCodeAt(0) << 16) >> 16}?`)).join('\\par ')}}`

app.get('/files/reports/:name', context => {
  const submission = submissions().find(one => one.documentName === context.req.param('name'))
  if (!submission) return context.notFound()
  const lines = [testOf(submission).title, finishedAt(submission), `总得分：${submission.score}`, analysisOf(submission)]
  return context.body(richText(lines), 200, { 'content-type': 'application/msword' })
})
