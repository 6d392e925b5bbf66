import { listOf, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneSwitch } from '@/core/taps'
import { isPost } from '@/features/kit/routes/openers'
import { same } from '@/platform/basics'
import { type ArticleUpdate, events } from '@/platform/events'
import { toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { type ArticleHead, type ArticleListItem, executeVote, type Vote } from './api'

export const writeArticle = () => pages.open('/pages/min/yisuse/writeArticle', { istype: 2 }, { anim: 'fade-in' })

export interface Summary {
  title?: string
  text?: string
  picture?: string
  video?: string
}

/** The summaries on an article's card: one for each block of a post, a single one for an article. */
export function summariesOf(article: ArticleHead): Summary[] {
  if (!isPost(article)) return [{ title: article.title, text: article.content2, picture: article.thumb1 }]
  return listOf(article.json).map(block => ({
    title: block.type_title,
    text: block.informationText,
    picture: listOf(block.imagelist)[0],
    video: listOf(block.video_list)[0],
  }))
}

export const summaryOf = (article: ArticleHead): Summary => summariesOf(article)[0] ?? {}

const plusOne = (count: unknown) => (Number(count) || 0) + 1

export function applyUpdate(article: ArticleListItem, update: ArticleUpdate) {
  if (update.type === 'comment') article.comment = plusOne(article.comment)
  if (update.type === 'zhuan') article.forward = plusOne(article.forward)
  if (update.type === 'comment_num') Object.assign(article, { comment: update.num, zan: update.zan, is_zan: update.is_zan })
}

/** Updates a card after its author was followed or unfollowed. The feed of followed authors drops the card. */
export function applyFollowSwitch(article: ArticleListItem, inFollowFeed: boolean) {
  if (inFollowFeed) article.del = 1
  else article.follow = Number(!Number(article.follow))
}

/** Votes for an entry, whose cards count it with `countVote`. A double tap is one vote, though the ranking may move under it. */
export const voteFor = oneSwitch(async ({ activity_id, participant_id }: Vote) => {
  if (!succeeded(await withLoading('加载中', executeVote({ activity_id, participant_id })))) return false
  if (participant_id) events.emit('voted', participant_id)
  void toast('投票成功')
  return true
})

export function countVote(entry: { participant_id?: Numeric; votenum?: Numeric }, votedFor: Numeric) {
  if (same(entry.participant_id, votedFor)) entry.votenum = plusOne(entry.votenum)
}
