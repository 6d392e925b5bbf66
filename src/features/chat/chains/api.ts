import { main, type Numeric } from '@/core/endpoints'
import type { ChainEntry, Extensions } from '@/features/kit/sending/cards'

export const CHAIN_PAGE = '/TUIKit/solitaire-chain/solitaire-chain'

/** It has no `record_id` until the server has it. */
export type Entry = ChainEntry & { record_id?: Numeric; head_img?: string }

/** `content` is its title, and `name` and `member_id` are the initiator's. */
export interface SolitaireChain extends Omit<Extensions['wordChain'], 'pageUrl' | 'join'> {
  join: Entry[]
  not_join_count: Numeric
}

export const createChain = main<{ content: string; type: string; joinContent: string }, { relay_id: Numeric }>(
  '/GroupFunction/createGroupRelay',
)
export const chainDetail = main<{ relay_id: Numeric; group_id: string }, { data: SolitaireChain }>(
  '/GroupFunction/groupRelayDetail',
)
export const joinChain = main<{ relay_id: Numeric; joinContent: string }>('/GroupFunction/joinGroupRelay')
/** `content` only where the initiator has changed the title too. */
export const editChainEntry = main<{ relay_id: Numeric; record_id: Numeric; joinContent: string; content?: string }>(
  '/GroupFunction/editGroupRelay',
)
export const deleteChainEntry = main<{ relay_id: Numeric; record_id: Numeric }>('/GroupFunction/deleteGroupRelay', {
  once: 'untilHeard',
})
