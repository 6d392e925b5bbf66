import { listOf } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import {
  type FollowedShop,
  type FollowedStore,
  FollowKind,
  FollowListType,
  type LinkedMember,
  myFollows,
  myShops,
} from '@/features/kit/people/api'

export const FOLLOW_TABS = [
  { name: '咨询师', kind: FollowKind.member, type: FollowListType.counsellors },
  { name: '用户', kind: FollowKind.member, type: FollowListType.users },
  { name: '门店', kind: FollowKind.store, type: FollowListType.stores },
  { name: '商城', kind: FollowKind.shop },
] as const

/** `kind` and `id` are what the follow switch takes. */
export type Followed = LinkedMember & FollowedStore & Partial<FollowedShop> & { kind: FollowKind }

export async function followedIn(tab: (typeof FOLLOW_TABS)[number]): Promise<Outcome & { rows: Followed[] }> {
  const { kind } = tab
  if (tab.kind !== FollowKind.shop) {
    const answer = await myFollows({ type: tab.type, ids: '' })
    return Object.assign(answer, { rows: listOf(answer.response_data?.lists).map(row => ({ ...row, kind })) })
  }
  const answer = await myShops()
  const shops = Number(answer.count) ? listOf(answer.lists) : []
  return Object.assign(answer, { rows: shops.map(shop => ({ ...shop, id: shop.member_id, kind })) })
}
