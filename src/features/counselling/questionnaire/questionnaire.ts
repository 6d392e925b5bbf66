import { ref } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { oneAtATime, singleTap } from '@/core/taps'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import * as api from './api'

const MOST_TYPES = 5
const ANALYSING = 1000

/** The server chooses each question from the answers so far. There is no way back to an earlier one. */
export function useQuestionnaire() {
  const page = usePage()
  const types = useLoading(api.problemTypes, ({ data }) => listOf(data).slice(0, MOST_TYPES))
  const question = ref<api.ProblemQuestion>()
  const asked = ref(0)
  let complete = false

  const onSkipShow = () => pages.replace('/pages/Questionnaire/Listening/Listening')
  page.onLoad(types.again)
  page.onBarButton(onSkipShow)
  page.onBack(() => true)

  const send = oneAtATime(async (type_id: Numeric, chosen?: api.ProblemAnswer) => {
    if (complete) return
    for (const option of listOf(question.value?.answer)) option.selects = Number(option === chosen)
    const answer = await api.nextQuestion({ type_id, answer_id: chosen?.answer_id ?? 0, sowhat: question.value?.sowhat ?? '' })
    if (same(answer.code, api.COMPLETE)) {
      complete = true
      void toast('分析中', { icon: 'success', mask: true, ms: ANALYSING })
      return void page.later(ANALYSING, onSkipShow)
    }
    if (!succeeded(answer)) return
    if (!answer.data?.problem_title) return toast(UNREADABLE)
    question.value = answer.data
    asked.value++
  })

  return { types, question, asked, choose: singleTap(send) }
}
