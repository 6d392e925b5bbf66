import type { Registration } from '@/features/home/banners/api'
import { nobody, type OrderKind, paidOrdersOf } from '../orders/orders'

/** For an activity behind a banner. The paid order is the registration: the teacher calls the number that it holds. */
export const registration: OrderKind<Registration> = {
  obstacle: ({ detail }, { id }) => whyNotRegister(id, detail.active_id),
  paid() {},
  concerns: nobody,
}

const registrationsFor = (activityId: Registration['active_id']) =>
  paidOrdersOf(registration).filter(({ detail }) => detail.active_id === activityId)
export const registeredFor = (activityId: string) => registrationsFor(activityId).length

export const whyNotRegister = (memberId: number, activityId: Registration['active_id']): string | undefined =>
  registrationsFor(activityId).some(({ member }) => member === memberId) ? '您已报名该活动' : undefined
