import { succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { ArticleStatus, HeartConvert } from '@/features/content/forwarding/api'
import { isPost } from '@/features/kit/routes/openers'
import { emitter, same } from '@/platform/basics'
import { agrees, toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import type { OwnArticle } from './api'

interface Saved {
  id?: Numeric
  json: string
  article_type?: Numeric
  class_id?: Numeric
  /** An `ArticleStatus`. */
  status: number
}
/**
 * For an editor that waits under another page with the same article: old text must not overwrite newer text, and what was
 * deleted is saved as a new article.
 */
export const changes = emitter<{ saved: [Saved]; deleted: [id: Numeric] }>()

/** Asks the author before a published piece becomes a draft, which takes it out of its readers' sight. */
export const mayBecomeDraft = async (status?: Numeric) =>
  !same(status, ArticleStatus.published) || (await agrees('这篇内容已经发布。存为草稿后，读者将看不到它，确定吗？'))

/** Whether a piece is a shorter note: published without a topic. A draft without one may still become an article. */
const isNote = ({ status, article_type }: OwnArticle) => same(status, ArticleStatus.published) && !Number(article_type)

/** Opens an own article in its editor. A post is turned into an article first. */
export async function editArticle(row: OwnArticle) {
  let infos = row
  if (isPost(row)) {
    const answer = await withLoading('加载中', HeartConvert({ id: row.id }))
    if (!succeeded(answer)) return
    if (!answer.data) return void toast(UNREADABLE)
    infos = { ...answer.data, status: row.status }
  }
  pages.open('/pages/min/yisuse/writeArticle', isNote(row) ? {} : { istype: 2 }, { note: { infos } })
}
