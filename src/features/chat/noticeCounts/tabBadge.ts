import { isOk, saysLoggedOut } from '@/core/answers'
import { pages } from '@/platform/pages'
import { unreadNotices } from './api'

const MINE_TAB = 4

export const showNoticeBadge = (count: number) => pages.tabBadge(MINE_TAB, count ? String(count) : null)

/** Puts the number of unread notices on the Mine tab and gives it; after a refusal the badge stays as it is. */
export async function refreshNoticeBadge() {
  const answer = await unreadNotices()
  if (!isOk(answer) && !saysLoggedOut(answer)) return undefined
  const count = Number(answer.response_data?.num) || 0
  showNoticeBadge(count)
  return count
}
