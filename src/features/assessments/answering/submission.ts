import { ref } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { type Loading, useLoading } from '@/core/loading'
import { currentMember } from '@/core/session'
import { forgetAnswers, keepAnswers } from '@/core/unsaved'
import { costs, PREVIEW, REPORT } from '@/features/assessments/evaluations/evaluation'
import { chatOrigin } from '@/features/assessments/evaluations/invitation'
import { useTestCards } from '@/features/assessments/groupTests/sending'
import { ShareKind } from '@/features/kit/sending/cards'
import { toMember } from '@/features/kit/sending/targets'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { givenIn, routeText } from '@/platform/routes'
import { questionList, submitAnswers, type Submitted } from './api'
import type { Question } from './questions'

export const HANDED_IN = '答题完成，已交卷！'
const AFTER_SUCCESS_MS = 800
const AFTER_REFUSAL_MS = 1000

const LEAVING = '还没有交卷。离开后，已选的答案会为您保留。'
const paperOf = (id: Numeric) => `test_${id}`
export const forgetTest = (id: Numeric) => forgetAnswers(paperOf(id))

export function useQuestions(id: Numeric) {
  const questions: Loading<Question[]> = useLoading(
    () => questionList({ id }),
    ({ response_data: record }) => record?.lists && resume(listOf(record.lists)),
  )
  const resume = keepAnswers(paperOf(id), 'useranswer', () => questions.value ?? [], LEAVING)
  usePage().onLoad(questions.again)
  return questions
}

/** Hands a test in, once, and leads on to where the test came from or to its result. */
export function useSubmission() {
  const page = usePage()
  const query = givenIn(page.query)
  const { id = '', member_id: inviter = 0, istype = 0, sn = '', is_pay } = query
  const origin = chatOrigin(query)
  const cards = useTestCards()

  /** True once the answers are on their way. If they never reach the server, they can be sent again. */
  const locked = ref(false)
  /** The accepted submission of which the inviter is to be told. */
  let forInviter: Answer<Submitted> | undefined

  function tellInviter() {
    if (!forInviter) return
    const { appraisal: test, submit_id } = forInviter
    const report = { id: test?.id, member_id: currentMember()?.id, from_member_id: inviter, cepin: origin.cepin, submit_id }
    return cards.send(toMember(inviter), '已完成测评', {
      ...test,
      type: ShareKind.personalResult,
      pageUrl: routeText(REPORT, report),
    })
  }

  const replaceAfter = (ms: number, route: Route, query: object) =>
    page.later(ms, () => page.whenOnTop(() => pages.replace(route, query)))

  function leadOn(answer: Answer<Submitted>) {
    if (origin.cepin && !Number(origin.chat_appraisal_id)) {
      forInviter = answer
      return tellInviter()
    }
    void toast(HANDED_IN)
    if (costs(answer) && is_pay === '0') replaceAfter(AFTER_SUCCESS_MS, PREVIEW, { id, istype })
    else replaceAfter(AFTER_SUCCESS_MS, REPORT, { id, istype, submit_id: answer.submit_id })
  }

  function refused(reason: string) {
    locked.value = true
    void toast(reason)
    replaceAfter(AFTER_REFUSAL_MS, PREVIEW, { id })
  }

  async function handIn(questions: Question[]) {
    locked.value = true
    const submission = submitAnswers({ appraisal_id: id, content: JSON.stringify(questions), ...origin, istype, sn })
    const answer = await withLoading('', submission).finally(() => (locked.value = false))
    if (!succeeded(answer, { refused })) return
    locked.value = true
    forgetTest(id)
    await leadOn(answer)
  }

  return { id, locked, handIn, tellInviter }
}
