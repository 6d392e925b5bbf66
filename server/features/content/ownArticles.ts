import { ArticleStatus } from '@/features/content/forwarding/api'
import { deleteArticle, myArticles, type OwnArticle, OwnPieces } from '@/features/content/writing/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { allArticles, type Article, articles, drafts } from '@server/world/content/articles'
import { reachOf } from '@server/world/content/reach'
import { articleRow } from '@server/world/content/rows'
import { momentText } from '@server/world/orders/rows'
import { drop } from '@server/world/state'
import { ownVideos } from './works'

examples({ '/pages/min/yisuse/components/writeArticlelist': { as: '13800000002' } })

const LISTS: Record<string, () => Article[]> = {
  [ArticleStatus.published]: articles,
  [ArticleStatus.rejected]: () => allArticles().filter(({ rejection }) => rejection),
  [ArticleStatus.draft]: drafts,
}

const ownRow = (article: Article, status: string): OwnArticle => ({
  ...articleRow(article),
  article_type: article.classId || '',
  class_id: article.subClassId ?? 0,
  card_id: article.cardId,
  postscript_id: article.postscriptId,
  status,
  remarks: article.rejection,
  type_id: 1,
  forward_id: article.source?.id ?? 0,
  created_time: momentText(article.published),
  ...reachOf({ memberId: article.authorId, articleId: article.id }),
})

forMembers(myArticles, ({ type, status, ...paging }, member) => {
  if (same(type, OwnPieces.videos)) return paged(ownVideos(member, status), paging)
  const listed = LISTS[status]?.() ?? []
  const own = listed.filter(one => one.authorId === member.id).sort((a, b) => b.published - a.published)
  const { count, data } = paged(own, paging)
  return { count, data: data.map(article => ownRow(article, status)) }
})

/** With a `status` only what still has it: a draft that has been published meanwhile is no draft any more. */
forMembers(deleteArticle, ({ id, status }, member) => {
  const listed = status ? (LISTS[status]?.() ?? []) : [...drafts(), ...allArticles()]
  const going = listed.find(one => same(one.id, id) && one.authorId === member.id)
  if (!going) return refuse('没有找到你的这篇文章')
  for (const list of [drafts(), allArticles()]) drop(list, one => one === going)
  return { msg: '删除成功' }
})
