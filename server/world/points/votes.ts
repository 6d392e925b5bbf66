/** Votes: members sign up, themselves or with an article, and others vote for their entries. */
import { initDate } from '@/core/time'
import { VoteActivityKind, VoteActivityState } from '@/features/points/votes/api'
import { same } from '@/platform/basics'
import { cover } from '../../samples/addresses'
import { isShown } from '../account/blocks'
import type { Member } from '../account/members'
import { COUNSELLOR_IDS, NEIGHBOUR_IDS } from '../account/townsfolk'
import { allArticles, articleById, articles } from '../content/articles'
import { cycle, DAY, daysAgo, nextId, SEEDS_FROM, state, tenOClock } from '../state'

export interface Vote {
  id: number
  /** A `VoteActivityKind`. */
  kind: number
  title: string
  picture: string
  rule: string
  views: number
  /** Unix seconds. */
  begins: number
  ends: number
  /** So many votes complete an entry. */
  goal?: number
  /** Of a course activity: the course, its length in days, and when it begins. */
  course?: { id: number; days: number; opens: number }
}
export interface Entry {
  id: number
  voteId: number
  memberId: number
  articleId?: number
  /** Unix seconds. */
  at: number
}
interface Ballot {
  entryId: number
  voterId: number
  /** Unix seconds. */
  at: number
}

const FIRST = SEEDS_FROM.points + 100
const FIRST_ENTRY = FIRST + 100
/** The vote on the home tab, and others of each kind and state. */
export const SampleVote = {
  stories: 5,
  course: FIRST,
  articles: FIRST + 1,
  completed: FIRST + 2,
  missed: FIRST + 3,
  ended: FIRST + 4,
}

const DAILY = '每人每天可以为每位参与者投一票。'

export const votes = state((): Vote[] => [
  {
    id: SampleVote.stories,
    kind: VoteActivityKind.members,
    title: '暖心故事评选',
    picture: cover(15),
    rule: `1. 报名后，把你的故事讲给朋友听，请他们为你投票。\n2. ${DAILY}\n3. 活动结束时，票数最高的三位将获得暖心故事奖。`,
    views: 2318,
    begins: tenOClock(5),
    ends: tenOClock(-9),
  },
  {
    id: SampleVote.course,
    kind: VoteActivityKind.course,
    title: '正念二十一天，一起练习',
    picture: cover(1),
    rule: `1. 报名即可参加，和大家一起练习。\n2. ${DAILY}`,
    views: 864,
    begins: tenOClock(2),
    ends: tenOClock(-6),
    course: { id: 1, days: 21, opens: tenOClock(-7) },
  },
  {
    id: SampleVote.articles,
    kind: VoteActivityKind.articles,
    title: '疗愈文字征集',
    picture: cover(6),
    rule: `1. 选择一篇自己写的文章参加。\n2. ${DAILY}`,
    views: 1507,
    begins: tenOClock(3),
    ends: tenOClock(-11),
  },
  {
    id: SampleVote.completed,
    kind: VoteActivityKind.members,
    title: '早睡同伴计划',
    picture: cover(10),
    rule: `1. 集满 20 票即为完成。\n2. ${DAILY}`,
    views: 1932,
    begins: tenOClock(40),
    ends: tenOClock(26),
    goal: 20,
  },
  {
    id: SampleVote.missed,
    kind: VoteActivityKind.members,
    title: '夏日树洞故事会',
    picture: cover(3),
    rule: `1. 集满 60 票即为完成。\n2. ${DAILY}`,
    views: 1210,
    begins: tenOClock(80),
    ends: tenOClock(66),
    goal: 60,
  },
  {
    id: SampleVote.ended,
    kind: VoteActivityKind.members,
    title: '晚安电台主播评选',
    picture: cover(8),
    rule: `1. 报名后邀请朋友投票。\n2. ${DAILY}`,
    views: 2745,
    begins: tenOClock(30),
    ends: tenOClock(16),
  },
])
export const voteById = (id: unknown) => votes().find(vote => same(vote.id, id))
export const isRunning = ({ begins, ends }: Vote) => begins <= daysAgo(0) && ends > daysAgo(0)

const ENTERED: [voteId: number, memberIds: number[]][] = [
  [SampleVote.stories, [...NEIGHBOUR_IDS.slice(2), 3, 105, 112]],
  [SampleVote.course, [1, ...NEIGHBOUR_IDS.slice(4, 12)]],
  [SampleVote.completed, [204, 1, 210, 207, 215]],
  [SampleVote.missed, [212, 208, 203, 1]],
  [SampleVote.ended, [206, 219, 1, 3]],
]
const ENTERED_ARTICLES = [24, 5, 3, 7, 25, 10, 27, 29, 12, 16, 4, 30]

function seededEntries(): Entry[] {
  const people = ENTERED.flatMap(([voteId, ids]) => ids.map(memberId => ({ voteId, memberId })))
  const texts = ENTERED_ARTICLES.flatMap(articleId => {
    const article = articleById(articleId)
    return article ? { voteId: SampleVote.articles, memberId: article.authorId, articleId } : []
  })
  return [...people, ...texts].map((entry, index) => {
    const { begins } = voteById(entry.voteId)!
    return { ...entry, id: FIRST_ENTRY + index, at: begins + (index + 1) * 900 }
  })
}

/** Seeded votes come from members whom nobody signs in as, so that whoever signs in still has their vote of today. */
const VOTERS = [...NEIGHBOUR_IDS, ...COUNSELLOR_IDS.slice(2)]

/** The newest first. */
function seededBallots(entries: Entry[]) {
  const entriesIn = (voteId: number) => entries.filter(entry => entry.voteId === voteId)
  const seeded = votes().flatMap(vote => {
    const until = Math.min(vote.ends, daysAgo(0))
    return entriesIn(vote.id).flatMap((entry, place) => {
      const count = Math.max(3, 47 - place * 2 + (place % 3))
      return Array.from({ length: count }, (_, index): Ballot => ({
        entryId: entry.id,
        voterId: cycle(VOTERS, place * 7 + index),
        at: Math.round(until - ((until - entry.at) * (index + 0.5)) / count),
      }))
    })
  })
  const byTheClient = [SampleVote.stories, SampleVote.articles, SampleVote.ended].map((voteId, index) => {
    const vote = voteById(voteId)!
    return { entryId: entriesIn(voteId)[index]!.id, voterId: 1, at: Math.min(vote.ends, daysAgo(0)) - 1.2 * DAY }
  })
  return [...seeded, ...byTheClient].sort((a, b) => b.at - a.at)
}

/** Entries and votes are seeded together: votes that are seeded later would also go to members who have just signed up. */
const polls = state(() => {
  const entries = seededEntries()
  return { entries, ballots: seededBallots(entries) }
})
const entries = () => polls().entries
const ballots = () => polls().ballots

const isPublished = (id: number) => allArticles().some(article => article.id === id && !article.rejection)
/** Without those whose article has been withdrawn. */
const standing = () => entries().filter(({ articleId }) => !articleId || isPublished(articleId))
const shown = () => standing().filter(({ memberId }) => isShown(memberId))
export const entriesOf = ({ id }: Vote) => standing().filter(({ voteId }) => voteId === id)
export const entryById = (id: unknown) => shown().find(entry => same(entry.id, id))
export const entriesBy = ({ id }: Member) => standing().filter(({ memberId }) => memberId === id)

export const ballotsFor = ({ id }: Entry) => ballots().filter(({ entryId }) => entryId === id)
export const ballotsBy = ({ id }: Member) => ballots().filter(({ voterId }) => voterId === id)

/** Whoever came first stands before others with as many votes. Each place is the same for everybody, whoever is shown. */
export function rankingOf(vote: Vote) {
  const counts = new Map<number, number>()
  for (const { entryId } of ballots()) counts.set(entryId, (counts.get(entryId) ?? 0) + 1)
  const counted = entriesOf(vote).map(entry => ({ entry, count: counts.get(entry.id) ?? 0 }))
  return counted
    .sort((a, b) => b.count - a.count || a.entry.at - b.entry.at)
    .map((one, index) => ({ ...one, place: index + 1 }))
    .filter(({ entry }) => isShown(entry.memberId))
}

/** Of an entry, or without one of the vote itself. */
export function stateOf(vote: Vote, entry?: Entry) {
  if (isRunning(vote)) return VoteActivityState.running
  if (!vote.goal || !entry) return VoteActivityState.ended
  return ballotsFor(entry).length >= vote.goal ? VoteActivityState.completed : VoteActivityState.missed
}

export const hasVotedToday = (voter: Member, entry: Entry) =>
  ballotsFor(entry).some(({ voterId, at }) => voterId === voter.id && at * 1000 >= initDate())

export const castBallot = (voter: Member, entry: Entry) =>
  void ballots().unshift({ entryId: entry.id, voterId: voter.id, at: daysAgo(0) })

/** Copies of others' articles are none of their own. */
export const ownArticlesOf = ({ id }: Member) => articles().filter(one => one.authorId === id && !one.source)

export const signUp = (vote: Vote, member: Member, articleId?: number) =>
  void entries().push({ id: nextId(), voteId: vote.id, memberId: member.id, articleId, at: daysAgo(0) })

/** The running vote in which an article stands. */
export function runningEntryOf(articleId: unknown) {
  return shown().find(entry => same(entry.articleId, articleId) && isRunning(voteById(entry.voteId)!))
}
