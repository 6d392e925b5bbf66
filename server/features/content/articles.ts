import { initDate } from '@/core/time'
import { actOnArticle, ARTICLE_GONE, ArticleAction, executeVote } from '@/features/content/articles/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { forMembers, refuse } from '@server/frame'
import { switchFavourite } from '@server/world/account/favourites'
import type { Member } from '@server/world/account/members'
import { type Article, articleById } from '@server/world/content/articles'
import { likes } from '@server/world/content/rows'
import { state } from '@server/world/state'

export const WITHDRAWN = refuse(ARTICLE_GONE)
/** "day:member:activity:entry" */
const ballots = state(() => new Set<string>())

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
