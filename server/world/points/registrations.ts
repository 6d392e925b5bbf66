import type { Registration } from '@/features/home/banners/api'
import { nobody, type OrderKind, paidOrdersOf } from '../orders/orders'

/** For an activity behind a banner. The paid order is the registration: the teacher calls the number that it holds. */
export const registration: OrderKind<Registration> = { paid() {}, concerns: nobody }

export const registeredFor = (activityId: string) =>
  paidOrdersOf(registration).filter(({ detail }) => detail.active_id === activityId).length
