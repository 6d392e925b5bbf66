import { listOf, SILENT } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { columnList } from './api'

/** The columns of a kind, for a page that shows them beside its own content: a failure leaves only them out. */
export const useColumns = (column_type: number) =>
  useLoading(
    () => columnList({ column_type }),
    answer => listOf(answer.response_data),
    SILENT,
  )
