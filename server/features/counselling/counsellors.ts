import { facultyList } from '@/features/counselling/counsellors/api'
import { APPROVED, REFUSED, decideAffiliation } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { teacherRow } from '@server/world/counselling/counsellorRows'
import { counsellors } from '@server/world/counselling/counsellors'
import { mentions } from '@server/world/keywords'
import { daysAgo } from '@server/world/state'
import { affiliations, storeById } from '@server/world/stores/stores'

answer(facultyList, ({ keywords, ...paging }, viewer) => {
  const teachers = counsellors()
    .map(counsellor => teacherRow(counsellor, viewer))
    .filter(({ name, project_list }) => project_list && mentions(keywords, name ?? '', project_list))
  return { title: '师资力量', ...paged(teachers, { num: String(teachers.length), ...paging }) }
})

forMembers(decideAffiliation, ({ aff_id, status }, member) => {
  const application = affiliations().find(({ id }) => same(id, aff_id))
  if (!application || storeById(application.storeId)?.ownerId !== member.id) return refuse('申请不存在')
  if (application.decided) return refuse('该申请已处理')
  if (![APPROVED, REFUSED].includes(+status)) return refuse('参数错误')
  Object.assign(application, { status: +status, decided: daysAgo(0) })
})
