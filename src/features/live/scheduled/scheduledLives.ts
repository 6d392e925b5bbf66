import { listOf, quietly, succeeded } from '@/core/answers'
import { stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { inCny } from '@/core/money'
import { currentMember, signedIn } from '@/core/session'
import { oneAtATime, throttle } from '@/core/taps'
import { memberIdentity } from '@/features/account/profile/api'
import { BY_APPOINTMENT, openLiveProduct } from '@/features/kit/liveEntry/liveEntry'
import { permittedOnAndroid } from '@/features/kit/permissions/permitted'
import { shareLink } from '@/features/kit/sharing/links'
import { LOGO, type ShareData } from '@/features/kit/sharing/share'
import { addReminder } from '@/features/live/previews/reminders'
import type { RoomNews } from '@/features/live/roomNews/roomNews'
import { recordShare } from '@/features/live/talk/api'
import { same } from '@/platform/basics'
import { calendar } from '@/platform/calendar'
import { agrees, hideToast, toast, withLoading } from '@/platform/feedback'
import { chooseFile } from '@/platform/media'
import { pages } from '@/platform/pages'
import { uploadFile } from '@/platform/upload'
import { type RoomAppointmentItem, scheduledLives, setCourseware } from './api'
import { linkToScheduled, MEETING, SCHEDULED } from '@/features/kit/liveEntry/scheduledLink'
import { interactiveLive, pushedLive, reserve } from './reservations'

/** What the servers are told until the phone has named its calendar. */
const UNKNOWN_CALENDAR = '10101010101010'
const LARGEST_FILE = 200 * 2 ** 20

type Live = RoomAppointmentItem

export const isPushed = ({ type }: Live) => same(type, 2)
/** Only for certain groups. */
const isMeeting = ({ identify }: Live) => Number(identify) > 0
const roadOf = (live: Live) => (isPushed(live) ? pushedLive : interactiveLive)
const reservable = ({ log_id: id, groupid: roomnumber, logs_id: reservation }: Live) => ({ id, roomnumber, reservation })

/** The lives that a room's owner has scheduled, and what members and the owner do with them. */
export function useScheduledLives(room: RoomNews) {
  const list = useLoading(
    () => scheduledLives({ member_id: room.ownerId, limit: 50, page: 1 }),
    ({ data }) => listOf(data),
  )
  let calendarId = UNKNOWN_CALENDAR

  /** Where a browser finds the live. */
  function linkTo(live: Live) {
    if (!isPushed(live)) return shareLink('/pages/live_broadcast/trtcLiveRoom/H5trtcLiveRoom', { member_id: room.ownerId })
    if (same(live.groupid, room.id)) return shareLink('/pages/live_broadcast/livePlayer/H5_live', { roomId: room.id })
    // One that is run from a computer has another room, to which its own page leads.
    return linkToScheduled(live.log_id)
  }

  async function remind(live: Live) {
    // The reminder for a pushed live names its anchor, that for an interactive one the member.
    const owner = isPushed(live) ? await quietly(memberIdentity({ member_id: room.ownerId })) : undefined
    await addReminder(`${live.timing_day} ${live.timing_his}`, linkTo(live), owner?.data?.nickname)
    calendarId = calendar.account
  }

  const book = throttle(async (live: Live) => {
    if (isMeeting(live)) return pages.open(MEETING, { open_id: live.log_id, ...SCHEDULED })
    if (!signedIn()) return
    if (!(await permittedOnAndroid(['READ_CALENDAR', 'WRITE_CALENDAR']))) return toast('需要日历权限才能预约直播')
    if (!(await reserve(roadOf(live), reservable(live), list.again, calendarId))) return
    await remind(live)
    if (!Number(live.price)) return
    // It would lie over the price.
    hideToast()
    const text = `预约成功。观看这场直播需要购买，票价${inCny(live.price)}`
    if (await agrees({ text, ok: '去购买', cancel: '稍后再说' })) openLiveProduct(live.log_id, BY_APPOINTMENT)
  }, 2000)

  const cancel = throttle((live: Live) => stepOn(list.again, roadOf(live).cancel(reservable(live))), 1000)

  function shareDataOf(live: Live): ShareData | undefined {
    const from_member_id = currentMember()?.id
    if (!from_member_id) return void toast('请打开APP操作')
    const { id: roomId, ownerId: member_id, isSponsor } = room
    const href =
      isPushed(live) || isMeeting(live)
        ? linkToScheduled(live.log_id, { from_member_id })
        : shareLink('/pages/live_broadcast/LiveNews/LiveNews', {
            roomId,
            member_id,
            from_member_id,
            share_id: isSponsor ? member_id : '0',
          })
    return { title: `直播时间：${live.ktime}`, label: live.title, img_src: live.thumb || LOGO, href }
  }

  const shared = ({ log_id, type }: Live) => quietly(recordShare({ objid: log_id, type: Number(type), mode: 1 }))

  async function changeCourseware({ log_id }: Live, filepath: string, busy: string, done: string) {
    const answer = await withLoading(busy, setCourseware({ filepath, appointment_id: log_id }))
    if (succeeded(answer)) void toast(done, { icon: 'success' })
    await list.again()
  }

  const upload = oneAtATime(async (live: Live) => {
    const file = await chooseFile(['pdf'])
    if (!file) return
    if (file.size > LARGEST_FILE) return toast('文件不能超过200M')
    const address = await withLoading('上传中', uploadFile(file))
    await changeCourseware(live, address, '生成课件中', '生成成功')
  })

  const removeCourseware = oneAtATime((live: Live) => changeCourseware(live, '', '加载中', '删除成功'))

  return { list, book, cancel, shareDataOf, shared, upload, removeCourseware }
}

export type ScheduledLives = ReturnType<typeof useScheduledLives>
