/** The pages on which something is picked, and shared into the chat that opened them. */
import { currentMember } from '@/core/session'
import type { Target } from '@/platform/im'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'

const PICKING = 58
const STOREFRONT = '/pages/new_counsel/consult/consult_details'

export type Shared = 'test' | 'service' | 'course' | 'activity' | 'chain'

export function pickToShare(what: Shared, { type, id }: Target) {
  const from_member_id = currentMember()?.id
  const into = { isfalg: PICKING, groupID: id, grType: type, from_member_id }
  const places: Record<Shared, [Route, object]> = {
    test: [
      '/pages/NewEvaluation/tab-it/tab-it',
      { ids: 89, index: 0, istype: 1, member_id: id, grType: type === 'GROUP' ? type : null, from_member_id },
    ],
    service: [STOREFRONT, { ...into, tab_index: 3 }],
    course: [STOREFRONT, { ...into, tab_index: 4 }],
    activity: ['/pages/vote/my/Activity-management/Activity-management', into],
    chain: ['/TUIKit/solitaire-chain/solitaire-chain', { group_id: id }],
  }
  return pages.open(...places[what], { anim: 'fade-in' })
}
