import { html } from 'hono/html'
import * as api from '@/features/chat/noticeCounts/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { flyer } from '@server/samples/addresses'
import { announcements, inboxOf, type Notice } from '@server/world/chat/notices'
import { newsOfGifts, waitingGrades } from '@server/world/promotion/gifts'
import { escaped } from '@server/world/help/documents'
import { momentText } from '@server/world/orders/rows'

examples({
  '/pages/min/message/systemMessage': { query: { id: 3 } },
  '/pages/min/message/announcement': { visitors: true },
})

const LINK_WORDS = { orders: '查看订单', sales: '查看订单', vip: '了解会员' }
const noticeRow = ({ id, title, text, link, page, time }: Notice): api.Notice => ({
  id,
  title,
  created_time: momentText(time),
  desc: { description: String(html`<p>${text}</p>`) },
  location_tip: link ? LINK_WORDS[link] : page ? '查看详情' : null,
  location_type: link ? api.NoticeLink[link] : page || 0,
})

forMembers(api.unreadNotices, (_, { id }) => ({ response_data: { num: inboxOf(id).notices.filter(one => !one.read).length } }))

/** Who opens the list has seen them all. */
forMembers(api.myNotices, (paging, { id }) => {
  const { notices } = inboxOf(id)
  for (const notice of notices) notice.read = true
  const { count, data } = paged(notices, paging)
  return { response_data: { count, lists: data.map(noticeRow) } }
})

forMembers(api.noticeDetail, ({ id }, member) => {
  const notice = inboxOf(member.id).notices.find(one => same(one.id, id))
  if (!notice) return refuse('消息不存在')
  notice.read = true
  return {
    response_data: { created_time: momentText(notice.time), title: notice.title, description: { description: notice.text } },
  }
})

answer(api.announcementList, sent => {
  const { count, data } = paged(announcements(), sent)
  const rows = data.map(({ title, time, content }) => ({ title, create_time: momentText(time), content: escaped(content) }))
  return { count, response_data: rows }
})

forMembers(api.unreadAnnouncements, (_, member) => {
  const unread = announcements().filter(({ id }) => !inboxOf(member.id).readAnnouncements.has(id))
  return { count: unread.length, ids: unread.map(({ id }) => id).join(',') }
})

forMembers(api.markAnnouncementsRead, ({ announcement_ids }, member) => {
  for (const id of announcement_ids.split(',')) inboxOf(member.id).readAnnouncements.add(Number(id))
})

forMembers(api.giftedMembership, (_, { id }) => {
  const giftNews = newsOfGifts(id)
  const gift = waitingGrades(id).at(-1)
  return {
    ...(gift
      ? {
          data: { grade_id: gift.grade.id, title: gift.grade.title, record_id: gift.id },
          img2: flyer(8, '有一份礼物送给你', `好友赠送的${gift.grade.title}，点击领取`),
        }
      : { code: 0, msg: '暂无待领取的会员' }),
    ...(giftNews && { isred: 1, isredtxt: giftNews, img: flyer(9, '心意已送达', '') }),
  }
})
