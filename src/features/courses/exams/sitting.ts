import { computed, reactive, ref } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { forgetAnswers, keepAnswers } from '@/core/unsaved'
import { same } from '@/platform/basics'
import { report } from '@/platform/faults'
import { toast, withdrawQuestion, withLoading } from '@/platform/feedback'
import { loginStorage } from '@/platform/login'
import { pages, usePage } from '@/platform/pages'
import { type GuidePaper, type GuideQuestion, handInPaper } from './api'

const ANSWERING = '/pages/course/answer/an-d'
const REVIEW = 9
const AFTER_TIME_UP_MS = 1200
const BEFORE_RESULT_MS = 600

export const startExam = (paper: GuidePaper, guide_id: Numeric | undefined, go = pages.open) =>
  go(ANSWERING, { guide_id, duration: Number(paper.duration) }, { note: { data: paper.questions } })

export const reviewSheet = (sheet: GuideQuestion[]) => pages.open(ANSWERING, { type: REVIEW }, { note: { data: sheet } })

const LEAVING = '还没有交卷。离开后答案会保留，计时不会停止。'

/** A paper that was left is taken up again: its answers are there, and its clock has gone on. The server would draw another. */
function takeUp(paper: string, questions: GuideQuestion[], seconds: number) {
  const key = `sitting_${paper}`
  const earlierAnswers = keepAnswers(paper, 'myass', () => questions, LEAVING)
  const left = loginStorage.get<{ questions: GuideQuestion[]; ends: number }>(key)
  const begun = left && earlierAnswers(left.questions.map(question => ({ ...question })))
  let ends = Date.now() + seconds * 1000
  if (begun?.some(({ myass }) => myass)) {
    questions.splice(0, questions.length, ...begun)
    ends = left!.ends
  } else loginStorage.set(key, { questions: questions.map(question => ({ ...question })), ends })
  return {
    secondsLeft: Math.max(1, Math.ceil((ends - Date.now()) / 1000)),
    forget() {
      forgetAnswers(paper)
      loginStorage.remove(key)
    },
  }
}

/** The answering page's paper, from its opening to the result. */
export function useSitting() {
  const page = usePage<'/pages/course/answer/an-d'>()
  const { guide_id, duration, type } = page.query
  const given = page.handed('data')
  const readable = Array.isArray(given) && given.every(question => question && typeof question === 'object')
  const questions = reactive(readable ? listOf<GuideQuestion>(given).map(question => ({ ...question })) : [])
  const seconds = 60 * Number(duration) || 0
  const isReview = same(type, REVIEW)
  const sitting = isReview ? undefined : takeUp(`exam_${guide_id}`, questions, seconds)
  const result = ref<{ record_id?: Numeric; score?: Numeric }>()
  const accepted = computed(() => !!result.value)

  // The clock may hand the paper in under another page, such as a call: that one must not be replaced.
  function showResult() {
    if (!result.value || !page.isOnTop()) return
    const { record_id, score: zong } = result.value
    pages.replace('/pages/course/answer/jump/jump', { guide_id, record_id }, { note: { zong } })
  }
  page.onShow(showResult)

  const submit = oneAtATime(async () => {
    if (accepted.value) return
    const answer = await withLoading('提交中', handInPaper({ testpaper: JSON.stringify(questions), guide_id, ytime: seconds }))
    if (!succeeded(answer)) return
    result.value = answer
    sitting?.forget()
    void toast('提交成功', { icon: 'success' })
    page.later(BEFORE_RESULT_MS, showResult)
  })

  function timeIsUp() {
    if (accepted.value) return
    // An open question whether to hand the paper in goes: the clock has decided it.
    if (page.isOnTop()) withdrawQuestion()
    void toast('答题时间已到，正在提交', { ms: 1800 })
    page.later(AFTER_TIME_UP_MS, () => submit().catch(report))
  }

  return { readable, questions, isReview, seconds, secondsLeft: sitting?.secondsLeft, accepted, submit, timeIsUp }
}
