/** Morning meetings: lives that a sponsor schedules for students. */
import { toCny } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/live/meetings/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { schedule, toBegin } from '@server/world/live/appointments'
import { roomOf } from '@server/world/live/lives'
import { NO_ROOM } from '@server/world/live/talk'
import { isAmount } from '@server/world/money/amounts'
import { sponsors } from '@server/world/money/buyers'

const ANCHOR = { as: '13800000003' }
examples({ '/pages/min/chenh/listche': ANCHOR, '/pages/min/chenh/add': ANCHOR })

forMembers(api.ownMeetings, ({ roomtypegroup, ...paging }, member) => {
  const room = roomOf(member.id)
  const own = room ? toBegin(room).filter(one => same(one.roomtypegroup, roomtypegroup)) : []
  const { count, data } = paged(own, paging)
  return {
    count,
    data: data.map(({ id, title, at, price = 0 }) => ({
      appointment_id: id,
      appointment_title: title,
      timing_day: formatTime(at),
      timing_his: formatTime(at, 'HH:MM'),
      price: toCny(price),
    })),
  }
})

forMembers(api.createMeeting, ({ appointment_title: title, price: sent, datetime }, member) => {
  const room = roomOf(member.id)
  if (!sponsors().has(member.id)) return refuse('仅主办方可以创建晨会')
  if (!room) return NO_ROOM
  const price = Number(sent)
  if (!isAmount(price, 0)) return refuse('请输入正确的晨会价格')
  return schedule(room, datetime, { kind: 'pushed', title, price, roomtype: 0, roomtypegroup: api.MORNING_MEETINGS })
})
