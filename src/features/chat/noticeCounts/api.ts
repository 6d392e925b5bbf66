import { main, type Numeric, type PageFields } from '@/core/endpoints'

export const unreadNotices = main<void, { response_data: { num: Numeric } }>('/Notice/get_notice_num')

/** `ids` is one text, to be handed back as it is. */
export const unreadAnnouncements = main<void, { count: Numeric; ids: string }>('/Member/getUnreadNumber', { uncoded: true })
export const markAnnouncementsRead = main<{ announcement_ids: string }>('/Member/addAnnouncementLog')

/** The new orders in the order-taking centre. */
export const waitingOrders = main<void, { count: Numeric }>('/Receiving/getReceivingCount')

export interface GiftedMembership {
  grade_id: Numeric
  title: string
  record_id: Numeric
}

/** Code 1: a gift waits, pictured by `img2`. `isred` 1: there is news of the member's own gifts, `isredtxt` under `img`. */
export const giftedMembership = main<
  void,
  { data: GiftedMembership; img2: string; isred: Numeric; isredtxt: string; img: string }
>('/VipGive/getMyVipCount')

/** The orders are those that the member has placed, the sales those placed with them. */
export const NoticeLink = { orders: 1, sales: 'sales', vip: 33 } as const

export interface Notice {
  id: Numeric
  title?: string
  created_time: string
  /** Markup. */
  desc?: { description?: string }
  /** The words of its link, which leads where `location_type` says: one of `NoticeLink`, or a page's address. */
  location_tip?: string | null
  location_type?: Numeric
}

export const myNotices = main<{ page: number; num: number }, { response_data: { count: Numeric; lists: Notice[] } }>(
  '/Notice/notice_log',
)

export const noticeDetail = main<
  { id: Numeric },
  { response_data: { created_time: string; title?: string; description?: { description?: string } } }
>('/Notice/notice_info')

export interface Announcement {
  create_time: string
  title?: string
  /** Markup, escaped. */
  content: string
}

export const announcementList = main<PageFields & { keywords: '' }, { response_data: Announcement[]; count: Numeric }>(
  '/Member/getAnnouncementList',
)
