import * as api from '@/features/chat/noticeCounts/api'
import { forMembers } from '@server/frame'
import { flyer } from '@server/samples/addresses'
import { announcements, inboxOf } from '@server/world/notices'

forMembers(api.unreadNotices, (_, { id }) => ({ response_data: { num: inboxOf(id).unreadNotices } }))
forMembers(api.waitingOrders, (_, { id }) => ({ count: inboxOf(id).waitingOrders }))

forMembers(api.unreadAnnouncements, (_, member) => {
  const unread = announcements().filter(({ id }) => !inboxOf(member.id).readAnnouncements.has(id))
  return { count: unread.length, ids: unread.map(({ id }) => id).join(',') }
})

forMembers(api.markAnnouncementsRead, ({ announcement_ids }, member) => {
  for (const id of announcement_ids.split(',')) inboxOf(member.id).readAnnouncements.add(Number(id))
})

forMembers(api.giftedMembership, (_, { id }) => {
  const { gift, giftNews } = inboxOf(id)
  return {
    ...(gift
      ? { data: gift, img2: flyer(8, '有一份礼物送给你', `好友赠送的${gift.title}，点击领取`) }
      : { code: 0, msg: '暂无待领取的会员' }),
    ...(giftNews && { isred: 1, isredtxt: giftNews, img: flyer(9, '心意已送达', '') }),
  }
})
