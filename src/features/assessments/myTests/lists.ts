import { ref } from 'vue'
import { succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useTabbedPaging } from '@/core/paging'
import { oneAtATime } from '@/core/taps'
import { openPreview, openReport, openTest } from '@/features/assessments/evaluations/evaluation'
import { completeReading, refundReading } from '@/features/assessments/readingOrders/api'
import { agreesToFinish } from '@/features/assessments/readingOrders/finishing'
import { openChat } from '@/features/kit/sending/openChat'
import { toGroup } from '@/features/kit/sending/targets'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { finishedTests, type MyEvaluationEntry, unfinishedTests } from './api'

const TABS = [
  { name: '已完成', ask: finishedTests },
  { name: '未完成', ask: unfinishedTests },
]
const FAREWELL = '您的专属咨询师带着温度的心灵答案正在靠近您，若暂时改变心意，终究遗憾未能与真实的自己温柔相拥。'

export const isReading = (row: MyEvaluationEntry) => Number(row.order_id) > 0

export function openFinished(row: MyEvaluationEntry) {
  const { appraisal_id: id, id: submit_id, order_id } = row
  if (isReading(row)) return pages.open('/pages/Myevaluation/tl_order_detail', { order_id })
  return same(row.is_active, 1) ? openReport({ id, submit_id }) : openPreview(id)
}

export const goOnWith = (row: MyEvaluationEntry) =>
  isReading(row) ? openChat(toGroup(row.group_id ?? ''), { isTarot: 1 }) : openTest(row.appraisal_id, { sn: row.sn })

export function useMyTests(first: Numeric | undefined) {
  /** Said before a reading is cancelled. */
  const farewell = ref(FAREWELL)
  const tabs = useTabbedPaging(
    TABS,
    async (tab, paging) => {
      const answer = await tab.ask(paging)
      farewell.value = answer.text || farewell.value
      return answer
    },
    { first, num: 20 },
  )

  const endReading = (request: typeof refundReading) =>
    oneAtATime(async ({ order_id, group_id = '' }: MyEvaluationEntry) => {
      const answer = await withLoading('', request({ order_id, group_id }))
      if (succeeded(answer)) void toast(answer.msg)
      await tabs.list.refresh()
    })

  const complete = endReading(completeReading)
  const finish = async (row: MyEvaluationEntry) => (await agreesToFinish()) && complete(row)

  return { tabs, farewell, finish, cancel: endReading(refundReading) }
}
