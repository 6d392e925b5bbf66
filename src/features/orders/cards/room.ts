import { isOk, listOf, quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { unixNow } from '@/core/time'
import { enterRoom } from '@/features/kit/roomEntry/entering'
import { orderLists, type OrderRecord } from '@/features/orders/records/api'
import { kindOf, standingOf } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { mayEnterRoom, offersContact } from './cardRules'

export const enterRoomOf = (order: Omit<OrderRecord, 'id'>) =>
  enterRoom({ sn: order.sn, roomId: order.group_id, mic: kindOf(order) === 'linkMic' })

/** The member's paid orders with a counsellor on which they can talk at once. */
export async function paidOrdersWith(counsellor: Numeric) {
  const answer = await quietly(orderLists.buyer.all({ page: 1, num: 20 }))
  const now = unixNow()
  const isReady = (order: OrderRecord) => {
    const { offline, underReview, booked } = standingOf(order)
    const comes = booked && Number(order.s_starttime) > now
    return offersContact(order, now) && !offline && !underReview && !comes && mayEnterRoom(order, now) === true
  }
  return answer && isOk(answer) ? listOf(answer.data).filter(one => same(one.to_member_id, counsellor) && isReady(one)) : []
}

/**
 * Asked before minutes with a counsellor are sold. A member who still has paid minutes is led to the room of that order
 * instead, if possible of the order `sn`. False where there are none.
 */
export async function usesPaidMinutes(counsellor: Numeric, sn?: string) {
  const orders = await withLoading('', paidOrdersWith(counsellor))
  const order = orders.find(one => same(one.sn, sn)) ?? orders[0]
  if (order) await enterRoomOf(order)
  return !!order
}
