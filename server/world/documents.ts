import type { DocumentEntry } from '@/features/documents/api'
import { RECHARGE_BONUS_PERCENT } from './wallet'

/** By the set's number. */
export const documentSets: Record<string, DocumentEntry[]> = {
  46: [{ id: 46, title: '充值赠送比例', content: String(RECHARGE_BONUS_PERCENT) }],
}
