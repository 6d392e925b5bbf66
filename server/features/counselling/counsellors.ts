import { facultyList } from '@/features/counselling/counsellors/api'
import { answer, paged } from '@server/frame'
import { teacherRow } from '@server/world/counselling/counsellorRows'
import { counsellors } from '@server/world/counselling/counsellors'
import { mentions } from '@server/world/keywords'

answer(facultyList, ({ keywords, ...paging }, viewer) => {
  const teachers = counsellors()
    .map(counsellor => teacherRow(counsellor, viewer))
    .filter(({ name, project_list }) => project_list && mentions(keywords, name ?? '', project_list))
  return { title: '师资力量', ...paged(teachers, paging.num ? paging : { num: String(teachers.length) }) }
})
