import { bookableTimes, scheduledTimes } from '@/features/counselling/slots/api'
import { type TimeSelection, weekdayNames } from '@/features/counselling/slots/grid'
import * as api from '@/features/counselling/times/api'
import { same } from '@/platform/basics'
import { answer, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { isSlot, offeredWeek, ServicePlace, weeklyEntries, type WeeklyEntry } from '@server/world/counselling/calendar'
import { takenWeek } from '@server/world/counselling/consultations'
import { counsellorById } from '@server/world/counselling/counsellors'
import { drop, nextId } from '@server/world/state'

const NO_ENTRY = refuse('该时间段不存在')
const placeOf = (type: string) => (same(type, ServicePlace.offline) ? ServicePlace.offline : ServicePlace.online)

answer(bookableTimes, ({ member_id, type, is_new }) => {
  const counsellor = counsellorById(member_id)
  if (!counsellor) return refuse('咨询师不存在')
  function worded(week: TimeSelection[]) {
    const days = week.map(({ day, time }) => ({ date: day, time_range: time }))
    return is_new === '2' ? days[0]! : days
  }
  const [offered, taken] = [offeredWeek(counsellor.id, placeOf(type)), takenWeek(counsellor.id)]
  return { response_data: { detail_list: worded(offered), order_detail_list: worded(taken) } }
})

forMembers(scheduledTimes, (_, member) => ({ response_data: { lists: takenWeek(member.id).filter(({ time }) => time.length) } }))

const entriesOf = (member: Member) => weeklyEntries().filter(entry => entry.counsellorId === member.id)
const entryOf = (member: Member, id: string) => entriesOf(member).find(entry => same(entry.id, id))

const entryRow = ({ id, weekdays, slots, on, place }: WeeklyEntry): api.WeeklyTimeEntry => ({
  id,
  week: weekdays.join(','),
  time_range: slots.join(','),
  status: Number(on),
  type: place,
})

forMembers(api.weeklyTimes, ({ type }, member) => ({
  response_data: entriesOf(member)
    .filter(entry => entry.place === placeOf(type))
    .map(entry => ({ ...entryRow(entry), week: weekdayNames(entry.weekdays) })),
}))

forMembers(api.weeklyTime, ({ id }, member) => {
  const entry = entryOf(member, id)
  return entry ? { response_data: entryRow(entry) } : NO_ENTRY
})

forMembers(api.saveWeeklyTime, ({ id, week, time_range, type }, member) => {
  if (!counsellorById(member.id)) return refuse('认证成为咨询师后才能设置预约时间')
  if (!time_range.split(',').every(isSlot)) return refuse('请选择时间段')
  if (!/^[1-7](,[1-7])*$/.test(week)) return refuse('请选择重复的星期')
  const times = { place: placeOf(type), weekdays: week.split(',').map(Number), slots: time_range.split(',') }
  if (!id) return void weeklyEntries().push({ ...times, id: nextId(), counsellorId: member.id, on: true })
  const entry = entryOf(member, id)
  return entry ? void Object.assign(entry, times) : NO_ENTRY
})

forMembers(api.setWeeklyTime, ({ id, status }, member) => {
  const entry = entryOf(member, id)
  if (!entry) return NO_ENTRY
  if (same(status, api.DELETED)) drop(weeklyEntries(), one => one === entry)
  else entry.on = status === '1'
  return { response_data: 1 }
})

const as = '13800000002'
examples({
  '/pages/min/Store-management/y-time': { query: { page: 1 }, as },
  '/pages/min/creatTime/creatTime': { query: { page: 1, del: api.DELETED, listID: 1 }, as },
  '/pages/counsel/releaseCounsel/selectCounselTime': { query: { set_range_time: 60, type: 1 }, as },
})
