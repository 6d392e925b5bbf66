import * as api from '@/features/orders/writeOff/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { memberById } from '@server/world/members'
import { nextId, state } from '@server/world/state'

interface OnSiteCase {
  id: number
  title: string
  client: number
  counsellor: number
  /** Sessions left. */
  left: number
}

interface Request {
  id: number
  of: OnSiteCase
  applicant: number
  times: number
  outcome: 'open' | 'agreed' | 'refused'
  remark: string
  /** The applicant has been told the outcome. */
  told?: boolean
}

export const onSiteCases = state<OnSiteCase[]>(() => [
  { id: 1, title: '情绪疏导面询套餐（8次）', client: 1, counsellor: 2, left: 6 },
])
export const writeOffRequests = state<Request[]>(() => [])

const takesPart = (id: number, { client, counsellor }: OnSiteCase) => id === client || id === counsellor
const awaits = (id: number, { of, applicant, outcome }: Request) => outcome === 'open' && applicant !== id && takesPart(id, of)

forMembers(api.applyForWriteOff, (fields, member) => {
  const of = onSiteCases().find(one => same(one.id, fields.case_id) && takesPart(member.id, one))
  const times = Number(fields.times)
  if (!of) return refuse('套餐不存在')
  if (!Number.isInteger(times) || times < 1 || times > of.left) return refuse('剩余可核销次数不足')
  if (writeOffRequests().some(other => other.of === of && other.outcome === 'open')) return refuse('已有核销申请等待处理')
  writeOffRequests().push({ id: nextId(), of, applicant: member.id, times, outcome: 'open', remark: '' })
  return { msg: '申请已提交，请等待对方确认' }
})

forMembers(api.decideWriteOff, ({ case_id, type, remark }, member) => {
  const request = writeOffRequests().find(one => same(one.id, case_id) && awaits(member.id, one))
  if (!request) return refuse('该申请不存在或已处理')
  if (same(type, api.AGREE)) {
    request.outcome = 'agreed'
    request.of.left -= request.times
  } else if (remark.trim()) Object.assign(request, { outcome: 'refused', remark })
  else return refuse('请填写拒绝理由')
})

// An outcome is told once, and before the requests that wait.
forMembers(api.writeOffNotices, (_, member) => {
  const news = writeOffRequests().find(({ applicant, outcome, told }) => applicant === member.id && outcome !== 'open' && !told)
  if (news) news.told = true
  const requests = news ? [news] : writeOffRequests().filter(one => awaits(member.id, one))
  return {
    data: requests.map(({ id, of, applicant, times, outcome, remark }) => ({
      id,
      type: { open: 1, agreed: 2, refused: 3 }[outcome],
      name: memberById(applicant)?.nickname,
      title: of.title,
      times,
      remain: of.left,
      remark,
    })),
  }
})
