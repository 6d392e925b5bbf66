import { computed, ref } from 'vue'
import { succeeded } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { usePaging } from '@/core/paging'
import { throttle } from '@/core/taps'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { examList, examPaper, type ExamTotals, type GuideExam } from './api'
import { openCertificates, useCertifying } from './certifying'
import { startExam } from './sitting'

export type ExamAction = 'start' | 'instructions' | 'certify' | 'certificates'

export function useExamList() {
  const page = usePage()
  const certify = useCertifying()
  const totals = ref<Partial<ExamTotals>>({})
  const list = usePaging(examList, {
    rows(answer) {
      totals.value = answer
      return answer.data
    },
  })
  keepCurrent(list.again)

  async function start({ guide_id, is_lock }: GuideExam) {
    if (same(is_lock, 0)) return toast('请先学习课程,课程还未解锁')
    const answer = await withLoading('', examPaper({ guide_id }))
    if (succeeded(answer) && answer.data && page.isOnTop()) startExam(answer.data, answer.data.guide_id)
  }

  const actions: Record<ExamAction, (exam: GuideExam) => unknown> = {
    start,
    instructions: ({ guide_id, is_lock }) => pages.open('/pages/course/answer/index', { guide_id, is_lock }),
    certify,
    certificates: openCertificates,
  }

  const totalButton = computed(() => {
    const { qualified, certificate } = totals.value
    if (same(qualified, 0)) return { text: '生成总证书', run: () => toast('请先完成章节考试') }
    if (!same(qualified, 1)) return undefined
    if (same(certificate, 0)) return { text: '生成总证书', run: () => certify('total') }
    return same(certificate, 1) ? { text: '查看总证书', run: openCertificates } : undefined
  })

  /** All controls of the rows and the foot share one pause. */
  const tap = throttle((run: () => unknown) => run(), 1000)

  return { list, totals, totalButton, tap, act: (action: ExamAction, exam: GuideExam) => tap(() => actions[action](exam)) }
}
