import { openCourse } from '@/features/kit/routes/openCourse'
import { openArticle } from '@/features/kit/routes/openers'
import { PACKAGE, SERVICE } from '@/features/kit/routes/openProfile'
import { pages } from '@/platform/pages'
import type { Work } from './api'

const openers: Record<string, (work: Work) => unknown> = {
  1: openArticle,
  2: ({ id }) => openArticle({ id, new: 1 }),
  3: ({ id }) => pages.open(SERVICE, { id }),
  4: ({ id }) => pages.open(PACKAGE, { id }),
  5: openCourse,
}

export const openWork = (work: Work) =>
  work.case_id ? pages.open('/pages/home/article/case-item', { ids: work.case_id }) : openers[Number(work.type_id)]?.(work)
