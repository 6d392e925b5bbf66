import { main, mirror, type Numeric, type PageFields, rest } from '@/core/endpoints'

export const FollowKind = { member: 3, store: 4, shop: 9 } as const
export type FollowKind = (typeof FollowKind)[keyof typeof FollowKind]

export const FollowListType = { counsellors: 1, users: 2, stores: 3, all: 4 } as const

/** A toggle: go through `switchFollow`. A shop is known by its owner's id. */
export const followSwitch = main<{ type?: FollowKind; id: Numeric }>('/Article/attention_operation', { once: 'untilHeard' })

export interface LinkedMember {
  id: Numeric
  head_img?: string
  nickname?: string
  sex?: Numeric
  /** The personal signature. */
  content?: string
  verify_types?: Numeric[]
  /** 1: the two follow each other. */
  is_attention?: Numeric
}
export interface FollowedStore {
  id: Numeric
  thumb?: string
  name?: string
  t_content?: string
}
export interface FollowedShop {
  id: Numeric
  member_id: Numeric
  head_img?: string
  shop_name?: string
  /** 1 followed, 2 not. */
  is_att?: Numeric
}

interface Pages {
  page: number
  num: number
}

/** Only the list of all follows comes in pages: `ids` is empty at first, then that of the last answer. */
export const myFollows = main<
  { type: number; ids?: string } & Partial<Pages>,
  { response_data: { count: Numeric; lists: (LinkedMember & FollowedStore)[]; ids: string } }
>('/Article/my_attention_list')

/** With `count` 0, `lists` holds recommended shops instead. */
export const myShops = main<void, { count: Numeric; lists: FollowedShop[] }>('/Article/my_attention_store')

export const myFans = main<Pages, { response_data: { count: Numeric; lists: LinkedMember[] } }>('/Article/my_fans_log')

export interface RestFollow {
  to_member_id: Numeric
  member_head_img?: string
  member_level_name?: string
  member_name?: string
  member_sex?: Numeric
  member_help_count?: Numeric
  member_tag_arr?: { tag_name: string }[]
  /** 1 following, 2 not. */
  is_attention: Numeric
}

export const restFollows = rest<Pages, { response_data: { count: Numeric; lists: RestFollow[] } }>(
  '/attention/attention/attention_list',
)

/** `type` 1 follows, 2 unfollows. */
export const setFollow = rest<{ type: number; to_member_id: Numeric }>('/attention/attention/add_attention')

/** Servers send an empty text for no tags. */
export type Tags = { tag_name: string }[] | ''

export interface MemberStripRow {
  id?: Numeric
  member_id?: Numeric
  head_img?: string
  nickname?: string
  shop_name?: string
  name?: string
  is_attention?: Numeric
  is_att?: Numeric
  tag_arr?: Tags
}

export interface BlockedMember {
  to_member_id: Numeric
  nickname?: string
}

export const blockedMembers = main<void, { data: BlockedMember[] }>('/Website/getShieldList', { uncoded: true })

/** The `code` is the answer: 1 blocked, 0 not. */
export const isBlocked = main<{ to_member_id: Numeric }>('/Website/getIsShield')

export const block = main<{ to_member_id: Numeric }>('/Website/addShield')

export const unblock = main<{ to_member_id: Numeric }>('/Website/editShield')

export interface PublicGroup {
  group_id: string
  Name: string
  FaceUrl: string
  /** 1: the caller is in it. */
  is_exist: Numeric
  /** 1: they have asked to join. */
  waits?: Numeric
}

/** A member's public groups, and the one that their share link names in `groupid`. */
export const publicGroups = mirror<
  { member_id: Numeric; groupid?: string; keywords?: '' } & Partial<PageFields>,
  { data: PublicGroup[]; count: Numeric }
>('/api/getIndexShow')
