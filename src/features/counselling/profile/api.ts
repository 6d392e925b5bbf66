import { live, main, mirror, type Numeric, type PageFields, rest } from '@/core/endpoints'

/** Tells the server whose profile is being looked at. */
export const profileVisit = mirror<{ member_id: Numeric }>('/api/sendMessage')

/** `type` 2: the room's next show can be booked. */
export const appointmentStatus = live<
  { roomnumber: string },
  {
    type: Numeric
    is_appointment: Numeric
    isyy: { log_id?: Numeric; calendar_id_yh?: Numeric }
    /** The anchor. */
    data: { nickname?: string }
  }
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
export const qualityCounsellors = rest<
  { page: string },
  { response_data: { list: { member_id: Numeric; nickname?: string; head_img?: string }[] } }
>('/subscribeNew/subscribeNew/getQualityList')

/** A client's evaluation of a counsellor. */
export interface Review {
  id: Numeric
  head_img?: string
  nickname?: string
  addtime?: string
  /** 1 shown, 2 hidden by the counsellor */
  status?: Numeric
  /** 1: pinned */
  top?: Numeric
  evaluate?: string
  /** What was evaluated: `type` 1 a service, 2 a package, 3 a course. */
  type?: Numeric
  type_name?: string
  item_id?: Numeric
  title?: string
  to_head_img?: string
}

/** `adverts` is the server's own marker: each request hands back that of the reply before. */
export const reviewList = main<
  { member_id: Numeric; type_id: 8; adverts: string } & PageFields,
  { data: Review[]; count: Numeric; adverts: string }
>('/Comment/getCommentList')

export const ReviewSwitch = { hide: '1', pin: '2' } as const
/** `operate` is the new `status` or `top`. */
export const switchReview = main<{ id: Numeric; type: string; operate: string }, { avgscore: string }>('/Comment/CommentOperate')
