import { formatTime } from '@/core/time'
import * as api from '@/features/mine/lists/api'
import { same } from '@/platform/basics'
import { forMembers, paged } from '@server/frame'
import { isShown } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { footprints, history, type Visited } from '@server/world/account/visits'
import { articleById } from '@server/world/content/articles'
import { concernTitle, packageById, serviceById } from '@server/world/counselling/counsellors'
import { ifSellerShown } from '@server/world/counselling/shelf'
import { courseById } from '@server/world/courses/courses'
import { courseRow } from '@server/world/courses/rows'
import { liveProducts } from '@server/world/live/lives'
import { drop } from '@server/world/state'

const pictured = (seen?: { title: string; picture: string }) => seen && { title: seen.title, thumb: seen.picture }

/** Nothing, where what was visited is gone. */
const FOOTPRINTS: Record<Visited, (id: number) => Partial<api.Footprint> | undefined> = {
  article(id) {
    const article = articleById(id)
    return article && { ...pictured(article), new: article.kind === 'post' ? '1' : '2' }
  },
  service(id) {
    const service = ifSellerShown(serviceById(id))
    return service && { title: service.title, thumb: memberById(service.counsellorId)?.head_img }
  },
  package: id => pictured(ifSellerShown(packageById(id))),
  course: id => pictured(ifSellerShown(courseById(id))),
  profile(id) {
    const member = isShown(id) ? memberById(id) : undefined
    return member && { title: member.nickname, thumb: member.head_img }
  },
}

forMembers(api.footprints, (fields, member) => {
  const rows = footprints().flatMap(({ memberId, kind, objectId, at }) => {
    const type = api.FootprintKind[kind]
    const wanted = +fields.type === api.FootprintKind.all || +fields.type === type
    const seen = memberId === member.id && wanted && FOOTPRINTS[kind](objectId)
    return seen ? { ...seen, objid: objectId, type: String(type), date: formatTime(at), time: formatTime(at, 'HH:MM') } : []
  })
  return { list: paged(rows, fields).data }
})

const RECORDS: Record<keyof typeof api.HistoryKind, (id: number) => Partial<api.HistoryRecord> | undefined> = {
  course(id) {
    const course = ifSellerShown(courseById(id))
    if (!course) return
    const { title, name, cover_thumb, project_type } = courseRow(course)
    return { title, member_name: name, cover_thumb, project_type }
  },
  service(id) {
    const service = ifSellerShown(serviceById(id))
    if (!service) return
    return {
      ...pictured(service),
      member_name: memberById(service.counsellorId)?.nickname,
      class_name: concernTitle(service.concernIds[0] ?? 0),
      subscribe_type: service.mode === 3 ? 2 : 1,
      advisory_type: service.mode === 1 ? 1 : 2,
      order_status: 0,
    }
  },
  live(id) {
    const live = liveProducts().find(product => product.id === id && isShown(product.anchorId))
    if (!live) return
    const { title, thumb, anchorId } = live
    const live_sn = String(26_029_564 + id * 1137)
    return { title, member_name: memberById(anchorId)?.nickname, thumb, live_sn, project_type: 1 }
  },
}

const historyOf = (member: Member, type: string) =>
  history().filter(({ memberId, kind }) => memberId === member.id && same(api.HistoryKind[kind], type))

forMembers(api.historyRecords, ({ type, ...paging }, member) => {
  const rows = historyOf(member, type).flatMap(({ id, kind, objectId, at }) => {
    const seen = RECORDS[kind](objectId)
    return seen ? { ...seen, id, object_id: objectId, created_time: formatTime(at, 'YYYY-MM-DD HH:MM') } : []
  })
  const { count, data } = paged(rows, paging)
  return { response_data: { count, lists: data } }
})

forMembers(api.deleteHistory, ({ type, ids }, member) => {
  const named = historyOf(member, type).filter(({ id }) => ids.split(',').includes(String(id)))
  for (const visit of named) drop(history(), one => one === visit)
})
