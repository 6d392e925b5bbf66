import * as api from '@/features/counselling/questionnaire/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { serviceRow } from '@server/world/counselling/counsellorRows'
import { type Counsellor, counsellors, memberOf, SERVICE_CLASSES, servicesOf } from '@server/world/counselling/counsellors'
import { questionnaireAnswers } from '@server/world/counselling/questionnaires'

/** The first two decide the recommendation: an answer's id is that of a class of service, and of a sex. */
const QUESTIONS: [string, string[]][] = [
  ['最近最困扰你的是哪一方面？', SERVICE_CLASSES.map(({ title }) => title)],
  ['你希望咨询师是？', ['男性', '女性', '都可以']],
  ['这样的状态持续多久了？', ['不到一周', '一个月以内', '半年以内', '半年以上']],
  ['它对你的生活影响有多大？', ['几乎没有', '有一些，还能应付', '已经影响到睡眠或工作']],
  ['你以前做过心理咨询吗？', ['没有', '做过一两次', '做过一段时间']],
  ['你最想从咨询中得到什么？', ['有人听我说', '具体的办法', '更了解自己']],
]

const TYPES = [
  { type_id: 1, type_title: '1分钟', questions: 2 },
  { type_id: 2, type_title: '2分钟', questions: 4 },
  { type_id: 3, type_title: '3分钟', questions: 6 },
]

forMembers(api.problemTypes, () => ({ data: TYPES.map(({ type_id, type_title }) => ({ type_id, type_title })) }))

// `sowhat` is the number of the question that is answered, and empty at the start.
forMembers(api.nextQuestion, ({ type_id, answer_id, sowhat }, member) => {
  const type = TYPES.find(one => same(one.type_id, type_id))
  if (!type) return refuse('问卷不存在')
  const answered = Number(sowhat)
  if (sowhat) {
    if (!QUESTIONS[answered - 1]?.[1][Number(answer_id) - 1]) return refuse('请选择一个答案')
    const answers = questionnaireAnswers().get(member.id) ?? []
    answers[answered - 1] = Number(answer_id)
    questionnaireAnswers().set(member.id, answers)
  }
  if (answered >= type.questions) return { code: api.COMPLETE, msg: '问卷已完成' }
  const [problem_title, options] = QUESTIONS[answered]!
  const answer = options.map((answer_title, index) => ({ answer_id: index + 1, answer_title, selects: 0 }))
  return { data: { type_id, problem_title, sowhat: String(answered + 1), answer } }
})

forMembers(api.recommendedServices, ({ num }, member) => {
  const [classId, sex] = questionnaireAnswers().get(member.id) ?? []
  const fit = (one: Counsellor) =>
    4 * Number(one.classId === classId) + 2 * Number(memberOf(one).sex === sex) + Number(memberOf(one).city_id === member.city_id)
  const best = counsellors()
    .filter(({ id }) => id !== member.id)
    .sort((a, b) => fit(b) - fit(a))
  return {
    data: best
      .flatMap(({ id }) => servicesOf(id).slice(0, 1))
      .slice(0, Number(num) || 6)
      .map(serviceRow),
  }
})
