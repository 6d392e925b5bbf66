import { main, type Numeric } from '@/core/endpoints'
import type { GroupBuy } from '@/features/kit/notices/boxes'
import type { CheckoutItem } from '@/features/money/checkout/purchase'

export interface GroupOffer extends NonNullable<CheckoutItem['groups']> {
  /** 1: on offer. */
  is?: Numeric
  /** Not 0: the member stands in a group already. */
  have?: Numeric
  /** The badge. */
  txt1?: string
  /** Unix seconds; 0 for no end. */
  end_time?: Numeric
}

/** What buying needs to know of a course. */
export interface CourseOnSale extends CheckoutItem {
  /** 1: the member owns it. */
  is_have?: Numeric
  groups?: GroupOffer
}

/** `price` is in fen. */
export interface PlacedOrder {
  sn: string
  price: Numeric
}

/** How the buyer came to the course: a discount zone, a sharer, a personal shop, an article, a promotion. */
export interface Origin {
  zone: Numeric
  from_id: Numeric
  small_shop_id: Numeric
  article_id: Numeric
  tuiguang: Numeric
}

/** `bargain_id` is the coupon. */
type OrderFields = { project_id?: Numeric; bargain_id?: Numeric } & Partial<Origin>

/** From the cart of the room whose anchor is `live_member_id`. */
type FromLiveRoom = { is_live?: number; live_member_id?: Numeric; is_seckill?: Numeric }

export const ownOrder = main<
  OrderFields & FromLiveRoom & { tj_phone?: string; is_project_invite?: 1 },
  { response_data: PlacedOrder }
>('/Project/create_order', { once: 'untilHeard' })
export const giftOrder = main<OrderFields & { number?: number }, { data: PlacedOrder }>('/GiveProject/payGiveProjectOrder')
export const birthdayOrder = main<OrderFields & { number?: number; to_member_id?: Numeric }, { data: PlacedOrder }>(
  '/giveProject/payGiveProjectBirthdayOrder',
)
/** The next stage of a practical course. */
export const advanceOrder = main<void, PlacedOrder>('/FloorClass/Upgrades')

interface InGroup {
  project_id?: Numeric
  group_id: Numeric
}

/** The group that `group_id` names comes first. */
export const openGroups = main<InGroup, { data: GroupBuy[] }>('/ProjectGroup/groupmember')
export const startGroup = main<InGroup, { group_id: Numeric }>('/ProjectGroup/addgroup')
export const groupOrder = main<InGroup & { from_id: Numeric }, PlacedOrder>('/ProjectGroup/create')

export const InviteStatus = { underWay: 0, earned: 1, claimed: 2, closed: 3 } as const

export interface InviteProgress {
  /** In fen: what it costs without the friends. */
  price?: Numeric
  /** Per cent. */
  progress?: Numeric
  /** The lines above and below the bar. */
  progress_content?: string
  progress_content_2?: string
  status?: Numeric
  rule?: string
  /** The shared card's summary and its title. */
  title?: string
  title_sub?: string
}

export interface Invitee {
  head_img?: string
  name?: string
  registered_time?: string
  has_logged_in?: Numeric
}

interface Invited {
  project_id?: Numeric
  from_id: Numeric
}

export const inviteProgress = main<Invited, { data: InviteProgress }>('/Project/getInviteProgress')
export const inviteeList = main<{ project_id?: Numeric; page: number; num: number }, { data: { list: Invitee[] } }>(
  '/Project/getInviteList',
)
export const claimFree = main<Invited>('/Project/freeClaim', { once: 'untilHeard' })
