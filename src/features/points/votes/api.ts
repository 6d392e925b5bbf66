import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ArticleHead, ArticleListItem } from '@/features/content/articles/api'

/** The `acttype` of a vote. In an article vote the entries are members' own articles, otherwise the members themselves. */
export const VoteActivityKind = { members: 1, course: 2, articles: 3 } as const
export const VoteActivityState = { running: 1, ended: 2, missed: 3, completed: 4 } as const

/** In an article vote it is also that article's card. `paiming` is its place in words. */
export interface VoteEntry extends Partial<ArticleListItem> {
  /** 1: the member has a group that others may join. */
  is_group?: Numeric
}

/** One vote that was cast. */
export interface VoteRecord {
  head_img?: string
  nickname?: string
  vote_time?: string
}

/** An activity, or one entry with its activity. */
export interface VoteActivity {
  activity_id: Numeric
  participant_id?: Numeric
  /** A `VoteActivityKind`. */
  acttype: Numeric
  title?: string
  image?: string
  /** The cover, large. */
  thumb1?: string
  rule?: string
  views?: Numeric
  signup?: Numeric
  /** A `VoteActivityState`. */
  is_live?: Numeric
  /** Unix seconds. */
  end_time?: Numeric
  /** 0: the member hasn't signed up. */
  is_report?: Numeric
  /** The member's own entries. */
  applicants?: VoteEntry[] | ''
  /** Of a course: in fen, in days, and its pictures. */
  price?: Numeric
  classtime?: Numeric
  class_data?: string[]
  /** Of the entry. */
  head_img?: string
  nickname?: string
  votenum?: Numeric
  paiming?: string
}

type Found<Payload> = { response_data: Payload }
type Rows<Row> = Found<{ data: Row[]; count: Numeric }>

export const activityInfo = main<{ activity_id: Numeric }, Found<VoteActivity>>('/Vote/getActivityInfo')
export const entryInfo = main<{ participant_id: Numeric }, Found<VoteActivity>>('/Vote/myParticipantInfo')
export const ranking = main<PageFields & { activity_id: Numeric; keywords?: string }, Rows<VoteEntry>>('/Vote/getActivityRanking')
export const voterList = main<PageFields & { participant_id: Numeric }, Rows<VoteRecord>>('/Vote/getVoterList')

/** Signs up: in an article vote with an own article. */
export const participate = main<{ activity_id: Numeric; article_id?: Numeric }>('/Vote/participant', {
  once: 'untilHeard',
})

export type OwnArticle = Pick<ArticleHead, 'id' | 'json' | 'json_type'> & { created_time?: string }
/** `count` is 0 for a member without articles, whatever was searched for. */
export const ownArticles = main<PageFields<'num'> & { keywords: string }, { data: OwnArticle[]; count: Numeric }>(
  '/Vote/getMyArticleList',
)

/** An own entry, or one that the member has voted for. */
export interface MyVoteRow {
  participant_id: Numeric
  /** A `VoteActivityKind`. */
  acttype?: Numeric
  /** When the course begins. */
  opentime?: string
  image?: string
  title?: string
  votenum?: Numeric
  /** When the own entry was made. */
  add_time?: string
  /** Whom the member has voted for. */
  nickname?: string
  /** A `VoteActivityState`. */
  is_live?: Numeric
  /** Unix seconds. */
  end_time?: Numeric
}
/** `type` 1 running, 2 completed, 3 not completed */
export const myEntries = main<PageFields & { type: 1 | 2 | 3 }, Rows<MyVoteRow>>('/Vote/myParticipantList')
export const myVotes = main<PageFields, Rows<MyVoteRow>>('/Vote/myVote')
