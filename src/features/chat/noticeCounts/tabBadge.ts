import { ref } from 'vue'
import { isOk, saysLoggedOut } from '@/core/answers'
import { pages } from '@/platform/pages'
import { unreadNotices } from './api'

const MINE_TAB = 4

/** The unread notices of whoever is signed in, as the tab bar and the tab 我的 show their number. */
export const unreadCount = ref(0)
export function showNoticeBadge(count: number) {
  unreadCount.value = count
  pages.tabBadge(MINE_TAB, count ? String(count) : null)
}

/** Puts the number of unread notices on the Mine tab and on the tab itself; after a refusal it stays as it is. */
export async function refreshNoticeBadge() {
  const answer = await unreadNotices()
  if (!isOk(answer) && !saysLoggedOut(answer)) return
  showNoticeBadge(Number(answer.response_data?.num) || 0)
}
