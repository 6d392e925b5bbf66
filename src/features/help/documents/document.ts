import { watch } from 'vue'
import { listOf, SILENT } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { type DocumentEntry, documentSet } from './api'

/** The storage key of the entry that was last tapped in a manual. */
export const TAPPED_ENTRY = 'user_note_book_data'

/** Loads with its page; without a number there is nothing to show. Documents are read before a login, so none is asked for. */
export function useDocumentSet<T>(type: Numeric | undefined, pick: (entries: DocumentEntry[]) => T | undefined) {
  const loading = useLoading(
    () => documentSet({ type: type! }),
    answer => pick(listOf(answer.response_data?.lists)),
    SILENT,
  )
  watch(
    () => loading.state,
    state => state === 'failed' && toast(loading.failure),
  )
  if (type) usePage().onLoad(loading.again)
  else loading.state = 'ready'
  return loading
}

export const useDocument = (type: Numeric | undefined, index = 0) =>
  useDocumentSet(type, entries => (entries[index]?.content ? entries[index] : undefined))
