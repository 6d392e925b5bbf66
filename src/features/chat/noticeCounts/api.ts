import { main, type Numeric } from '@/core/endpoints'

export const unreadNotices = main<void, { response_data: { num: Numeric } }>('/Notice/get_notice_num')

/** `ids` is one text, to be handed back as it is. */
export const unreadAnnouncements = main<void, { count: Numeric; ids: string }>('/Member/getUnreadNumber')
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
