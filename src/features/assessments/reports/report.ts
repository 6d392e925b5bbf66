import { ref } from 'vue'
import { isOk, listOf, quietly } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { chatOrigin } from '@/features/assessments/evaluations/invitation'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { fileAt, openDocument } from '@/platform/media'
import { usePage } from '@/platform/pages'
import { givenIn } from '@/platform/routes'
import { evaluationResult, recommendedCounsellors } from './api'

const WITH_REMARK = 2
const FROM_ORDER = 9

export function useReport() {
  const page = usePage<'/pages/Personalreport/index'>()
  const query = givenIn(page.query)
  const { id = '', member_id = 0, submit_id = 0, from_member_id = 0, istype } = query

  /** A reply that holds a report is shown, whatever its code. */
  async function ask() {
    const answer = await evaluationResult({ appraisal_id: id, member_id, submit_id, from_member_id })
    if (!answer.response_data?.title) return answer
    if (same(answer.code, WITH_REMARK)) void toast(answer.msg)
    return { code: 1, response_data: answer.response_data }
  }

  const report = useLoading(ask, answer => answer.response_data)
  const isOwn = !Number(member_id) && !chatOrigin(query).cepin
  const counsellors = useLoading(
    () => recommendedCounsellors({ id, member_id }),
    answer => (isOwn ? listOf(answer.response_data) : []),
  )
  const isCounsellor = ref(false)

  page.onLoad(() => Promise.all([counsellors.again(), report.again()]))
  void quietly(counsellorCheck()).then(answer => (isCounsellor.value = !!answer && isOk(answer)))

  return { report, counsellors, isCounsellor, fromOrder: same(istype, FROM_ORDER) }
}

export const openFullReport = oneAtATime(async (address: string) => {
  const file = await withLoading('文件加载中', quietly(fileAt(address)))
  if (!file) return toast('下载失败')
  await openDocument(file).catch(() => toast('没有找到可打开的应用'))
})
