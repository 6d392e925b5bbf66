import { actOnArticle, ARTICLE_GONE, ArticleAction } from '@/features/content/articles/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { forMembers, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import { switchFavourite } from '@server/world/account/favourites'
import type { Member } from '@server/world/account/members'
import { type Article, articleById } from '@server/world/content/articles'
import { likes } from '@server/world/content/rows'
import { daysAgo } from '@server/world/state'

export const WITHDRAWN = refuse(ARTICLE_GONE)

function switchLike(article: Article, member: Member) {
  const key = `${member.id}:${article.id}`
  const liked = !likes().delete(key)
  if (liked) likes().set(key, daysAgo(0))
  article.likes += liked ? 1 : -1
  return liked
}

forMembers(actOnArticle, ({ id, mode }, member) => {
  const article = articleById(id)
  if (!article) return WITHDRAWN
  if (article.authorId !== member.id) refreshScreensOf(article.authorId)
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
