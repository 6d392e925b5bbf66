import { isOk, quietly } from '@/core/answers'
import { bookableTimes } from '@/features/counselling/slots/api'
import { hasBookable, HOURLY, weekOf } from '@/features/counselling/slots/grid'
import { marksOfTimes } from '@/features/counselling/slots/marks'
import { pairSettings } from '@/features/kit/sending/api'
import { type CheckoutItem, isInPerson, takesNow } from '@/features/money/checkout/purchase'
import { paidOrdersWith } from '@/features/orders/cards/room'
import { same } from '@/platform/basics'
import { type OfferCard, OfferKind } from './api'

/**
 * Before somebody orders a talk for now: what they have paid for already, whether its counsellor is there, and if not, whether
 * hours can be booked.
 */
export async function presenceFor(
  offer: OfferCard,
): Promise<Pick<CheckoutItem, 'paidSeconds' | 'online' | 'talks' | 'hasTimes'>> {
  const { member_id = '' } = offer
  if (same(offer.type_id, OfferKind.package) || isInPerson(offer) || !takesNow(offer)) return {}
  const [pair, paid] = await Promise.all([quietly(pairSettings({ to_account: member_id })), paidOrdersWith(member_id)])
  const { online, talks } = pair?.data ?? {}
  const paidSeconds = paid.reduce((sum, { hour_second }) => sum + Number(hour_second), 0)
  if (!same(online, 2)) return { paidSeconds, online, talks }
  const times = await quietly(bookableTimes({ type: 1, member_id }))
  return {
    paidSeconds,
    online,
    hasTimes: !!times && isOk(times) && weekOf(HOURLY, marksOfTimes(times.response_data)).some(hasBookable),
  }
}
