import { BY_APPOINTMENT, watchRoom, openLiveProduct, SHARED_APPOINTMENT } from '@/features/kit/liveEntry/liveEntry'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { type Activity, ActivityKind } from './api'

export function stateOf({ acttype, is_live, show_status }: Activity) {
  if (same(acttype, ActivityKind.room)) return same(is_live, 2) ? { text: '直播中', running: true } : { text: '预约中' }
  return same(show_status, 1) ? { text: '未开始' } : { text: '活动中', running: true }
}

export function openActivity(activity: Activity) {
  const { id } = activity
  switch (Number(activity.acttype)) {
    case ActivityKind.voteEntry:
      return pages.open('/pages/vote/vote-item', { id })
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
      return pages.open('/pages/vote/index-item', { id })
  }
}
