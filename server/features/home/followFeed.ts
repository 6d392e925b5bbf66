import { ARTICLE_ITEM, followedArticles, suggestedMembers } from '@/features/home/followFeed/api'
import { answer, forMembers, paged } from '@server/frame'
import { articles } from '@server/world/articles'
import { stripRow } from '@server/world/counsellorRows'
import { isFollowing } from '@server/world/follows'
import { memberById } from '@server/world/members'
import { state } from '@server/world/state'
import { articleRow } from '@server/features/content/articles'

const BATCH = 5
/** How many suggestions each viewer has been through. */
const seen = state(() => new Map<number | undefined, number>())

forMembers(followedArticles, ({ page, num }, me) => {
  const followed = articles().filter(({ authorId }) => isFollowing(me.id, authorId))
  const { count, data } = paged(followed, { page, limit: num })
  return { response_data: { count, lists: data.map(article => ({ ...articleRow(article, me), type: ARTICLE_ITEM })) } }
})

answer(suggestedMembers, (_, me) => {
  const authors = [...new Set(articles().map(({ authorId }) => authorId))].filter(id => id !== me?.id && !isFollowing(me?.id, id))
  const start = (seen().get(me?.id) ?? 0) % (authors.length || 1)
  seen().set(me?.id, start + BATCH)
  const batch = [...authors.slice(start), ...authors.slice(0, start)].slice(0, BATCH)
  return { data: batch.map(id => stripRow(memberById(id)!, me)) }
})
