import { formatTime, initDate } from '@/core/time'
import { type ArticleContent, articleInfo, countContact } from '@/features/content/articles/api'
import { SHORT_VIDEO } from '@/features/content/works/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { same } from '@/platform/basics'
import { answer, answerDirect, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { goneFor, nicknameOf } from '@server/world/account/blocks'
import { isFavourite, timesKept } from '@server/world/account/favourites'
import { isFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { recordVisit } from '@server/world/account/visits'
import { allArticles, type Article, ARTICLE_CLASSES, articleById, works } from '@server/world/content/articles'
import { businessCards, postscripts } from '@server/world/content/businessCards'
import { contacts, reachOf } from '@server/world/content/reach'
import { articleRow, asPost, contentOf } from '@server/world/content/rows'
import { isMiravel } from '@server/world/memberships/memberships'
import { daysAgo, state } from '@server/world/state'
import { WITHDRAWN } from './articles'

const video = { query: { video_id: 201 }, visitors: true }
examples({
  '/pages/home/article/article-item': { query: { ids: 19 }, visitors: true },
  '/pages/home/article/article-item-new': { query: { ids: 1 }, visitors: true },
  '/pages/feiApp/feiApp': video,
  '/pages/newstyle/newstyle': video,
})

/** "day:viewer:piece" */
const reads = state(() => new Set<string>())

/** A page asks again whenever it shows: that is no new reader. */
export function countRead(piece: { id: number; views: number }, viewer?: Member) {
  const read = [initDate(), viewer?.id, piece.id].join(':')
  if (!reads().has(read)) piece.views++
  reads().add(read)
}

const escaped = (text: string) => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)

function markupOf({ paragraphs, pictures, video, audio }: Article) {
  const [opening, ...rest] = paragraphs.map(text => `<p>${escaped(text)}</p>`)
  const media = [
    ...pictures.map(src => `<img src="${escaped(src)}" alt="">`),
    video && `<video src="${escaped(video)}"></video>`,
    audio && `<audio src="${escaped(audio)}"></audio>`,
  ]
  return [opening, ...media, ...rest].join('')
}

export const wholeContentOf = (article: Article): ArticleContent => ({
  id: article.id,
  ...contentOf(article),
  info: article.written?.info || markupOf(article),
  thumb_type: Number(article.pictures.length > 0),
  article_type: String(article.classId || ''),
  class_id: article.subClassId ?? 0,
  forward_id: String(article.source?.id ?? 0),
})

answer(articleInfo, ({ id }, viewer) => {
  const written = allArticles().find(one => same(one.id, id))
  const article = articleById(id) ?? (written?.authorId === viewer?.id ? written : undefined)
  if (!article) return goneFor(viewer, WITHDRAWN, written?.authorId, written?.source?.authorId)
  countRead(article, viewer)
  recordVisit(viewer, 'article', article.id)

  const { id: member_id, head_img, nickname, verify_types } = memberById(article.authorId)!
  const { source } = article
  const kept = { kind: FavouriteKind.post, id: article.id }
  const reach = reachOf({ memberId: member_id, articleId: article.id })
  const { views, forward, zan, is_zan } = articleRow(article, viewer)
  const isvip = Number(!!viewer && isMiravel(viewer.id))
  return {
    // Seconds for which the page offers a trial: there is none without a membership.
    sin: 0,
    response_data: {
      // What an article has earned is its author's business.
      ...(viewer?.id === member_id ? reach : { tipnum: reach.tipnum }),
      ...wholeContentOf(article),
      member_id,
      member: { member_id, head_img, nickname, is_live: '', verify_types: verify_types.map(String) },
      type_title: ARTICLE_CLASSES.find(({ id }) => id === article.classId)?.title,
      forward_info: source && { nickname: nicknameOf(memberById(source.authorId)), json: [asPost(source)] },
      card: businessCards.find(member_id, article.cardId),
      postscript: postscripts.find(member_id, article.postscriptId),
      created_time: formatTime(article.published),
      views,
      forward,
      zan,
      is_zan,
      collection: timesKept(kept),
      is_collection: Number(isFavourite(viewer?.id, kept)),
      is_attention: isFollowing(viewer?.id, member_id) ? 1 : 2,
      isvip,
    },
  }
})

forMembers(countContact, ({ article_id }, member) => {
  const article = articleById(article_id)
  if (!article) return WITHDRAWN
  const known = contacts().some(one => one.article === article && one.fromId === member.id)
  if (!known && article.authorId !== member.id) contacts().unshift({ article, fromId: member.id, at: daysAgo(0) })
})

answerDirect('main', SHORT_VIDEO, ({ id }) => {
  const work = works().find(one => same(one.id, id))
  if (!work) return refuse('视频不存在')
  return { response_data: { lists: [{ id: work.id, title: work.title, thumb1: work.video, thumb2: work.picture }], ids: id } }
})
