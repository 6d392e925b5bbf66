import { formatTime } from '@/core/time'
import { caseRecordReminder } from '@/features/mine/centre/api'
import * as api from '@/features/orders/caseRecords/api'
import { CASE_FIELDS, MOST_LETTERS } from '@/features/orders/caseRecords/fields'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { type Consultation, consultations, seedConsultations, Status, Use } from '@server/world/counselling/consultations'
import { allServices } from '@server/world/counselling/counsellors'
import { needsClaimedBy } from '@server/world/counselling/needs'
import { caseRecords, type WrittenRecord } from '@server/world/orders/caseRecords'
import { daysAgo, nextId } from '@server/world/state'

const AUTHOR = 101
const REGULAR = 201

seedConsultations(() =>
  [16, 9, 2].map((days, index) => ({
    id: 440 + index,
    clientId: REGULAR,
    serviceId: allServices().find(one => one.counsellorId === AUTHOR)!.id,
    status: Status.finished,
    use: Use.finished,
    secondsLeft: 0,
    paidAt: daysAgo(days),
  })),
)

const as = '13800000101'
examples({
  '/pages/min/an/an': { query: { member_id: REGULAR }, as },
  '/pages/min/an/add': { query: { isType: 1, order_id: 442 }, as },
  '/pages/min/an/item': { query: { order_id: 1 }, as },
  '/pages/min/an/et': { query: { type: 2, isType: 1, order_id: 440 }, as },
})

type Served = Pick<Consultation, 'id' | 'clientId' | 'counsellorId' | 'paidAt'> & { type: number }

const consultationsBy = (member: Member) => consultations().filter(order => order.counsellorId === member.id && order.paidAt)

/** A record is reached only through the orders and the needs that its author has served. */
const servedBy = (member: Member): Served[] => [
  ...consultationsBy(member).map(order => ({ ...order, type: api.CaseRecordType[order.packageId ? 'package' : 'consultation'] })),
  ...needsClaimedBy(member).map(need => ({
    id: need.id,
    clientId: need.member,
    counsellorId: member.id,
    paidAt: need.paidAt!,
    type: api.CaseRecordType.need,
  })),
]
const servedOrder = (member: Member, orderId: string) => servedBy(member).find(order => same(order.id, orderId))

function rowOf(order: Served, { id, notes, at }: WrittenRecord): api.CaseRecord {
  const client = memberById(order.clientId)
  return {
    ...notes,
    id,
    type: order.type,
    order_id: order.id,
    pay_time: formatTime(order.paidAt, 'YYYY-MM-DD HH:MM'),
    created_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
    member_name: client?.nickname,
    member_head_img: client?.head_img,
    to_member_name: memberById(order.counsellorId)?.nickname,
    is_self: 1,
  }
}

const recordsOf = (orders: Served[]) =>
  orders.flatMap(order => (caseRecords().has(order.id) ? rowOf(order, caseRecords().get(order.id)!) : []))

forMembers(api.caseRecordList, ({ member_id, ...paging }, member) => {
  const { count, data } = paged(recordsOf(servedBy(member).filter(order => same(order.clientId, member_id))), paging)
  return { response_data: { count, lists: data } }
})

forMembers(api.caseRecordCheck, ({ order_id }, member) => {
  const record = servedOrder(member, order_id) && caseRecords().get(+order_id)
  return record ? { id: record.id } : refuse('暂无个案记录')
})

forMembers(api.caseRecord, ({ id }, member) => {
  const record = recordsOf(servedBy(member)).find(one => same(one.id, id))
  return record ? { response_data: record } : refuse('个案记录不存在')
})

forMembers(api.saveCaseNotes, (fields, member) => {
  const order = servedOrder(member, fields.order_id)
  const field = CASE_FIELDS.find(({ name }) => fields[name])?.name
  if (!order) return refuse('订单不存在')
  if (!field) return refuse('请输入内容')
  if (!caseRecords().has(order.id)) caseRecords().set(order.id, { id: nextId(), notes: {}, at: daysAgo(0) })
  caseRecords().get(order.id)!.notes[field] = fields[field].slice(0, MOST_LETTERS)
})

const REMINDED_DAYS = 7

forMembers(caseRecordReminder, (_, member) => {
  const { length } = consultationsBy(member).filter(
    ({ id, status, paidAt }) => status === Status.finished && paidAt > daysAgo(REMINDED_DAYS) && !caseRecords().has(id),
  )
  return length ? { msg: `您有${length}个已完成的咨询还没有填写个案记录。` } : refuse('暂无待填写的记录')
})
