import { AGREE, applyForWriteOff, decideWriteOff, writeOffNotices } from '@/features/kit/notices/api'
import * as api from '@/features/orders/records/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { finish } from '@server/world/counselling/consultationSteps'
import {
  type Consultation,
  consultations,
  isParty,
  paymentOf,
  Refund,
  Status,
  useUp,
} from '@server/world/counselling/consultations'
import { changed } from '@server/world/orders/orders'
import { consultationFields, momentText } from '@server/world/orders/rows'
import { Seeded } from '@server/world/orders/seeds'
import { daysAgo, nextId, state } from '@server/world/state'
import { storeById } from '@server/world/stores/stores'

const SESSION_SECONDS = 3600
const TOO_FEW = refuse('剩余可核销次数不足')
const NO_CASE = refuse('套餐不存在')

/** A package whose sessions are held in a store, and written off there. */
interface OnSiteCase {
  id: number
  order: Consultation
  /** Sessions left: they follow from the order's time. */
  readonly left: number
}

interface Request {
  id: number
  of: OnSiteCase
  applicant: number
  times: number
  outcome: 'open' | 'agreed' | 'refused'
  remark: string
  /** Unix seconds. */
  at?: number
  /** The applicant has been told the outcome. */
  told?: boolean
}

const caseOf = (id: number, order: Consultation): OnSiteCase => ({
  id,
  order,
  get left() {
    return order.status === Status.paid ? Math.ceil(order.secondsLeft / SESSION_SECONDS) : 0
  },
})

export const onSiteCases = state(() => consultations().flatMap(order => (order.id === Seeded.onSite ? caseOf(1, order) : [])))

/** The oldest first. */
export const writeOffRequests = state<Request[]>(() => {
  const past = { of: onSiteCases()[0]!, told: true, remark: '' }
  return [
    { ...past, id: 101, applicant: 2, times: 2, outcome: 'refused', remark: '这周只做了一次', at: daysAgo(13) },
    { ...past, id: 102, applicant: 2, times: 1, outcome: 'agreed', at: daysAgo(12.9) },
    { ...past, id: 103, applicant: 1, times: 1, outcome: 'agreed', at: daysAgo(6) },
  ]
})

const casesOf = (member: Member) => onSiteCases().filter(({ order }) => isParty(member, order))
const caseById = (member: Member, id: string) => casesOf(member).find(one => same(one.id, id))
const statusOf = ({ left }: OnSiteCase) => (left ? api.CaseStatus.inProgress : api.CaseStatus.finished)
const counsellorOf = ({ order }: OnSiteCase) => memberById(order.counsellorId)!
const awaits = (member: Member, { of, applicant, outcome }: Request) =>
  outcome === 'open' && applicant !== member.id && isParty(member, of.order)
const STATES = { open: api.WriteOffState.waiting, agreed: api.WriteOffState.agreed, refused: api.WriteOffState.refused }

forMembers(api.onSiteCaseList, (paging, member) => {
  const rows = casesOf(member).map(one => ({
    ...consultationFields(one.order),
    case_id: one.id,
    sn: one.order.sn,
    member_id: one.order.clientId,
    to_member_id: one.order.counsellorId,
    is_case: 1,
    project_name: one.order.title,
    lecturer_name: counsellorOf(one).nickname,
    head_img: counsellorOf(one).head_img,
    is_lecturer: Number(counsellorOf(one) === member),
    status: statusOf(one),
    status_str: one.left ? '进行中' : '已完成',
    zxtimes: one.left,
  }))
  return paged(rows, paging)
})

forMembers(api.caseDetail, ({ case_id }, member) => {
  const one = caseById(member, case_id)
  if (!one) return NO_CASE
  const { title, storeId } = one.order
  const sponsor_name = storeById(storeId)?.name ?? ''
  return { data: { title, lecturer_name: counsellorOf(one).nickname, zxtimes: one.left, sponsor_name, status: statusOf(one) } }
})

forMembers(api.writeOffApplications, (fields, member) => {
  const of = caseById(member, fields.case_id)
  if (!of) return NO_CASE
  const rows = writeOffRequests()
    .filter(request => request.of === of)
    .map(request => ({
      id: request.id,
      head_img: memberById(request.applicant)?.head_img,
      name: memberById(request.applicant)?.nickname,
      times: request.times,
      apply_time: momentText(request.at),
      status: STATES[request.outcome],
      is_operable: Number(awaits(member, request)),
    }))
  return paged(rows.reverse(), fields)
})

const tellOther = ({ id, order }: OnSiteCase, text: string) =>
  changed(paymentOf(order), {
    buyer: text,
    others: text,
    page: routeText('/pages/min/order/writeoffList', { case_id: id }),
  })

forMembers(applyForWriteOff, (fields, member) => {
  const of = caseById(member, fields.case_id)
  const times = Number(fields.times)
  if (!of) return NO_CASE
  if (!Number.isInteger(times) || times < 1 || times > of.left) return TOO_FEW
  if (writeOffRequests().some(other => other.of === of && other.outcome === 'open')) return refuse('已有核销申请等待处理')
  writeOffRequests().push({ id: nextId(), of, applicant: member.id, times, outcome: 'open', remark: '', at: daysAgo(0) })
  tellOther(of, `${member.nickname}申请核销“${of.order.title}”${times}次，请您确认。`)
  return { msg: '申请已提交，请等待对方确认' }
})

forMembers(decideWriteOff, ({ case_id, type, remark }, member) => {
  const request = writeOffRequests().find(one => same(one.id, case_id) && awaits(member, one))
  if (!request) return refuse('该申请不存在或已处理')
  if (same(type, AGREE)) {
    const { of, times } = request
    if (times > of.left) return TOO_FEW
    if (of.order.refund === Refund.underReview) return refuse('退款审核中')
    request.outcome = 'agreed'
    useUp(of.order, times * SESSION_SECONDS)
    // `finish` tells the other party itself.
    if (!of.left) return finish(of.order)
    tellOther(of, `${member.nickname}确认“${of.order.title}”核销${times}次，还剩${of.left}次。`)
  } else if (remark.trim()) {
    Object.assign(request, { outcome: 'refused', remark })
    tellOther(request.of, `${member.nickname}拒绝了“${request.of.order.title}”的核销申请：${remark}`)
  } else return refuse('请填写拒绝理由')
})

// An outcome is told once, and before the requests that wait.
forMembers(writeOffNotices, (_, member) => {
  const news = writeOffRequests().find(({ applicant, outcome, told }) => applicant === member.id && outcome !== 'open' && !told)
  if (news) news.told = true
  const requests = news ? [news] : writeOffRequests().filter(one => awaits(member, one))
  return {
    data: requests.map(({ id, of, applicant, times, outcome, remark }) => ({
      id,
      type: STATES[outcome],
      name: memberById(applicant)?.nickname,
      title: of.order.title,
      times,
      remain: of.left,
      remark,
    })),
  }
})

examples({
  '/pages/min/order/writeoffList': { query: { case_id: 1 } },
  '/pages/min/order/casedetail': { query: { case_id: 1 } },
})
