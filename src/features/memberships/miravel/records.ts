import { shallowRef } from 'vue'
import { isOk } from '@/core/answers'
import type { Outcome, PageFields } from '@/core/endpoints'
import { usePaging } from '@/core/paging'
import { usePage } from '@/platform/pages'

/** A page's list whose answers also tell of the whole: `summary` is the last one that arrived. */
export function useRecords<A extends Outcome, Row>(
  ask: (page: PageFields) => Promise<A>,
  rows: (answer: A) => Row[] | undefined,
  limit = 20,
) {
  const summary = shallowRef<A>()
  const list = usePaging(
    async page => {
      const answer = await ask(page)
      if (isOk(answer)) summary.value = answer
      return answer
    },
    { rows, limit },
  )
  usePage().onLoad(list.again)
  return { list, summary }
}
