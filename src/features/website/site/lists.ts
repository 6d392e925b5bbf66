import { listOf, SILENT } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { usePage } from '@/platform/pages'
import { type OfficialListItem, officialList, type OfficialListType } from './api'

/** One of the lists that the server keeps for the site; it loads with its page. */
export function useOfficialList(type: (typeof OfficialListType)[keyof typeof OfficialListType], limit = 100) {
  const list = useLoading(
    () => officialList({ page: 1, limit, type }),
    answer => listOf(answer.list),
    SILENT,
  )
  usePage().onLoad(list.again)
  return list
}

export const linesOf = ({ desc }: OfficialListItem) =>
  String(desc ?? '')
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
