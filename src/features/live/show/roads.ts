/** The kinds of show are begun, reported and closed over different endpoints. */
import { listOf, quietly, reasonOf, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import type { LiveCouponCard } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'
import { report } from '@/platform/faults'
import { toast, withLoading } from '@/platform/feedback'
import {
  beginOrScheduleShow,
  beginPushedShow,
  BEGUN_BEFORE,
  closeInteractiveShow,
  closePushedShow,
  editRoom,
  reportInteractiveShow,
  reportPushedShow,
  RoomAccessType,
  type RoomKind,
} from './api'

export interface ShowSettings extends RoomKind {
  title: string
  cover: string
  introduction: string
  topic: string
  /** In whole coins; empty for none. */
  price: string
  /** Six digits, or empty. */
  password: string
  /** Who may enter: codes of groups, joined by ",". */
  identity: string
  /** The time of the scheduled live, as text. */
  time: string
}

/** A show as it stands at the moment of a request. */
export interface ShowFacts extends ShowSettings {
  roomId: string
  flowNumber: string
  appointmentId: Numeric
  recordId: Numeric
  likes: number
  visits: number
  online: number
}

export interface Begun {
  recordId?: Numeric
  /** It was running already. */
  resumed?: boolean
  likes?: Numeric
  visits?: Numeric
  vouchers?: LiveCouponCard[]
  courseware?: string[]
}

export interface Schedule {
  time: string
  title: string
  /** The reminder in the phone's calendar. */
  calendarId?: string
}

export interface ShowRoad {
  /** Sends the settings, where they don't travel with the begin. False when the show must not begin without them. */
  prepare?(show: ShowFacts): Promise<boolean>
  /** Nothing when the server hasn't begun it; the anchor has been told why. */
  begin(show: ShowFacts): Promise<Begun | undefined>
  report?(show: ShowFacts): Promise<unknown>
  /** The page stays until this has settled. False: the show goes on, and the anchor knows why. */
  close(show: ShowFacts): Promise<unknown> | void
  schedule?(show: ShowFacts, schedule: Schedule): Promise<boolean>
}

const hasPassword = ({ password }: ShowSettings) => password.length === 6
const charges = (show: ShowSettings) => Number(show.price) > 0 && !hasPassword(show)

function accessTypeOf(show: ShowSettings) {
  if (show.identity) return hasPassword(show) ? RoomAccessType.passwordAndGroups : RoomAccessType.groups
  if (hasPassword(show)) return RoomAccessType.password
  return charges(show) ? RoomAccessType.paid : RoomAccessType.free
}

const reportPushed = (show: ShowFacts, types: 0 | 9) =>
  reportPushedShow({
    GroupId: show.roomId,
    record_id: show.recordId,
    flowNumber: show.flowNumber,
    praisenum: show.likes,
    looknum: show.online,
    types,
    visitors: show.visits,
  })

export const pushedShow: ShowRoad = {
  async prepare(show) {
    const taken = await editRoom({
      is_type: 1,
      roombg: show.cover,
      roomtitle: show.title,
      roomnotice: show.introduction,
      is_charge: charges(show) ? 2 : 1,
      roomprice: show.price,
      roomnumber: show.roomId,
      roomnotice1: show.topic,
      password: show.password,
    }).then(succeeded, report)
    return !!taken || accessTypeOf(show) === RoomAccessType.free
  },

  async begin({ roomId, flowNumber, roomtype, roomtypegroup, appointmentId }) {
    const fields = { GroupId: roomId, flowNumber, roomtype, roomtypegroup, appointment_id: appointmentId }
    const answer = await withLoading('加载中', beginPushedShow(fields))
    if (!answer.GroupInfo) return void toast(reasonOf(answer))
    return {
      recordId: answer.GroupInfo.record_id,
      likes: answer.praiseLike,
      visits: answer.personTime,
      vouchers: Number(answer.count) > 0 ? listOf(answer.coupon) : [],
      courseware: listOf(answer.imagelist),
    }
  },

  report: show => reportPushed(show, 0),

  async close(show) {
    await quietly(reportPushed(show, 9))
    await closePushedShow({ GroupId: show.roomId, record_id: show.recordId })
  },
}

const beginOrSchedule = (show: ShowFacts, schedule?: Schedule, calendarId = '') =>
  beginOrScheduleShow({
    state: schedule ? 2 : 1,
    type: accessTypeOf(show),
    GroupId: show.roomId,
    title: schedule?.title || show.title,
    backcloth: show.cover,
    description: show.introduction,
    price: show.price,
    ptime: schedule?.time ?? show.time,
    calendar_id_yh: schedule?.calendarId ?? calendarId,
    cipher: show.password,
    identify: show.identity,
    roomtype: show.roomtype,
    roomtypegroup: show.roomtypegroup,
    appointment_id: show.appointmentId,
  })

/** Its counts begin anew, unless the anchor has only been away. */
async function beginInteractive(show: ShowFacts, calendarId?: string): Promise<Begun | undefined> {
  const answer = await beginOrSchedule(show, undefined, calendarId)
  const resumed = same(answer.code, BEGUN_BEFORE)
  if (resumed) return { recordId: answer.record_id, resumed }
  return succeeded(answer) ? { recordId: answer.record_id, likes: 0, visits: 0 } : undefined
}

export const interactiveShow: ShowRoad = {
  begin: show => beginInteractive(show),

  async schedule(show, schedule) {
    const answer = await beginOrSchedule(show, schedule)
    if (same(answer.code, BEGUN_BEFORE) || !succeeded(answer)) return false
    void toast('开始前5分钟会提醒你')
    return true
  },

  report: show =>
    reportInteractiveShow({ groupid: show.roomId, visitors: show.visits, praisenum: show.likes, look: show.online }),

  close({ roomId, likes }) {
    closeInteractiveShow({ roomnumber: roomId, praise: likes, visitors: 0 }).then(succeeded, report)
  },
}

/** A computer has none. */
const NO_CALENDAR = '0'

/** Of a live that is anchored from a browser. */
export const browserShow: ShowRoad = {
  begin: show => beginInteractive(show, NO_CALENDAR),
  close: async ({ roomId, likes }) => succeeded(await closeInteractiveShow({ roomnumber: roomId, praise: likes, visitors: 0 })),
}
