import { suggestedMembers } from '@/features/counselling/counsellors/api'
import { ARTICLE_ITEM, followedArticles } from '@/features/home/followFeed/api'
import { answer, forMembers, paged } from '@server/frame'
import { isFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { articles } from '@server/world/content/articles'
import { articleRow } from '@server/world/content/rows'
import { stripRow } from '@server/world/counselling/counsellorRows'
import { state } from '@server/world/state'

const BATCH = 5
/** How many suggestions each viewer has been through. */
const seen = state(() => new Map<number | undefined, number>())

forMembers(followedArticles, (paging, me) => {
  const followed = articles().filter(({ authorId }) => isFollowing(me.id, authorId))
  const { count, data } = paged(followed, paging)
  return { response_data: { count, lists: data.map(article => ({ ...articleRow(article, me), type: ARTICLE_ITEM })) } }
})

answer(suggestedMembers, (_, me) => {
  const authors = [...new Set(articles().map(({ authorId }) => authorId))].filter(id => id !== me?.id && !isFollowing(me?.id, id))
  const start = (seen().get(me?.id) ?? 0) % (authors.length || 1)
  seen().set(me?.id, start + BATCH)
  const batch = [...authors.slice(start), ...authors.slice(0, start)].slice(0, BATCH)
  return { data: batch.map(id => stripRow(memberById(id)!, me)) }
})
