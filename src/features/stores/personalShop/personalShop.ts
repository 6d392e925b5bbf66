import { succeeded } from '@/core/answers'
import { openMembership } from '@/features/kit/routes/openers'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import type { ThisPage } from '@/platform/pages'
import { shopStatus } from './api'

export const PERSONAL_SHOP = '/pages/min/make/make'

/** A shop of one's own needs a membership: who has none is led to it. */
export async function mayRunShop(page: ThisPage) {
  const answer = await shopStatus()
  if (!succeeded(answer)) return false
  if (same(answer.is_equity, 1)) return true
  void toast('请先开通高级会员')
  page.laterIfOnTop(800, openMembership)
  return false
}
