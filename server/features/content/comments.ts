import { ellipsText } from '@/core/text'
import { timestampFormat } from '@/core/time'
import type { ContentBlock } from '@/features/content/articles/api'
import * as api from '@/features/content/comments/api'
import type { Comment } from '@/features/content/comments/thread'
import { InteractionMode } from '@/features/content/interactions/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { same } from '@/platform/basics'
import { readJson, routeText } from '@/platform/routes'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import { examples } from '@server/routeList'
import { face } from '@server/samples/addresses'
import { isShown } from '@server/world/account/blocks'
import { favouritesOf, switchFavourite } from '@server/world/account/favourites'
import { type Member, memberById } from '@server/world/account/members'
import { type Article, articleById, caseById, caseFor } from '@server/world/content/articles'
import { tellMember } from '@server/world/chat/notices'
import { allComments, commentsOn, type PieceComment, pieceComments } from '@server/world/content/comments'
import { earn } from '@server/world/points/tasks'
import { daysAgo, drop, nextId, state } from '@server/world/state'

const data = { id: 1, article_id: 1, member_id: 201, head_img: face(201), nickname: '读者', content: '这句话，我记在便签上了。' }
examples({ '/pages/home/course/moreComment': { query: { data } } })

export const GONE = refuse('内容已删除或下架')

const commentById = (id: unknown) => pieceComments().find(one => same(one.id, id))
/** The whole thread under a comment; under a reply what answers it. */
const repliesTo = (id: unknown) =>
  pieceComments().filter(({ thread, answers }) => [thread, answers].some(one => same(one?.id, id)))

function authorOf({ authorId, anonymous }: PieceComment) {
  const { nickname, head_img } = memberById(authorId) ?? {}
  return anonymous ? { member_id: 0, nickname: '匿名用户', head_img: '' } : { member_id: authorId, nickname, head_img }
}

const shownAuthorOf = (one?: PieceComment) => (one && isShown(one.authorId) ? authorOf(one) : undefined)

export function commentRow(comment: PieceComment): Comment {
  const { id, pieceId, text, pictures, at, thread, answers } = comment
  const answered = shownAuthorOf(answers)
  return {
    ...authorOf(comment),
    id,
    article_id: pieceId,
    content: text,
    imagelist: pictures,
    created_time: at,
    comment: repliesTo(id).length,
    to_member_id: answered?.member_id,
    to_member_name: answered?.nickname,
    to_info: shownAuthorOf(thread),
  }
}

export function talkRow(talk: PieceComment): Comment {
  const { member_id, ...member } = authorOf(talk)
  const { id: talks_id, pieceId: case_id, text: talks_info } = talk
  return {
    id: talks_id,
    talks_id,
    case_id,
    member_id,
    member,
    talks_info,
    addtime: timestampFormat(talk.at),
    replyNumber: repliesTo(talk.id).length,
    countta: repliesTo(talk.id).length,
  }
}

answer(api.articleComments, ({ id, to_id, ...paging }) => {
  const listed = Number(to_id) ? repliesTo(to_id) : commentsOn(Number(id))
  const { data, count } = paged(listed, paging)
  return { response_data: { lists: data.map(commentRow), count } }
})

answer(api.talkReplies, ({ talks_id, ...paging }) => ({
  data: paged(repliesTo(talks_id), paging).data.map(talkRow),
}))

function say(
  member: Member,
  piece: Pick<Article, 'id' | 'authorId' | 'title' | 'paragraphs'> | undefined,
  text: string,
  to: string,
  is_none: string,
  pictures: string[] = [],
) {
  const answers = commentById(to)
  if (!piece || (Number(to) && answers?.pieceId !== piece.id)) return GONE
  if (!text.trim() && !pictures.length) return refuse('评论内容不能为空')
  const said = {
    id: nextId(),
    pieceId: piece.id,
    authorId: member.id,
    text,
    pictures,
    anonymous: same(is_none, 1),
    at: daysAgo(0),
  }
  allComments().unshift({ ...said, answers, thread: answers?.thread ?? answers })
  const page = caseById(piece.id)
    ? routeText('/pages/home/article/case-item', { ids: piece.id })
    : routeText('/pages/min/yisuse/myactive', { type: InteractionMode.replies })
  const about = `《${ellipsText(piece.title || piece.paragraphs[0]!, 20)}》`
  for (const id of new Set([piece.authorId, answers?.authorId])) {
    if (!id || id === member.id) continue
    const did = id === answers?.authorId ? `回复了您在${about}的评论` : `评论了${about}`
    const news = `${authorOf(said).nickname}${did}：${ellipsText(text, 50) || '[图片]'}`
    tellMember(id, { title: '收到新的评论', text: news }, page)
  }
  return { msg: '评论成功', integral: earn(member, 'comment') }
}

forMembers(api.addArticleComment, ({ article_id, content, to_id, is_none }, member) => {
  const { informationText = '', imagelist } = readJson<ContentBlock[]>(content)?.[0] ?? {}
  return say(member, articleById(article_id), String(informationText), to_id, is_none, Array.isArray(imagelist) ? imagelist : [])
})

forMembers(api.addCaseTalk, ({ case_id, talks_info, talks_id, is_none }, member) =>
  say(member, caseById(case_id), talks_info, talks_id, is_none),
)

forMembers(api.deleteArticleComment, ({ id }, member) => {
  const comment = commentById(id)
  if (!articleById(comment?.pieceId) || comment?.authorId !== member.id) return refuse('只能删除自己的评论')
  const isGoing = (one: PieceComment) => [one, one.thread, one.answers].includes(comment)
  // Everybody who has written in this thread may have it open.
  const reading = allComments().filter(one => isGoing(one) || (comment.thread && one.thread === comment.thread))
  drop(allComments(), isGoing)
  const author = articleById(comment.pieceId)!.authorId
  for (const reader of new Set([author, comment.thread?.authorId, ...reading.map(({ authorId }) => authorId)]))
    if (reader && reader !== member.id) refreshScreensOf(reader)
})

/** "member:case" */
export const caseLikes = state(() => new Set<string>())

forMembers(api.likeCase, ({ case_id, type }, member) => {
  const liked = caseById(case_id)
  if (!liked) return GONE
  const key = `${member.id}:${liked.id}`
  if (caseLikes().delete(key)) liked.likes--
  if (!same(type, 1)) return
  caseLikes().add(key)
  liked.likes++
})

forMembers(api.keepCase, ({ case_id, type }, member) => {
  const id = caseFor(member, case_id)?.id
  if (!id) return GONE
  const kept = favouritesOf(member.id).some(one => one.kind === FavouriteKind.case && one.id === id)
  if (kept !== same(type, 1)) switchFavourite(member.id, { kind: FavouriteKind.case, id })
})
