import { formatTime } from '@/core/time'
import * as api from '@/features/money/admissions/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { flyer } from '@server/samples/addresses'
import type { Member } from '@server/world/account/members'
import { campById, isOver } from '@server/world/courses/camps'
import { endOf } from '@server/world/courses/offlineCourses'
import { relativesOf } from '@server/world/courses/relatives'
import { daysAgo, state } from '@server/world/state'

const NO_BATCH = refuse('门票不存在')
const timeOf = (at: number) => formatTime(at, 'YYYY-MM-DD HH:MM')
/** Half past nine on that day. */
const morningIn = (days: number) => new Date(daysAgo(-days) * 1000).setHours(9, 30, 0, 0) / 1000

/** Tickets of the same `kind` admit to a class. */
const classes = state(() => [
  { id: 1, kind: 1, title: '正念减压 · 北京场', at: morningIn(9), address: '北京市东城区安心路18号' },
  { id: 2, kind: 1, title: '正念减压 · 上海场', at: morningIn(23), address: '上海市静安区和风路6号' },
  { id: 3, kind: 1, title: '正念减压 · 首期', at: morningIn(-14), address: '北京市东城区安心路18号' },
  { id: 4, kind: 2, title: '亲子沟通 · 周末班', at: morningIn(5), address: '北京市东城区安心路18号' },
])
const classById = (id: unknown) => classes().find(one => same(one.id, id))

const batches = state(() => [
  { id: 1, owner: 1, kind: 1, title: '正念减压工作坊', total: 3, expiresAt: daysAgo(-120) },
  { id: 2, owner: 1, kind: 2, title: '亲子沟通体验课', total: 1, expiresAt: daysAgo(-45) },
  { id: 3, owner: 1, kind: 3, title: '催眠入门公开课', total: 2, expiresAt: daysAgo(30) },
  { id: 4, owner: 4, kind: 1, title: '正念减压工作坊', total: 2, expiresAt: daysAgo(-90) },
])
const batchesOf = (member: Member) => batches().filter(({ owner }) => owner === member.id)
const batchOf = (member: Member, id: string) => batchesOf(member).find(batch => same(batch.id, id))

/** The newest first. */
const uses = state(() => [
  { batch: 2, classId: 4, name: '林晓', mobile: '13800000001', at: daysAgo(2) },
  { batch: 1, classId: 3, name: '林晓', mobile: '13800000001', at: daysAgo(20) },
])
const usesOf = (...of: { id: number }[]) => uses().filter(use => of.some(({ id }) => id === use.batch))

const recordsOf = (...of: { id: number }[]) =>
  usesOf(...of).map(({ classId, name, mobile, at }) => ({
    classtitle: classById(classId)!.title,
    nickname: name,
    put_mobile: mobile,
    taketime: timeOf(at),
    project_time: timeOf(classById(classId)!.at),
  }))

forMembers(api.myTickets, (fields, member) =>
  paged(
    batchesOf(member).map(batch => ({
      vote_id: batch.kind,
      evu_id: batch.id,
      vote_title: batch.title,
      num: batch.total,
      over: batch.total - usesOf(batch).length,
      validity: formatTime(batch.expiresAt),
      is_live: Number(batch.expiresAt > daysAgo(0)),
    })),
    fields,
  ),
)

forMembers(api.myTicketUses, (fields, member) => paged(recordsOf(...batchesOf(member)), fields))

forMembers(api.usesOfBatch, (fields, member) => {
  const batch = batchOf(member, fields.evu_id)
  return batch ? paged(recordsOf(batch), fields) : NO_BATCH
})

forMembers(api.ticketClasses, ({ evu_id }, member) => {
  const batch = batchOf(member, evu_id)
  if (!batch) return NO_BATCH
  const data = classes()
    .filter(({ kind }) => kind === batch.kind)
    .map(({ id, title, at, address }) => ({ id, title, address, starttime: timeOf(at), is_live: Number(at > daysAgo(0)) }))
  return { data, tips: '门票使用后不可撤回，请提前15分钟到场签到。' }
})

forMembers(api.spendTicket, ({ evu_id, class_id, name, mobile }, member) => {
  const batch = batchOf(member, evu_id)
  const chosen = classById(class_id)
  if (!batch) return NO_BATCH
  if (batch.expiresAt <= daysAgo(0)) return refuse('门票已过期')
  if (usesOf(batch).length >= batch.total) return refuse('门票已用完')
  if (chosen?.kind !== batch.kind || chosen.at <= daysAgo(0)) return refuse('该场次不可报名')
  if (!name.trim() || mobile.length < 5) return refuse('请填写学员姓名和联系方式')
  if (usesOf(...batchesOf(member)).some(use => use.classId === chosen.id && use.name === name && use.mobile === mobile))
    return refuse('该学员已报名此场次')
  uses().unshift({ batch: batch.id, classId: chosen.id, name, mobile, at: daysAgo(0) })
})

answer(api.healingCamp, ({ id }, member) => {
  const camp = campById(id)
  if (!camp) return refuse('活动不存在')
  const { course, summary, places, signedIn } = camp
  const coming = member ? relativesOf(member).filter(relative => signedIn.has(relative.id)) : []
  return {
    data: {
      status: isOver(camp) ? api.CampStatus.ended : api.CampStatus.running,
      endtime: endOf(course),
      thumbs: [flyer(camp.id, course.title, summary)],
      sign: coming.map(({ name, mobile }) => ({ name, mobile })),
      sign_ids: coming.map(relative => relative.id),
      num: places,
      share: { title: course.title, desc: summary, img: course.picture },
    },
  }
})

examples({
  '/pages/min/Electronicticket/item': { query: { vote_id: 1 } },
  '/pages/min/roll_package/huoim': { query: { open_id: 1 }, as: '13800000003', visitors: true },
})
