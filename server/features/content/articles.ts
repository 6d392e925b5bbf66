import { formatTime, initDate } from '@/core/time'
import {
  actOnArticle,
  ARTICLE_GONE,
  ArticleAction,
  type ArticleListItem,
  type CaseListItem,
  executeVote,
} from '@/features/content/articles/api'
import { FavouriteKind } from '@/features/account/personalLists/api'
import { forMembers, refuse } from '@server/frame'
import { type Article, ARTICLE_CLASSES, articleById, type Case } from '@server/world/articles'
import { commentsOn } from '@server/world/comments'
import { counsellorById } from '@server/world/counsellors'
import { switchFavourite, timesKept } from '@server/world/favourites'
import { isFollowing } from '@server/world/follows'
import { type Member, memberById } from '@server/world/members'
import { state } from '@server/world/state'

export const WITHDRAWN = refuse(ARTICLE_GONE)

/** "member:article" */
const likes = state(() => new Set<string>())
/** "day:member:activity:entry" */
const ballots = state(() => new Set<string>())

/** Either page may open any article, so each has blocks beside its title and summary. */
export function contentOf({ kind, title, paragraphs, picture, pictures, video, audio, written }: Article) {
  const block = {
    type_title: title,
    informationText: paragraphs.join('\n'),
    imagelist: pictures,
    video_list: video ? [video] : [],
    audio_list: audio,
    thumb_type: pictures.length,
  }
  return {
    new: kind === 'post' ? '1' : '2',
    json_type: [pictures[0], video, audio].findIndex(Boolean) + 1,
    json: written?.json.length ? written.json : [block],
    title,
    content2: paragraphs[0],
    thumb1: picture,
  }
}

export function articleRow(article: Article, viewer?: Member): ArticleListItem {
  const author = memberById(article.authorId)!
  const follows = isFollowing(viewer?.id, author.id)
  return {
    id: article.id,
    ...contentOf(article),
    member_id: author.id,
    head_img: author.head_img,
    nickname: author.nickname,
    follow: Number(follows),
    is_attention: Number(follows && isFollowing(author.id, viewer!.id)),
    del: 0,
    views: article.views,
    forward: article.forwards,
    comment: commentsOn(article.id).length,
    zan: article.likes,
    is_zan: Number(likes().has(`${viewer?.id}:${article.id}`)),
  }
}

export function caseRow(one: Case): CaseListItem {
  const { head_img, nickname } = memberById(one.authorId)!
  return {
    case_id: one.id,
    member: { head_img, nickname, grade: counsellorById(one.authorId)?.grade, ajia: '', is_live: '' },
    addtime: formatTime(one.published),
    case_title: one.title,
    tagsarr: ARTICLE_CLASSES.filter(({ id }) => id === one.classId),
    case_img: [one.picture],
    flips: one.views,
    likes: one.likes,
    talks: commentsOn(one.id).length,
    saves: timesKept({ kind: FavouriteKind.case, id: one.id }),
  }
}

function switchLike(article: Article, member: Member) {
  const key = `${member.id}:${article.id}`
  const liked = !likes().delete(key)
  if (liked) likes().add(key)
  article.likes += liked ? 1 : -1
  return liked
}

forMembers(actOnArticle, ({ id, mode }, member) => {
  const article = articleById(id)
  if (!article) return WITHDRAWN
  switch (Number(mode)) {
    case ArticleAction.share:
      article.forwards++
      return { msg: '分享成功' }
    case ArticleAction.like:
      return { msg: switchLike(article, member) ? '点赞成功' : '已取消点赞' }
    case ArticleAction.favourite:
      return { msg: switchFavourite(member.id, { kind: FavouriteKind.post, id: article.id }) ? '收藏成功' : '已取消收藏' }
    default:
      return refuse('不支持该操作')
  }
})

forMembers(executeVote, ({ activity_id, participant_id }, member) => {
  if (!Number(activity_id) || !Number(participant_id)) return refuse('参赛作品不存在')
  const ballot = [initDate(), member.id, activity_id, participant_id].join(':')
  if (ballots().has(ballot)) return refuse('今天已经投过票了，明天再来吧')
  ballots().add(ballot)
})
