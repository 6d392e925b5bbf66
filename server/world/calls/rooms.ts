/** An order has one room: a group in messaging and a meeting, both under the same whole number. */
import { same } from '@/platform/basics'
import { openConsultationRoom } from '../../messaging/groups'
import { records } from '../../messaging/records'
import { type Consultation, consultations, isOpen, isUsable } from '../counselling/consultations'
import { serviceById } from '../counselling/counsellors'
import { type Member, memberById } from '../account/members'

export const roomIdFor = (orderId: number) => 80_000_000 + orderId

export const isLinkMic = (order: Consultation) => !order.serviceId && !order.packageId && !order.withPrivilege

/** Anybody who shares a link becomes the referrer of what is ordered through it. Only the sales staff thereby gets into a room. */
export function sellerOf(order: Consultation) {
  const referrer = memberById(order.referrerId)
  return same(referrer?.is_sale, 1) ? referrer : undefined
}

/** The two parties, and whoever sold the order. */
export const belongsInRoom = (order: Consultation, memberId: unknown) =>
  [order.clientId, order.counsellorId, sellerOf(order)?.id].some(id => id && same(id, memberId))

/** As `consultationOf`, for the seller too. */
export const orderFor = (member: Member, sn: string) =>
  consultations().find(order => order.sn === sn && belongsInRoom(order, member.id))

/** A booked hour can't grow: the next one may be somebody else's. What a privilege has brought ends with it. */
export const isRenewableBy = (member: Member, order: Consultation) =>
  member.id === order.clientId &&
  isOpen(order) &&
  !order.booking &&
  !order.withPrivilege &&
  (isLinkMic(order) || !!serviceById(order.serviceId)?.price)

export const mayEnter = (order: Consultation, memberId: unknown) => belongsInRoom(order, memberId) && isUsable(order)

export const orderInRoom = (roomId: string) => consultations().find(order => order.roomId && same(order.roomId, roomId))

/** Makes the room where the order has none. */
export function openRoomFor(order: Consultation) {
  order.roomId ||= roomIdFor(order.id)
  openConsultationRoom(String(order.roomId), order.title, userId => mayEnter(order, userId))
  return order.roomId
}

export const presentIn = (order: Consultation) => [...(records().groups.get(String(order.roomId))?.members.keys() ?? [])]
