import type { Ref } from 'vue'
import { signedIn } from '@/core/session'
import { pages, usePage } from '@/platform/pages'

export const HISTORY = '/pages/min/userDetail/historicalWorders'

/** Lets the bar's button open the history. It takes the place of a form that was sent, to which nobody should come back. */
export function useHistoryButton(sent?: Ref<boolean>) {
  usePage().onBarButton(() => signedIn() && (sent?.value ? pages.replace(HISTORY) : pages.open(HISTORY)))
}
