import { inCny } from '@/core/money'
import {
  BY_APPOINTMENT,
  openLiveProduct,
  openLiveRoom,
  openRoomNews,
  SHARED_APPOINTMENT,
  watchRoom,
} from '@/features/kit/liveEntry/liveEntry'
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { type Activity, type ActivityCalendarEntry, ActivityCalendarKind, ActivityKind } from './api'

export function stateOf({ acttype, is_live, show_status }: Activity) {
  if (same(acttype, ActivityKind.room)) return same(is_live, 2) ? { text: '直播中', running: true } : { text: '预约中' }
  return same(show_status, 1) ? { text: '未开始' } : { text: '活动中', running: true }
}

const openVote = (id?: Numeric) => pages.open('/pages/vote/index-item', { id })
const openInvitation = (id?: Numeric) => pages.open('/pages/vote/vote-item', { id })

export function openActivity(activity: Activity) {
  const { id } = activity
  switch (Number(activity.acttype)) {
    case ActivityKind.invitation:
      return openInvitation(id)
    case ActivityKind.liveProduct:
      return openLiveProduct(id)
    case ActivityKind.room:
      return watchRoom(activity)
    case ActivityKind.appointment:
      return openLiveProduct(id, BY_APPOINTMENT)
    case ActivityKind.link:
      return pages.go(activity.url)
    case ActivityKind.sharedAppointment:
      return openLiveProduct(id, SHARED_APPOINTMENT)
    default:
      return openVote(id)
  }
}

export function openFromCalendar(entry: ActivityCalendarEntry) {
  const { activity_id: id, is_live, roomnumber, member_id } = entry
  switch (Number(entry.acttype)) {
    case ActivityCalendarKind.invitation:
      return openInvitation(id)
    case ActivityCalendarKind.liveProduct:
      return openLiveProduct(id)
    case ActivityCalendarKind.room:
      if (same(is_live, 1)) return openRoomNews(roomnumber, member_id)
      return same(is_live, 2) && openLiveRoom(roomnumber, member_id)
    case ActivityCalendarKind.link:
      return pages.go(entry.urls)
    case ActivityCalendarKind.appointment:
      return openLiveProduct(id, SHARED_APPOINTMENT)
    default:
      return openVote(id)
  }
}

/** A price in fen is put into words; one that is words already stays as it is. */
export function priceOf({ price }: ActivityCalendarEntry) {
  if (same(price, 0)) return '限免'
  return Number(price) > 0 ? inCny(price) : price
}
