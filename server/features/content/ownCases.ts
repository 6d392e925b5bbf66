import { CaseStatus, deleteCase, myCases } from '@/features/content/cases/api'
import { ArticleStatus } from '@/features/content/forwarding/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { allCases } from '@server/world/content/articles'
import { tellReaders } from '@server/world/content/publishing'
import { momentText } from '@server/world/orders/rows'
import { drop } from '@server/world/state'

/** A case is published at once, and rejected only when it is taken down. */
forMembers(myCases, ({ status, ...paging }, member) => {
  const own = allCases().filter(
    ({ authorId, deleted, rejection }) =>
      authorId === member.id && !deleted && same(status, rejection ? CaseStatus.rejected : CaseStatus.published),
  )
  const rows = own.map(({ id, title, picture, points, published, rejection }) => ({
    id,
    case_id: id,
    case_title: title,
    case_img: [picture],
    thumb_type: 1,
    integral: points,
    addtime: momentText(published),
    // The card on this list reads `status` as an article's.
    ...(rejection && { status: ArticleStatus.rejected, remarks: rejection }),
  }))
  return paged(rows, paging)
})

forMembers(deleteCase, ({ case_id, id }, member) => {
  const one = allCases().find(one => same(one.id, case_id || id) && one.authorId === member.id && !one.deleted)
  if (!one) return refuse('没有找到你的这个案例')
  if (!one.readers.size) return drop(allCases(), other => other === one)
  one.deleted = true
  tellReaders(one)
})
