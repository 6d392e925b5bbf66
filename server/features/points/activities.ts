import { formatTime, initDate } from '@/core/time'
import {
  type Activity,
  activityCalendar,
  type ActivityCalendarDay,
  type ActivityCalendarEntry,
  type ActivityCalendarGroup,
  ActivityCalendarKind,
  ActivityKind,
  hotActivities,
} from '@/features/points/activities/api'
import { answer, paged } from '@server/frame'
import { cover, poster } from '@server/samples/addresses'
import { isShown } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { scheduledLives } from '@server/world/live/appointments'
import { isOpenToVisitors, liveProducts, roomOf, rooms } from '@server/world/live/lives'
import { invitationDrives, isOver, participantsOf } from '@server/world/points/invitations'
import { registeredFor } from '@server/world/points/registrations'
import { entriesOf, isRunning, SampleVote, voteById, votes } from '@server/world/points/votes'
import { daysAgo } from '@server/world/state'

const VOTE = 1

interface Linked {
  id: number
  title: string
  /** Unix seconds. */
  at: number
  url: string
  signup: number
}

const at = (inDays: number, hour: number, minute = 0) => new Date(daysAgo(-inDays) * 1000).setHours(hour, minute, 0, 0) / 1000

const linked = (): Linked[] => [
  { id: 1, title: '七天正念练习', at: at(-2, 8), url: '/pages/home/MeditationZone/MeditationZone', signup: 326 },
  {
    id: 2,
    title: '催眠研修班',
    at: at(6, 9, 30),
    url: '/pages/home/bannerDetail/bannerActive/high_course?id=1',
    signup: 48 + registeredFor('1'),
  },
  {
    id: 3,
    title: '正念周末营',
    at: at(9, 14),
    url: '/pages/home/bannerDetail/bannerActive/high_course?id=2',
    signup: 17 + registeredFor('2'),
  },
]

const hot = (id: number, title: string, begins: number, own: Partial<Activity>): Activity => ({
  id,
  title,
  posterimg: poster(id + 10, title),
  kk_start_time1: formatTime(begins, 'MM-DD'),
  kk_start_time2: formatTime(begins, 'HH:MM'),
  show_status: begins > daysAgo(0) ? 1 : 2,
  signup: 0,
  ...own,
})

answer(hotActivities, () => {
  const room = roomOf(3)!
  const vote = voteById(SampleVote.stories)!
  return {
    response_data: [
      ...linked().map(({ id, title, at: begins, url, signup }) =>
        hot(id, title, begins, { acttype: ActivityKind.link, url, signup }),
      ),
      hot(4, '催眠直播间', room.show?.begunAt ?? at(4, 20), {
        acttype: ActivityKind.room,
        signup: 64,
        roomnumber: room.number,
        member_id: room.anchorId,
        is_live: room.show ? 2 : 1,
      }),
      hot(vote.id, vote.title, vote.begins, { acttype: VOTE, signup: entriesOf(vote).length }),
    ].filter(({ member_id }) => isShown(member_id)),
  }
})

type Happening = ActivityCalendarEntry & { at: number }

/** All that runs or is to come. */
const happenings = (): Happening[] => [
  ...votes()
    .filter(isRunning)
    .map(vote => ({
      at: vote.begins,
      acttype: ActivityCalendarKind.vote,
      activity_id: vote.id,
      title: vote.title,
      image: vote.picture,
      signup: entriesOf(vote).length,
      price: 0,
    })),
  ...invitationDrives()
    .filter(drive => !isOver(drive))
    .map(drive => ({
      at: drive.begins,
      acttype: ActivityCalendarKind.invitation,
      activity_id: drive.id,
      title: drive.title,
      image: drive.picture,
      signup: participantsOf(drive).length,
      price: 0,
    })),
  ...linked().map(({ id, title, at, url, signup }) => ({
    at,
    acttype: ActivityCalendarKind.link,
    activity_id: id,
    title,
    image: cover(id + 10),
    signup,
    price: '费用见详情',
    urls: url,
  })),
  ...rooms()
    .filter(room => room.show && isOpenToVisitors(room) && isShown(room.anchorId))
    .map(room => ({
      at: room.show!.begunAt,
      acttype: ActivityCalendarKind.room,
      activity_id: room.anchorId,
      title: room.title,
      image: room.cover,
      name: memberById(room.anchorId)?.nickname,
      price: 0,
      is_live: 2,
      roomnumber: room.number,
      member_id: room.anchorId,
    })),
  ...scheduledLives()
    .filter(({ room, appointment }) => !appointment.show && !appointment.groups?.length && isShown(room.anchorId))
    .map(({ room, appointment }) => ({
      at: appointment.at,
      acttype: ActivityCalendarKind.appointment,
      activity_id: appointment.id,
      title: appointment.title,
      image: appointment.cover ?? room.cover,
      name: memberById(room.anchorId)?.nickname,
      price: appointment.price ?? 0,
    })),
  ...liveProducts()
    .filter(({ running, at = 0, anchorId }) => !running && at > daysAgo(0) && isShown(anchorId))
    .map(({ id, title, at, thumb, anchorId, price }) => ({
      at: at!,
      acttype: ActivityCalendarKind.liveProduct,
      activity_id: id,
      title,
      image: thumb,
      name: memberById(anchorId)?.nickname,
      price,
    })),
]

/** What is running stands under today, whenever it began. */
const dateOf = ({ at }: Happening) => formatTime(Math.max(initDate() / 1000, at))
const hourOf = ({ at }: Happening) => formatTime(at, 'HH:MM')
const yearOf = (one: Happening) => dateOf(one).slice(0, 4)
const each = <Row, T>(rows: readonly Row[], of: (row: Row) => string, make: (name: string, rows: Row[]) => T) =>
  [...new Set(rows.map(of))].map(name =>
    make(
      name,
      rows.filter(row => of(row) === name),
    ),
  )

function dayRow(date: string, rows: Happening[]): ActivityCalendarDay {
  const isToday = date === formatTime(daysAgo(0))
  const tt = isToday ? '今天' : `周${'日一二三四五六'[new Date(`${date}T12:00`).getDay()]}`
  return {
    day: date.slice(5).replace('-', '/'),
    tt,
    data: rows.map(row => {
      const { at, ...entry } = row
      return { ...entry, tt, kk_start_hour: hourOf(row), state: at <= daysAgo(0) ? 2 : 1 }
    }),
  }
}

answer(activityCalendar, fields => {
  const rows = happenings().sort(
    (a, b) => dateOf(a).localeCompare(dateOf(b)) || hourOf(a).localeCompare(hourOf(b)) || a.at - b.at,
  )
  const { count, data } = paged(rows, fields)
  const before = rows[rows.indexOf(data[0]!) - 1]
  const groups = each(data, yearOf, (year, ofYear): ActivityCalendarGroup => ({
    is: Number(!before || yearOf(before) !== year),
    year: `${year}年`,
    data: each(ofYear, dateOf, dayRow),
  }))
  return { response_data: { count, data: groups } }
})
