import { formatTime } from '@/core/time'
import { labelProduct, orderLabels, ownLabels } from '@/features/counselling/publishing/api'
import { Kind } from '@/features/money/coupons/kinds'
import { forMembers, Refusal, refuse } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { withCoupon } from '@server/world/money/coupons'
import { createOrder, nobody, type OrderKind } from '@server/world/orders/orders'
import { daysAgo, state } from '@server/world/state'

/** The price is of one label for one month, in fen. */
const PRODUCT = { title: '咨询标签', price: 1000, iscoupons: 1 }

const labels = state(() => [40, 40, 180].map(days => ({ memberId: 2, expiresAt: daysAgo(-days) })))
export const labelsOf = ({ id }: Member) => labels().filter(label => label.memberId === id && label.expiresAt > daysAgo(0))

forMembers(ownLabels, (_, member) => ({
  data: labelsOf(member).map(({ expiresAt }) => ({ title: PRODUCT.title, time: `${formatTime(expiresAt)}到期` })),
}))
forMembers(labelProduct, () => ({ data: PRODUCT }))

const labelOrder: OrderKind<{ months: number; count: number; couponId?: number }> = {
  paid({ detail }, buyer) {
    const { months, count } = detail
    labels().push(...Array.from({ length: count }, () => ({ memberId: buyer.id, expiresAt: daysAgo(-30 * months) })))
  },
  concerns: nobody,
}

const isOneToTwelve = (value: number) => Number.isInteger(value) && value >= 1 && value <= 12

forMembers(orderLabels, ({ month, nums, coupons_id }, member) => {
  const [months, count] = [Number(month), Number(nums)]
  if (![months, count].every(isOneToTwelve)) return refuse('购买数量不正确')
  const due = withCoupon(member, coupons_id, { kind: Kind.general, fen: PRODUCT.price * months * count })
  if (due instanceof Refusal) return due

  const { fen, coupon } = due
  const { sn } = createOrder(labelOrder, member, { title: '购买咨询标签', fen, detail: { months, count, couponId: coupon?.id } })
  return { order: { pay_sn: sn, pay_price: fen } }
})
