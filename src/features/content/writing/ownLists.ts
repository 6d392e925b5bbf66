/** What a creator has published, as the page of the own works lists it: articles, videos or cases. */
import type { Judging } from '@/core/answers'
import type { Answer, Numeric, Outcome, PageFields } from '@/core/endpoints'
import { writeArticle } from '@/features/content/articles/article'
import { CaseStatus, deleteCase, myCases } from '@/features/content/cases/api'
import { ArticleStatus } from '@/features/content/forwarding/api'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { deleteArticle, myArticles, type OwnArticle, OwnPieces } from './api'
import { editArticle } from './editing'

interface OwnList {
  kind: 'article' | 'video' | 'case'
  title: string
  /** The button that publishes a new one. */
  action: string
  publish(): unknown
  status: { published: number; rejected: number }
  limit?: number
  ask(
    fields: PageFields & PageFields<'num'> & { status: number; case_type: 1 },
  ): Promise<Answer<{ data: OwnArticle[]; count: Numeric }>>
  edit(row: OwnArticle): unknown
  remove?(row: OwnArticle): Promise<Outcome>
  judging?: Judging
}

const CASE_FORM = '/pages/CreatorCenter/Releasecase/Releasecase'
const WORK_FORM = '/pages/min/yisuse/isuse'

const articles: OwnList = {
  kind: 'article',
  title: '所有文章',
  action: '发布动态',
  publish: writeArticle,
  status: ArticleStatus,
  ask: fields => myArticles({ ...fields, type: OwnPieces.articles }),
  edit: editArticle,
  remove: ({ id }) => deleteArticle({ id }),
}

const lists: Partial<Record<string, OwnList>> = {
  2: {
    kind: 'video',
    title: '我的作品',
    action: '发布作品',
    publish: () => pages.open(WORK_FORM),
    status: ArticleStatus,
    limit: 15,
    ask: fields => myArticles({ ...fields, type: OwnPieces.videos }),
    edit: info => pages.open(WORK_FORM, {}, { note: { info } }),
  },
  3: {
    kind: 'case',
    title: '我的案例',
    action: '发布案例',
    publish: () => pages.open(CASE_FORM),
    status: CaseStatus,
    ask: fields => myCases({ ...fields, type: 2 }),
    edit: ({ case_id }) => pages.open(CASE_FORM, { id: case_id }),
    remove: ({ id, case_id }) => deleteCase({ case_id, id }),
    judging: { refused: reason => toast(`错误：${reason}`) },
  },
}

export const ownList = (type = '') => lists[type] ?? articles
