import { ARTICLE_ITEM, followedArticles, suggestedMembers } from '@/features/followFeed/api'
import { answer, forMembers, paged } from '../frame'
import { articles } from '../world/articles'
import { stripRow } from '../world/counsellorRows'
import { isFollowing } from '../world/follows'
import { memberById } from '../world/members'
import { state } from '../world/state'
import { articleRow } from './articles'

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
