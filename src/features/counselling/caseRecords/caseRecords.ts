import { isOk, saysLoggedOut } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { type CaseRecord, caseRecord, caseRecordCheck } from './api'

/** The `xiugai` of a route whose `order_id` is a record's id. */
export const EXISTING = 9

/**
 * An order's record. Having none yet is no failure: the answer then holds none. A server that is down has said no such
 * thing, and notes begun on an empty page would overwrite those that it holds.
 */
export async function recordOfOrder(type?: Numeric, order_id?: Numeric): Promise<Answer<{ response_data: CaseRecord }>> {
  const found = await caseRecordCheck({ type, order_id })
  if (isOk(found)) return caseRecord({ id: found.id })
  return found.code == null || saysLoggedOut(found) ? found : { code: 1 }
}
