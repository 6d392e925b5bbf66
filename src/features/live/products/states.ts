import type { Numeric } from '@/core/endpoints'
import { unixNow } from '@/core/time'
import { same } from '@/platform/basics'

/** What a live offers its reader: the button at the foot of its page. */
export type Offer = 'watch' | 'sign in' | 'buy' | 'over'

export function offerOf({ free_type, is_buy }: { free_type: Numeric; is_buy: Numeric }, isMember: boolean): Offer | undefined {
  if (same(free_type, 0)) return 'over'
  if (same(free_type, 1)) return 'watch'
  if (!same(free_type, 2)) return
  if (!isMember) return 'sign in'
  return same(is_buy, 1) ? 'watch' : same(is_buy, 2) ? 'buy' : undefined
}

interface Terms {
  free_type: Numeric
  is_buy: Numeric
  free_end_time?: Numeric
  hdv_id?: Numeric
}

/** The `free_type` of a live class for this reader. Whoever has bought it keeps what the server says. */
export async function freeTypeOf({ free_type, is_buy, free_end_time, hdv_id }: Terms, isGuest: () => Promise<boolean>) {
  if (same(free_type, 1) || same(is_buy, 1)) return free_type
  const until = Number(free_end_time) || 0
  const isFree = until === 0 && hdv_id ? await isGuest() : unixNow() < until
  return isFree ? 1 : 2
}
