import type { Ref } from 'vue'
import { signedIn } from '@/core/session'
import { pages, usePage } from '@/platform/pages'

export const HISTORY = '/pages/min/userDetail/historicalWorders'

/** The bar's way to the history. A form that was sent gives way to it: nobody should come back to that. */
export function useHistoryButton(sent?: Ref<boolean>) {
  usePage().onBarButton(() => signedIn() && (sent?.value ? pages.replace(HISTORY) : pages.open(HISTORY)))
}
