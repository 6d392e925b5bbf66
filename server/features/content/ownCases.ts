import { CaseStatus, deleteCase, myCases } from '@/features/content/cases/api'
import { forMembers, paged, refuse } from '@server/frame'
import { caseById, cases } from '@server/world/content/articles'
import { momentText } from '@server/world/orders/rows'
import { same } from '@/platform/basics'

/** Cases are published at once, so none is ever rejected. */
forMembers(myCases, ({ status, ...paging }, member) => {
  const own = cases().filter(({ authorId }) => authorId === member.id && same(status, CaseStatus.published))
  const rows = own.map(({ id, title, picture, points, published }) => ({
    id,
    case_id: id,
    case_title: title,
    case_img: [picture],
    thumb_type: 1,
    integral: points,
    addtime: momentText(published),
  }))
  return paged(rows, paging)
})

forMembers(deleteCase, ({ case_id, id }, member) => {
  const one = caseById(case_id || id)
  if (one?.authorId !== member.id) return refuse('没有找到你的这个案例')
  cases().splice(cases().indexOf(one), 1)
})
