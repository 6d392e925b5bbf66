import { inCny } from '@/core/money'
import {
  BOOKS_BOUGHT,
  type Dynamic,
  dynamics,
  type Interaction,
  InteractionMode,
  interactions,
} from '@/features/content/interactions/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { same } from '@/platform/basics'
import { forMembers, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { cover } from '@server/samples/addresses'
import { isShown } from '@server/world/account/blocks'
import { everythingKept } from '@server/world/account/favourites'
import { type Member, memberById } from '@server/world/account/members'
import { type Article, articleById, articles, works } from '@server/world/content/articles'
import { type PieceComment, pieceComments } from '@server/world/content/comments'
import { asPost, contentOf, likes } from '@server/world/content/rows'
import { courseById } from '@server/world/courses/courses'
import { booksBoughtBy } from '@server/world/money/books'
import { momentText } from '@server/world/orders/rows'
import { commentRow } from './comments'

const counsellor = { as: '13800000002' }
examples({
  '/pages/min/yisuse/myactive': { ...counsellor, query: { type: InteractionMode.replies } },
  '/pages/min/yisuse/cond/cond': counsellor,
})

interface Happening {
  /** Unix seconds. */
  at: number
  row: Interaction
}

const aboutArticle = ({ id, kind, title, paragraphs }: Article): Interaction => ({
  type: 1,
  is_old: Number(kind === 'post'),
  article_id: id,
  title: title || paragraphs[0],
})
const doneBy = (memberId: number): Interaction => {
  const { nickname, head_img } = memberById(memberId) ?? {}
  return { member_id: memberId, nickname, head_img }
}
const textOf = ({ text }: PieceComment) => text || '[图片]'

const likesOf = (member: Member) =>
  [...likes()].flatMap(([key, at]) => {
    const [by, id] = key.split(':').map(Number) as [number, number]
    const article = articleById(id)
    return article?.authorId === member.id && by !== member.id && isShown(by) ? [{ article, by, at }] : []
  })

/** What a member has made, by the kind under which others keep it. */
const KEPT: Record<number, (id: number) => { authorId: number; about: Interaction } | undefined> = {
  [FavouriteKind.post](id) {
    const article = articleById(id)
    return article && { authorId: article.authorId, about: aboutArticle(article) }
  },
  [FavouriteKind.video](id) {
    const work = works().find(one => one.id === id)
    return work && { authorId: work.authorId, about: { type: 2, article_id: id, title: work.title } }
  },
  [FavouriteKind.course](id) {
    const course = courseById(id)
    return course && { authorId: course.teacherId, about: { type: 3, article_id: id, title: course.title } }
  },
}

const commentsTo = (member: Member) =>
  pieceComments().flatMap(comment => {
    const article = articleById(comment.pieceId)
    const answersMember = comment.answers?.authorId === member.id
    const isHeard = article && comment.authorId !== member.id && (answersMember || article.authorId === member.id)
    return isHeard ? [{ comment, article, answersMember }] : []
  })

const MODES: Record<string, (member: Member) => Happening[]> = {
  [InteractionMode.ownComments]: member =>
    pieceComments().flatMap(comment => {
      const article = articleById(comment.pieceId)
      if (!article || comment.authorId !== member.id) return []
      const said = { id: comment.id, content: textOf(comment), to_id: comment.answers?.id ?? 0 }
      return { at: comment.at, row: { ...aboutArticle(article), ...doneBy(article.authorId), ...said } }
    }),
  [InteractionMode.likes]: member =>
    likesOf(member).map(({ article, by, at }) => ({
      at,
      row: { ...aboutArticle(article), ...doneBy(by), type_txt: '赞了你的内容' },
    })),
  [InteractionMode.favourites]: member =>
    everythingKept().flatMap(({ kind, id, memberId, at }) => {
      const piece = KEPT[kind]?.(id)
      if (piece?.authorId !== member.id || memberId === member.id || !isShown(memberId)) return []
      return { at, row: { ...piece.about, ...doneBy(memberId), type_txt: '收藏了你的作品' } }
    }),
  [InteractionMode.forwards]: member =>
    articles().flatMap(({ source, authorId, published }) =>
      source?.authorId === member.id && authorId !== member.id
        ? { at: published, row: { ...aboutArticle(source), ...doneBy(authorId), type_txt: '转发了你的作品' } }
        : [],
    ),
  [InteractionMode.replies]: member =>
    commentsTo(member).map(({ comment, article, answersMember }) => {
      const { member_id, nickname, head_img } = commentRow(comment)
      return {
        at: comment.at,
        row: {
          ...aboutArticle(article),
          ...doneBy(article.authorId),
          id: comment.id,
          comment_member_id: member_id,
          comment_nickname: nickname,
          comment_head_img: head_img,
          type_txt: answersMember ? '回复了你的评论' : '评论了你的内容',
          content: textOf(comment),
          ...(answersMember ? { to_id: comment.answers!.id, to_content: textOf(comment.answers!) } : { to_id: 0 }),
        },
      }
    }),
}

const newestFirst = (a: { at: number }, b: { at: number }) => b.at - a.at

forMembers(interactions, ({ type, page }, member) => {
  const happenings = Object.hasOwn(MODES, type) ? MODES[type]!(member).sort(newestFirst) : []
  const lists = paged(happenings, { page }).data.map(({ at, row }) => ({ ...row, created_time: momentText(at) }))
  return { response_data: { lists } }
})

const bookRow = ({ book, fen, paidAt }: ReturnType<typeof booksBoughtBy>[number]): Dynamic => ({
  json: [{ informationText: `《${book.title}》`, imagelist: [cover(60 + book.id)] }],
  json_type: 1,
  content_json: [{ informationText: `${book.author} · 已支付 ${inCny(fen)}` }],
  created_time: momentText(paidAt),
})

forMembers(dynamics, (fields, member) => {
  if (same(fields.type, BOOKS_BOUGHT)) return paged(booksBoughtBy(member).map(bookRow), fields)

  const replies = commentsTo(member).flatMap(({ comment, article }) => {
    if (article.authorId !== member.id) return []
    const { member_id, nickname, head_img } = commentRow(comment)
    const content_json = [{ informationText: textOf(comment) }]
    return { at: comment.at, article, row: { member_id, nickname, head_img, type_id: 1, content_json } }
  })
  const liked = likesOf(member).map(({ article, by, at }) => ({ at, article, row: { ...doneBy(by), type_id: 2 } }))
  const { count, data } = paged([...replies, ...liked].sort(newestFirst), fields)
  return {
    count,
    data: data.map(({ at, article, row }) => ({
      ...row,
      article_id: article.id,
      json: [asPost(article)],
      json_type: contentOf(article).json_type,
      created_time: momentText(at),
    })),
  }
})
