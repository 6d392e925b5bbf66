import { computed, reactive, ref } from 'vue'
import { isOk, listOf, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { rate, ratingOf, type Scores } from './api'

export const SCORES: [name: keyof Scores, label: string][] = [
  ['zbf_score', '主办方评分'],
  ['js_score', '讲师评分'],
  ['zj_score', '助教评分'],
]

/** The rating of one enrolment: the stars are given once, comments can follow. */
export function useRating(id: Numeric, type: Numeric) {
  const form = reactive({ zbf_score: 0, js_score: 0, zj_score: 0, is_have: 0, comment: '' })
  const rated = ref(false)

  /** Reads the rating. `code` 0 with a record is no refusal: the enrolment only isn't rated yet. */
  async function ask() {
    const answer = await ratingOf({ id, type })
    rated.value = isOk(answer)
    return answer.data && same(answer.code, 0) ? Object.assign(answer, { code: 1 }) : answer
  }
  const comments = useLoading(ask, ({ data }) => {
    for (const [name] of SCORES) form[name] = Number(data?.[name]) || 0
    form.is_have = Number(data?.is_have) ? 1 : 0
    return listOf(data?.comment)
  })
  usePage().onLoad(comments.again)

  const submit = oneAtATime(async () => {
    const said = form.comment.trim()
    const complete = rated.value
      ? passes([said, '请输入内容'])
      : passes([SCORES.every(([name]) => form[name] > 0), '您的评价对我们至关重要，请花几秒钟完成星级评价'])
    if (!complete || !succeeded(await withLoading('', rate({ id, type, sn: '', ...form })))) return
    if (said) comments.value = [...(comments.value ?? []), said]
    form.comment = ''
    rated.value = true
    void toast('评价成功')
  })

  const prompt = computed(() =>
    comments.value?.length
      ? '您认为课程有哪些方面可以改进？例如教学方法、资源使用、考核方式等。'
      : '您认为课程内容是否符合您的学习需求？是否有需要补充、删减或调整的部分？',
  )

  return reactive({ form, rated, comments, prompt, submit })
}
