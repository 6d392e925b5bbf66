import { formatTime } from '@/core/time'
import { type Activity, ActivityKind, hotActivities } from '@/features/points/activities/api'
import { answer } from '@server/frame'
import { poster } from '@server/samples/addresses'
import { roomOf } from '@server/world/live/lives'
import { daysAgo } from '@server/world/state'

const VOTE = 1

const activity = (id: number, title: string, inDays: number, time: string, own: Partial<Activity>): Activity => ({
  id,
  title,
  posterimg: poster(id + 10, title),
  kk_start_time1: formatTime(daysAgo(-inDays), 'MM-DD'),
  kk_start_time2: time,
  show_status: inDays > 0 ? 1 : 2,
  signup: 0,
  ...own,
})

const link = (url: string) => ({ acttype: ActivityKind.link, url })

answer(hotActivities, () => {
  const room = roomOf(3)!
  return {
    response_data: [
      activity(1, '七天正念营', -2, '08:00', { ...link('/pages/home/MeditationZone/MeditationZone'), signup: 326 }),
      activity(2, '催眠研修班', 6, '09:30', { ...link('/pages/home/bannerDetail/bannerActive/high_course?id=1'), signup: 48 }),
      activity(3, '正念周末营', 9, '14:00', link('/pages/home/bannerDetail/bannerActive/courseRegis?id=2')),
      activity(4, '催眠直播间', 4, '20:00', {
        acttype: ActivityKind.room,
        roomnumber: room.number,
        member_id: room.anchorId,
        is_live: room.show ? 2 : 1,
      }),
      activity(5, '暖心故事评选', -5, '10:00', { acttype: VOTE, signup: 92 }),
    ],
  }
})
