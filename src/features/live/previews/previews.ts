/** An anchor's scheduled shows. The two kinds of room keep them over different endpoints. */
import { reactive } from 'vue'
import { type Judging, listOf, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import { useLoading } from '@/core/loading'
import { oneAtATime, throttle } from '@/core/taps'
import { shareLink } from '@/features/kit/sharing/links'
import { INTERACTIVE, PUSHED } from '@/features/live/group/group'
import type { LiveRoom } from '@/features/live/room/room'
import { linkToScheduled } from '@/features/kit/liveEntry/scheduledLink'
import type { Schedule } from '@/features/live/show/roads'
import { same } from '@/platform/basics'
import { calendar } from '@/platform/calendar'
import { toast, withLoading } from '@/platform/feedback'
import {
  cancelInteractiveShow,
  cancelPushedShow,
  type LivePreview,
  NOT_REPEATED,
  ownPreviews,
  QUIET_REFUSAL,
  schedulePushedShow,
} from './api'
import { addReminder, removeReminder } from './reminders'

interface PreviewRoad {
  /** The anchor is told how it went. */
  create(room: LiveRoom, schedule: Required<Schedule>): Promise<boolean>
  remove: typeof cancelPushedShow
  removal?: Judging
  /** The room's page on the web. */
  link(room: LiveRoom): string
}

const roads: Record<LiveRoom['kind'], PreviewRoad> = {
  [PUSHED]: {
    async create(_, { time, title, calendarId }) {
      const fields = { timing_his: time, type: NOT_REPEATED, calendar_id_zb: calendarId, appointment_title: title }
      const answer = await schedulePushedShow(fields)
      if (same(answer.code, QUIET_REFUSAL) || !succeeded(answer)) return false
      void toast('开始前5分钟会提醒你', { ms: 3000 })
      return true
    },
    remove: cancelPushedShow,
    link: room => shareLink('/pages/live_broadcast/livePlayer/H5_live', { roomId: room.id }),
  },
  [INTERACTIVE]: {
    create: (room, schedule) => room.show!.schedule(schedule),
    remove: cancelInteractiveShow,
    removal: { refused() {} },
    link: room => shareLink('/pages/live_broadcast/trtcLiveRoom/H5trtcLiveRoom', { member_id: room.group.myId }),
  },
}

export const timeOf = ({ timing_day = '', timing_his = '' }: LivePreview) => `${timing_day} ${timing_his}`

export function usePreviews(room: LiveRoom) {
  const road = roads[room.kind]
  const close = () => room.popups.close('Modal_Preview')
  const list = useLoading(
    () => ownPreviews({ livetype: room.kind, roomnumber: room.id }),
    ({ data }) => listOf(data),
  )
  /** It stays until a preview has been made of it. */
  const draft = reactive({ time: '', title: '' })

  const send = throttle(
    oneAtATime(async ({ time, title }: Schedule) => {
      if (!(await withLoading('请稍后', road.create(room, { time, title, calendarId: calendar.account })))) return
      Object.assign(draft, { time: '', title: '' })
      list.value = undefined
      close()
      await addReminder(time, road.link(room))
    }),
    2000,
  )

  const create = () => passes([!!draft.time, '请选择时间'], [!!draft.title.trim(), '请输入直播内容']) && send(draft)

  const remove = throttle(async (preview: LivePreview) => {
    const answer = await withLoading('请稍后', road.remove({ appointment_id: preview.appointment_id }))
    if (!succeeded(answer, road.removal)) return
    list.value = undefined
    close()
    void toast('删除成功')
    await removeReminder(timeOf(preview))
  }, 1000)

  const share = (preview: LivePreview) =>
    room.popups.open('shareSheet', {
      title: preview.appointment_title,
      content: timeOf(preview),
      link: preview.identify
        ? linkToScheduled(preview.appointment_id)
        : shareLink('/pages/live_broadcast/LiveNews/LiveNews', { roomId: room.id, member_id: room.group.myId }),
    })

  return { list, draft, create, remove, share }
}
