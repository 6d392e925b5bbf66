import { computed } from 'vue'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { useSaving } from '@/core/saving'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { applyAsRelative, RelativesState as State, relativesStatus } from './api'

export type Standing = 'open' | 'underReview' | 'passed'
const STANDINGS: Record<number, Standing> = {
  [State.none]: 'open',
  [State.refused]: 'open',
  [State.underReview]: 'underReview',
  [State.passed]: 'passed',
  [State.alsoPassed]: 'passed',
}

/** The application of a counsellor's relative, which is one tap. */
export function useRelatives() {
  const status = useLoading(relativesStatus, ({ data }) => {
    if (same(data?.is_status, State.refused)) void toast(`驳回原因:${data!.notes ?? ''}`, { ms: 3000 })
    return data
  })
  keepCurrent(status.again)

  const standing = computed(() => STANDINGS[Number(status.value?.is_status ?? NaN)])
  const { save } = useSaving(applyAsRelative, { done: '提交成功', ms: 800 })
  const act = () => {
    if (standing.value === 'open') return save()
    if (standing.value) return toast(standing.value === 'passed' ? '已通过' : '审核中')
  }
  return { status, standing, act }
}
