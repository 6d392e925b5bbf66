import { live, mirror, type Numeric, rest } from '@/core/endpoints'

/** Tells the server whose profile is being looked at. */
export const profileVisit = mirror<{ member_id: Numeric }>('/api/sendMessage')

/** `type` 2: the room's next show can be booked. */
export const appointmentStatus = live<
  { roomnumber: string },
  { type: Numeric; is_appointment: Numeric; isyy: { log_id?: Numeric; calendar_id_yh?: Numeric } }
>('/Lives/Room/getAppointmentStatus')

export interface QualityPage {
  order_by: number
  page: number
  num: number
  province_id: string
  city_id: string
  area_id: string
}
/** `page` is the JSON text of a `QualityPage`. */
export const qualityCounsellors = rest<{ page: string }, { response_data: { list: { member_id: Numeric }[] } }>(
  '/subscribeNew/subscribeNew/getQualityList',
)
