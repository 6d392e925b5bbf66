import { main, type Numeric, type PageFields } from '@/core/endpoints'

/** A course, a group buy, an enrolment or a camp. Which fields are filled depends on the list's kind. */
export interface ZoneRow {
  id: Numeric
  project_id?: Numeric
  project_type?: Numeric
  title?: string
  thumb?: string
  cover_thumb?: string
  /** 1 to 4: `type_name` lies on the picture. */
  type?: Numeric
  type_name?: string
  /** In fen: the zone's price and the ordinary one. */
  price_now?: Numeric
  price_yuan?: Numeric
  /** The discount's label. */
  typech?: string
  /** In a discount zone the same as `price_now`; of a supervision, in CNY. */
  price?: Numeric
  /** For the checkout popup: above 1 for a special price, and 1 where member rates apply. */
  is_coupon?: Numeric
  is_vip?: Numeric
  /** 1: the member has joined the bargain, 2: it has won them the course. */
  is_apply?: Numeric
  status?: Numeric
  /** A running group buy: how many are missing, until when (Unix seconds), and who has joined. */
  over?: Numeric
  expiration?: Numeric
  head_img?: { head_img?: string; member_id?: Numeric }[]
  pay_time?: string
  give_member_id?: Numeric
  give_member_name?: string
  /** 0: the enrolment can be cancelled; the basic, the advanced retraining is still open. */
  fuxun?: Numeric
  fuxun1?: Numeric
  fuxun2?: Numeric
  /** 2: retraining and, with `sx` 1, a chat with `member_id` are offered. */
  istrue?: Numeric
  sx?: Numeric
  member_id?: Numeric
  /** The supervision group, and when that first meets: Unix seconds. */
  sid?: Numeric
  opentime?: Numeric
}

/** The `istype` of the courses that members watch for free. */
export const MEMBERS_ZONE = 5

/** A page of rows, and what stands over them. */
export interface Zone {
  title: string
  thumb: string
  /** Of a flash sale: its end, in Unix seconds. */
  time: Numeric
  count: Numeric
  data: ZoneRow[]
}

type ZoneFields = PageFields<'num'> & { keywords?: string; istype: Numeric }

export const zoneCourses = main<ZoneFields, Zone>('/Project/getDiscountZoneProject')
export const groupCourses = main<ZoneFields, Zone>('/ProjectGroup/projectlist')
