import * as api from '@/features/counselling/visitors/api'
import { readArchive } from '@/features/counselling/visitors/archiveForm'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { readingFacts, readingsFor } from '@server/world/assessments/readings'
import { mayRead, submissions, testOf } from '@server/world/assessments/submissions'
import { archiveIdOf, archives } from '@server/world/counselling/archives'
import { counsellorById } from '@server/world/counselling/counsellors'
import { needsClaimedBy } from '@server/world/counselling/needs'
import { listedFor, momentText } from '@server/world/orders/rows'
import { earn } from '@server/world/points/tasks'
import { nextId } from '@server/world/state'

const MOST_LETTERS = 10_000

examples({ '/pages/Interviewer/index': { as: '13800000002' }, '/pages/min/Order_center/daiok': { query: { tit: 1 } } })

const visitor = (id: number) => ({ member_id: id, member_name: memberById(id)!.nickname, archive: archiveIdOf(id) })

/** The counsellor's readings, and the reports that they may read; those of a whole group stay with that group. */
function appraisalsFor(counsellor: Member): api.VisitorAppraisal[] {
  if (!counsellorById(counsellor.id)) return []
  const readings = readingsFor(counsellor.id).map(order => ({
    id: order.detail.kind,
    ...readingFacts(order),
    ...visitor(order.member),
  }))
  const reports = submissions()
    .filter(one => one.memberId !== counsellor.id && !one.shareId && mayRead(counsellor, one))
    .map(one => {
      const { id, title, picture } = testOf(one)
      return {
        id,
        submit_id: one.id,
        title,
        thumb: picture,
        created_time: momentText(one.at),
        order_id: 0,
        status: 0,
        group_id: '',
        ...visitor(one.memberId),
      }
    })
  return [...readings, ...reports].sort((a, b) => b.created_time.localeCompare(a.created_time))
}

forMembers(api.visitorAppraisals, (paging, member) => {
  const { count, data } = paged(appraisalsFor(member), paging)
  return { response_data: { count, list: data } }
})

const clientsOf = (counsellor: Member) => [
  ...listedFor(counsellor, 'seller').map(({ order }) => order.member),
  ...needsClaimedBy(counsellor).map(need => need.member),
  ...appraisalsFor(counsellor).map(row => row.member_id),
]

forMembers(api.archiveInfo, ({ member_id }, reader) => {
  const ownerId = member_id ? Number(member_id) : reader.id
  if (ownerId !== reader.id && !clientsOf(reader).includes(ownerId)) return refuse('无权查看该档案')
  const data = archives().get(ownerId)
  return data ? { data } : refuse('暂无档案')
})

// A member has one archive, whichever id is sent.
forMembers(api.saveArchive, ({ content }, member) => {
  if (content.length > MOST_LETTERS || !readArchive(content)) return refuse('档案内容有误')
  const earlier = archiveIdOf(member.id)
  archives().set(member.id, { id: earlier || nextId(), content })
  return { integral: earn(member, 'archive') }
})
