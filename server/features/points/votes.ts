import { formatTime } from '@/core/time'
import { executeVote, Media, runningVote } from '@/features/content/articles/api'
import * as api from '@/features/points/votes/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import { isPublic, isRoom, records } from '@server/messaging/records'
import { examples } from '@server/routeList'
import { isShown } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { articleById } from '@server/world/content/articles'
import { articleRow, asPost } from '@server/world/content/rows'
import { courseById } from '@server/world/courses/courses'
import * as world from '@server/world/points/votes'

const MINUTES = 'YYYY-MM-DD HH:MM'
const { SampleVote } = world

examples({
  '/pages/vote/index-item': { query: { id: SampleVote.stories }, visitors: true },
  '/pages/vote/ranking-list': { query: { activity_id: SampleVote.stories }, visitors: true },
  '/pages/vote/article_radio': { query: { activity_id: SampleVote.articles }, as: '13800000002' },
})

const NO_VOTE = refuse('活动不存在')
const NO_ENTRY = refuse('参赛作品不存在')

const hasPublicGroup = (memberId: number) =>
  [...records().groups.values()].some(group => !isRoom(group) && isPublic(group) && same(group.ownerID, memberId))

type Ranked = ReturnType<typeof world.rankingOf>[number]

const entryRow = ({ entry, count, place }: Ranked, viewer?: Member): api.VoteEntry => {
  const member = memberById(entry.memberId)
  return {
    ...(entry.articleId && articleRow(articleById(entry.articleId)!, viewer)),
    participant_id: entry.id,
    activity_id: entry.voteId,
    member_id: entry.memberId,
    head_img: member?.head_img,
    nickname: member?.nickname,
    votenum: count,
    paiming: `第${place}名`,
    is_group: Number(hasPublicGroup(entry.memberId)),
  }
}

function voteRecord(vote: world.Vote, viewer: Member | undefined, shown?: world.Entry): api.VoteActivity {
  const ranking = world.rankingOf(vote)
  const own = ranking.filter(({ entry }) => entry.memberId === viewer?.id)
  const course = courseById(vote.course?.id)
  return {
    activity_id: vote.id,
    acttype: vote.kind,
    title: vote.title,
    image: vote.picture,
    thumb1: vote.picture,
    rule: vote.rule,
    views: vote.views,
    signup: world.entriesOf(vote).length,
    is_live: world.stateOf(vote, shown ?? own[0]?.entry),
    end_time: vote.ends,
    is_report: Number(own.length > 0),
    applicants: own.map(one => entryRow(one, viewer)),
    // The vote's course is free for those who take part.
    ...(course && { price: 0, classtime: vote.course!.days, class_data: course.pictures }),
  }
}

answer(api.activityInfo, ({ activity_id }, viewer) => {
  const vote = world.voteById(activity_id)
  if (!vote) return NO_VOTE
  vote.views++
  return { response_data: voteRecord(vote, viewer) }
})

answer(api.entryInfo, ({ participant_id }, viewer) => {
  const entry = world.entryById(participant_id)
  if (!entry) return NO_ENTRY
  const vote = world.voteById(entry.voteId)!
  const { head_img, nickname, votenum, paiming } = entryRow(
    world.rankingOf(vote).find(one => one.entry === entry)!,
    viewer,
  )
  return {
    response_data: { ...voteRecord(vote, viewer, entry), participant_id: entry.id, head_img, nickname, votenum, paiming },
  }
})

answer(api.ranking, ({ activity_id, keywords, ...page }, viewer) => {
  const vote = world.voteById(activity_id)
  if (!vote) return NO_VOTE
  const wanted = (keywords ?? '').trim().toLowerCase()
  const rows = world.rankingOf(vote).filter(({ entry }) => memberById(entry.memberId)?.nickname.toLowerCase().includes(wanted))
  const { count, data } = paged(rows, page)
  return { response_data: { count, data: data.map(one => entryRow(one, viewer)) } }
})

answer(api.voterList, ({ participant_id, ...page }) => {
  const entry = world.entryById(participant_id)
  if (!entry) return NO_ENTRY
  const { count, data } = paged(
    world.ballotsFor(entry).filter(({ voterId }) => isShown(voterId)),
    page,
  )
  const rows = data.map(({ voterId, at }) => {
    const voter = memberById(voterId)
    return { head_img: voter?.head_img, nickname: voter?.nickname, vote_time: formatTime(at, MINUTES) }
  })
  return { response_data: { count, data: rows } }
})

forMembers(executeVote, ({ activity_id, participant_id }, member) => {
  const entry = world.entryById(participant_id)
  if (!entry || !same(entry.voteId, activity_id)) return NO_ENTRY
  const vote = world.voteById(entry.voteId)!
  if (!world.isRunning(vote)) return refuse('活动已结束')
  if (world.hasVotedToday(member, entry)) return refuse('今天已经投过票了，明天再来吧')
  world.castBallot(member, entry)
  // Whoever is overtaken has another place, too.
  for (const { memberId } of world.entriesOf(vote)) refreshScreensOf(memberId)
})

answer(runningVote, ({ article_id }) => {
  const entry = world.runningEntryOf(article_id)
  return entry ? { is_live: 1, data: { activity_id: entry.voteId, participant_id: entry.id } } : { is_live: 0 }
})

forMembers(api.participate, ({ activity_id, article_id }, member) => {
  const vote = world.voteById(activity_id)
  if (!vote) return NO_VOTE
  if (!world.isRunning(vote)) return refuse('活动已结束')
  if (world.entriesOf(vote).some(({ memberId }) => memberId === member.id)) return refuse('您已报名该活动')
  const withArticle = vote.kind === api.VoteActivityKind.articles
  const article = world.ownArticlesOf(member).find(({ id }) => same(id, article_id))
  if (withArticle && !article) return refuse('请选择自己的文章')
  world.signUp(vote, member, withArticle ? article!.id : undefined)
  return { msg: '报名成功' }
})

forMembers(api.ownArticles, ({ keywords, ...page }, member) => {
  const own = world.ownArticlesOf(member).sort((a, b) => b.published - a.published)
  const found = own.filter(({ title, paragraphs }) => [title, ...paragraphs].some(text => text.includes(keywords.trim())))
  const rows = paged(found, page).data.map(article => ({
    id: article.id,
    json_type: article.pictures.length ? Media.pictures : Media.none,
    json: [asPost(article)],
    created_time: formatTime(article.published, MINUTES),
  }))
  return { count: own.length, data: rows }
})

function myVoteRow(entry: world.Entry): api.MyVoteRow {
  const vote = world.voteById(entry.voteId)!
  return {
    participant_id: entry.id,
    acttype: vote.kind,
    opentime: formatTime(vote.course?.opens, MINUTES),
    image: vote.picture,
    title: vote.title,
    votenum: world.ballotsFor(entry).length,
    is_live: world.stateOf(vote, entry),
    end_time: vote.ends,
  }
}

const { running, ended, missed, completed } = api.VoteActivityState
/** The states under each tab. */
const TABS: Record<string, number[]> = { 1: [running], 2: [completed, ended], 3: [missed] }

forMembers(api.myEntries, ({ type, ...page }, member) => {
  const own = world.entriesBy(member).sort((a, b) => b.at - a.at)
  const rows = own.map(entry => ({ ...myVoteRow(entry), add_time: formatTime(entry.at, MINUTES) }))
  return {
    response_data: paged(
      rows.filter(({ is_live }) => TABS[type]?.includes(Number(is_live))),
      page,
    ),
  }
})

forMembers(api.myVotes, (page, member) => {
  const voted = [...new Set(world.ballotsBy(member).map(({ entryId }) => entryId))]
  const rows = voted.flatMap(id => {
    const entry = world.entryById(id)
    return entry ? [{ ...myVoteRow(entry), nickname: memberById(entry.memberId)?.nickname }] : []
  })
  return { response_data: paged(rows, page) }
})
