import { openArticle } from '@/features/content/articles/article'
import { PACKAGE, SERVICE } from '@/features/counselling/counsellors/routes'
import { openCourse } from '@/features/courses/cards/openCourse'
import { pages } from '@/platform/pages'
import type { Work } from './api'

const openers: Record<string, (work: Work) => unknown> = {
  1: openArticle,
  2: ({ id }) => pages.open('/pages/home/article/article-item', { ids: id }),
  3: ({ id }) => pages.open(SERVICE, { id }),
  4: ({ id }) => pages.open(PACKAGE, { id }),
  5: openCourse,
}

export const openWork = (work: Work) => openers[Number(work.type_id)]?.(work)
