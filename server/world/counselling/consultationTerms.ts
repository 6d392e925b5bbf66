/** From an order request to the terms of a counselling order. The server prices it, by the checkout popup's own rules. */
import type { Provenance } from '@/features/counselling/ordering/api'
import { spanOf } from '@/features/counselling/slots/grid'
import { estimateOf } from '@/features/money/checkout/estimate'
import { amountsOf } from '@/features/money/checkout/prices'
import { CheckoutKind } from '@/features/money/checkout/purchase'
import { Kind } from '@/features/money/coupons/kinds'
import { refuse, type Sent } from '../../frame'
import { vipStateOf } from '../money/buyers'
import type { Booking } from './calendar'
import { whyUnbookable } from './consultations'
import { type Package, priceToday, type Service, serviceTypeOf, unitPrice } from './counsellors'
import { couponOf, fits } from '../money/coupons'
import type { FlashSale } from '../live/shelves'
import { type Member, memberById } from '../account/members'
import { shopIdOf } from '../stores/shops'
import { workplaceOf } from '../stores/affiliations'
import { submissionById } from '../assessments/submissions'

type Fields = Sent<Provenance>

export const NO_OFFER = refuse('该服务不存在或已下架')
export const OWN_OFFER = refuse('不能购买自己的服务')

export const bookingOf = ({ str_date, detail }: { str_date: string; detail: string }): Booking => ({
  date: str_date,
  slots: detail ? detail.split(',') : [],
})

/** An appointment lasts as long as its slots, whatever the request says, and each slot no longer than it is paid for. */
export function bookedTerms(service: Service, booking: Booking, minutesPaid = service.minutes) {
  const place = serviceTypeOf(service)
  const obstacle = whyUnbookable({ counsellorId: service.counsellorId, place }, booking)
  if (obstacle) return refuse(obstacle)
  const seconds = booking.slots.map(spanOf).reduce((sum, { start, end }) => sum + Math.min(end - start, minutesPaid) * 60, 0)
  return { serviceId: service.id, place, booking, seconds }
}

/** An order carries no report but its client's own. */
function ownReportId(client: Member, id: string) {
  const report = submissionById(id)
  return report?.memberId === client.id ? report.id : 0
}

export const provenanceOf = (fields: Fields, client: Member, { counsellorId }: Service | Package) => ({
  storeId: workplaceOf(counsellorId, fields.store_id)?.id ?? 0,
  shopId: shopIdOf(fields.small_shop_id),
  referrerId: (memberById(fields.from_id) ?? memberById(fields.sale_id))?.id ?? 0,
  listenerId: memberById(fields.listener_id)?.id ?? 0,
  articleId: Number(fields.article_id) || 0,
  reportId: ownReportId(client, fields.qingan_id),
  fromZone: fields.zone === '1',
})

/** A live room estimates by rules of its own, and its order costs what it has shown. */
interface Venue {
  sale?: FlashSale
  inRoom?: boolean
}

/** The list price and the savings of so many units: the member's rate, the first order's, and the coupon last. A flash sale has none. */
export function priceOf(offer: Service | Package, units: number, fields: Fields, client: Member, { sale, inRoom }: Venue = {}) {
  if (!priceToday(offer) && units > 1) return refuse(`公益服务每次限${offer.minutes}分钟`)
  if (sale) return { listPrice: Math.round(sale.fen * units) }
  const isPackage = 'sessions' in offer
  const price = unitPrice(offer, fields, client)
  const minutes = offer.minutes * (isPackage ? offer.sessions : 1)
  const vip = vipStateOf(client)
  const { list, discount, first_order, total } = inRoom
    ? estimateOf({ price, minutes, units, group: isPackage ? 'package' : 'consultation', vip })
    : amountsOf({
        kind: isPackage ? CheckoutKind.setMeal : CheckoutKind.service,
        item: { price, ready_second: minutes },
        units,
        buyer: { vip },
      })
  const terms = { listPrice: list, memberSaving: discount, firstOrderSaving: first_order }
  if (!Number(fields.bargain_id)) return terms

  const coupon = couponOf(client, fields.bargain_id)
  const kinds = [
    isPackage ? Kind.setMeal : Kind.personal,
    ...(workplaceOf(offer.counsellorId, fields.store_id) ? [Kind.centre] : []),
  ]
  if (!coupon || !kinds.some(kind => fits(coupon, { kind, fen: total, seller: offer.counsellorId })))
    return refuse('该优惠券不可用')
  const worth = coupon.definition.kind === Kind.trial ? price : coupon.definition.value * 100
  return { ...terms, couponId: coupon.id, couponSaving: Math.min(total, worth) }
}
