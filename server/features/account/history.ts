import { formatTime } from '@/core/time'
import { deleteHistory, FootprintKind, footprints, HistoryKind, historyRecords } from '@/features/account/personalLists/api'
import { forMembers, paged, refuse } from '@server/frame'
import { cover } from '@server/samples/addresses'
import { articles } from '@server/world/articles'
import { concernTitle, counsellors, memberOf, packages, services } from '@server/world/counsellors'
import { courses } from '@server/world/courses'
import { memberById } from '@server/world/members'
import { cycle, daysAgo, state } from '@server/world/state'
import { courseRow } from '@server/features/courses/courses'

const CLIENT = 1
const hoursAgo = (hours: number) => daysAgo(hours / 24)

/** Newest first. */
const visits = state(() => {
  const seen = [
    articles().map(one => ({
      type: FootprintKind.article,
      objid: one.id,
      title: one.title,
      thumb: one.picture,
      new: one.kind === 'post' ? '1' : '2',
    })),
    services().map(one => ({
      type: FootprintKind.service,
      objid: one.id,
      title: one.title,
      thumb: memberById(one.counsellorId)!.head_img,
    })),
    courses().map(one => ({ type: FootprintKind.course, objid: one.id, title: one.title, thumb: one.picture })),
    counsellors()
      .map(memberOf)
      .map(one => ({ type: FootprintKind.profile, objid: one.id, title: one.nickname, thumb: one.head_img })),
    packages().map(one => ({ type: FootprintKind.package, objid: one.id, title: one.title, thumb: one.picture })),
  ]
  return Array.from({ length: 36 }, (_, index) => ({
    ...cycle<object & { type: number; objid: number }>(seen[cycle([0, 1, 2, 0, 3, 4], index)]!, index),
    memberId: CLIENT,
    at: hoursAgo(0.4 + Math.floor(index / 4) * 24 + (index % 4) * 0.37),
  }))
})

export const visitsOf = (memberId: number) => visits().filter(visit => visit.memberId === memberId)

forMembers(footprints, (fields, member) => {
  const asked = Number(fields.type)
  const own = visitsOf(member.id).filter(({ type }) => asked === FootprintKind.all || asked === type)
  return {
    list: paged(own, fields).data.map(({ memberId, at, type, ...seen }) => ({
      ...seen,
      type: String(type),
      date: formatTime(at),
      time: formatTime(at, 'HH:MM'),
    })),
  }
})

const LIVE_TITLES = ['周三晚间：放松与入睡引导', '考前焦虑，家长可以做什么', '聊聊讨好型：怎样说“不”']

const records = state(() =>
  [
    ...courses()
      .slice(0, 13)
      .map(course => courseRow(course))
      .map(({ id, title, name, cover_thumb, project_type }) => ({
        kind: HistoryKind.course,
        object_id: id,
        title,
        member_name: name,
        cover_thumb,
        project_type,
      })),
    ...services()
      .slice(4, 10)
      .map(service => ({
        kind: HistoryKind.service,
        object_id: service.id,
        title: service.title,
        member_name: memberById(service.counsellorId)!.nickname,
        thumb: service.picture,
        class_name: concernTitle(service.concernId),
        subscribe_type: service.mode === 3 ? 2 : 1,
        advisory_type: service.mode === 1 ? 1 : 2,
        order_status: 0,
      })),
    ...LIVE_TITLES.map((title, index) => ({
      kind: HistoryKind.live,
      object_id: index + 1,
      title,
      member_name: memberById(3)!.nickname,
      thumb: cover(index + 11),
      live_sn: String(26_030_701 + index * 1137),
      project_type: 1,
    })),
  ].map((record, index) => ({
    ...record,
    id: index + 1,
    memberId: CLIENT,
    created_time: formatTime(hoursAgo(2 + index * 9.3), 'YYYY-MM-DD HH:MM'),
  })),
)

const recordsOf = (memberId: number, kind: string) =>
  records().filter(one => one.memberId === memberId && one.kind === Number(kind))

forMembers(historyRecords, ({ type, page, num }, member) => {
  const { count, data } = paged(recordsOf(member.id, type), { page, limit: num })
  return { response_data: { count, lists: data } }
})

forMembers(deleteHistory, ({ type, ids }, member) => {
  const named = recordsOf(member.id, type).filter(({ id }) => ids.split(',').includes(String(id)))
  if (!named.length) return refuse('记录不存在')
  for (const record of named) records().splice(records().indexOf(record), 1)
})
