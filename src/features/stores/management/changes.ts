import { succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { reviseStore, type StoreData } from './api'

/** For pages that store each choice at once: their "保存" only says how it went, and leaves. */
export function useChangesAtOnce(id: Numeric) {
  const page = usePage()
  let refused = false

  return {
    /** What the server didn't take is undone. */
    async change(fields: Partial<StoreData>, undo: () => void) {
      refused = true
      try {
        refused = !succeeded(await withLoading('', reviseStore({ id, ...fields })))
      } finally {
        if (refused) undo()
      }
    },
    finish(done: string) {
      if (refused) return toast('修改失败')
      page.laterIfOnTop(1000, () => pages.replace('/pages/min/Store-management/store-depend'))
      return toast(done, { icon: 'success' })
    },
  }
}
