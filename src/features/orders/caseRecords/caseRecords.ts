import { ref } from 'vue'
import { isOk, saysLoggedOut } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { pages, usePage } from '@/platform/pages'
import { type CaseRecord, caseRecord, caseRecordCheck } from './api'

/** The `xiugai` of a route whose `order_id` is a record's id. */
export const EXISTING = 9

/**
 * An order's case record. A refusal counts as "none yet", an empty success. Any other failure stays a failure: on an empty page
 * the counsellor would begin new notes, which overwrite those on the server.
 */
export async function recordOfOrder(type?: Numeric, order_id?: Numeric): Promise<Answer<{ response_data: CaseRecord }>> {
  const found = await caseRecordCheck({ type, order_id })
  if (isOk(found)) return caseRecord({ id: found.id })
  return found.code == null || saysLoggedOut(found) ? found : { code: 1 }
}

/** A new record for the order, or the one that it has. */
export const openCaseEditor = (isType: number, orderId: Numeric, recordId?: Numeric) =>
  pages.open('/pages/min/an/add', { isType, order_id: recordId ?? orderId, xiugai: recordId && EXISTING })

/** An order's case record, asked for whenever the page shows; undefined until the server has said whether there is one. */
export function useCaseRecordOf(type: number, order_id: Numeric) {
  const record = ref<{ id?: Numeric }>()
  usePage().onShow(async () => {
    const answer = await caseRecordCheck({ type, order_id })
    record.value = { id: isOk(answer) ? answer.id : undefined }
  })
  return record
}
