import { formatTime } from '@/core/time'
import { Kind } from '@/features/money/coupons/kinds'
import * as api from '@/features/money/vouchers/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import {
  couponsOf,
  Def,
  type Definition,
  everGrantedTo,
  grantCoupon,
  type HeldCoupon,
  heldCoupons,
} from '@server/world/money/coupons'
import { DAY, daysAgo, state } from '@server/world/state'

const { VoucherState: State } = api

const offers = state(() => [
  { definition: { ...Def.voucher, id: 41, title: '线下课新学员代金券', value: 10, days: 60 }, total: 500, left: 128 },
  { definition: Def.voucher, total: 100, left: 36 },
  { definition: { ...Def.voucher, id: 42, title: '催眠师认证班代金券', value: 500, days: 90 }, total: 20, left: 0 },
])

const isVoucher = (coupon: HeldCoupon) => coupon.definition.kind === Kind.voucher

const recordOf = (id: number, { title, value, days }: HeldCoupon['definition'], expiresAt: number): api.VoucherRecord => ({
  id,
  voucher_id: id,
  title,
  amount: value * 100,
  start_time: formatTime(expiresAt - days * DAY),
  end_time: formatTime(expiresAt),
})

const heldRecordOf = ({ id, definition, expiresAt, used }: HeldCoupon) => ({
  ...recordOf(id, definition, expiresAt),
  is_use: used ? State.used : expiresAt > daysAgo(0) ? State.unused : State.expired,
})

const holdsOne = (member: Member, definition: Definition) =>
  everGrantedTo(member, definition).some(
    ({ used, expiresAt, owner }) => !used && expiresAt > daysAgo(0) && !memberById(owner)?.gone,
  )

forMembers(api.vouchersOnOffer, (fields, member) =>
  paged(
    offers().map(({ definition, total, left }) => ({
      ...recordOf(definition.id, definition, daysAgo(-definition.days)),
      mode_txt: '报名时直接抵扣',
      type_txt: '仅限线下课程',
      num: total,
      over_num: left,
      is_receive: Number(holdsOne(member, definition)),
    })),
    fields,
  ),
)

forMembers(api.myVouchers, (fields, member) => {
  const own = heldCoupons().filter(coupon => coupon.owner === member.id && !coupon.given && isVoucher(coupon))
  return paged(own.map(heldRecordOf), fields)
})

forMembers(api.usableVouchers, (fields, member) => paged(couponsOf(member).filter(isVoucher).map(heldRecordOf), fields))

forMembers(api.claimVoucher, ({ id }, member) => {
  const offer = offers().find(({ definition }) => same(definition.id, id))
  if (!offer?.left) return refuse('该代金券已领完')
  if (holdsOne(member, offer.definition)) return refuse('已领取该代金券，使用后可再次领取')
  offer.left--
  grantCoupon(member, offer.definition, true).renewable = true
})

examples({ '/pages/min/voucher/voucher': { query: { type: 1 } } })
