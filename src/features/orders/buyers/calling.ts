import { quietly } from '@/core/answers'
import { orderPush } from '@/core/api'
import { unixNow } from '@/core/time'
import { CALL_PUSH, callBuyer } from '@/features/kit/roomEntry/dialling'
import { toast } from '@/platform/feedback'
import type { SaleBuyerRecord } from './api'
import { mayCall } from './rules'

/** The push opens the buyer's end of the call; nobody waits for its answer. */
export function callPhoneNumber(row: SaleBuyerRecord, kind: number) {
  const verdict = mayCall(row, kind, unixNow())
  if (verdict !== true) return void toast(verdict || '该订单当前不能通话')
  const { id, sn, member_id, to_member_id, subscribe_id } = row
  const push = {
    id: member_id,
    form_id: to_member_id,
    type: CALL_PUSH,
    order_id: id,
    order_type: 2,
    subscribe_id,
    order_number: sn,
  }
  void quietly(orderPush(push))
  callBuyer(row)
}
