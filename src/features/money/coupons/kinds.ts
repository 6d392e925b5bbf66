import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import type { CouponFace, CouponRecord } from './api'
import { FREE_USE, REBOOKING } from './choice'

export const Kind = {
  personal: 1,
  centre: 2,
  group: 3,
  course: 4,
  setMeal: 5,
  store: 6,
  voucher: 7,
  general: 8,
  rebooking: 9,
  trial: 10,
  counselling: 11,
  gift: 12,
  evaluation: 13,
  linkMic: 14,
  membership: 15,
} as const

export const isKind = (coupon: CouponFace, ...kinds: number[]) => kinds.includes(Number(coupon.type))

const isReadingPass = (coupon: CouponFace) => [106, 107, 108].includes(Number(coupon.coupon_id))
const isSessionPass = (coupon: CouponFace) => same(coupon.coupon_id, 75)

/** It pays for a whole order or is only for giving away: so there is no amount to show. */
export const hasNoAmount = (coupon: CouponFace) =>
  isKind(coupon, Kind.trial, Kind.gift) || isReadingPass(coupon) || isSessionPass(coupon)

/** The `coupon_num` that choosing it leaves. */
export function choiceValue(coupon: CouponFace) {
  if (isKind(coupon, Kind.rebooking)) return REBOOKING
  const free = isKind(coupon, Kind.trial) || isReadingPass(coupon) || (isKind(coupon, Kind.personal) && isSessionPass(coupon))
  return free ? FREE_USE : Number(coupon.price) || 0
}

const awardLabels: Record<number, string> = {
  [Kind.personal]: '个人券',
  [Kind.centre]: '中心券',
  [Kind.group]: '小组券',
  [Kind.course]: '课程券',
  [Kind.setMeal]: '套餐券',
  [Kind.store]: '门店券',
  [Kind.general]: '通用券',
  [Kind.rebooking]: '改签券',
  [Kind.trial]: '体验券',
}

export const awardLabel = (coupon: CouponRecord) =>
  isKind(coupon, Kind.personal) && same(coupon.mode, 8) ? '双11膨胀优惠券' : (awardLabels[Number(coupon.type)] ?? '')

type Place = [route: Route, query?: object]

export const WALLET: Route = '/pages/min/roll_package/index'
export const GIFTING: Place = ['/pages/min/poster/courseGifts/courseGifts', { istype: 3 }]

/** Where it can be spent. */
export function placeOf(coupon: CouponFace): Place | undefined {
  if (same(coupon.xian, 1)) return ['/pages/min/ConsultationDiscounts/ConsultationDiscounts', { istype: 98 }]
  if (same(coupon.xian, 2)) return ['/pages/home/zixun/index', { open_name: '更多', open_type: 0, istype: 7 }]

  const catalogue: Place = ['/pages/home/zixun/index', { open_type: 0, open_name: '全部', min_price: coupon.use_price }]
  const readings: Place = [isReadingPass(coupon) ? '/pages/NewEvaluation/index' : '/pages/NewEvaluation/Tarotconsultant']
  const places: Record<number, Place> = {
    [Kind.personal]: catalogue,
    [Kind.centre]: ['/pages/min/newPage/somnarazhongxin'],
    [Kind.group]: ['/pages/www_md/index'],
    [Kind.course]: ['/pages/new_class/other/allClass_new', { ids: 0 }],
    [Kind.setMeal]: catalogue,
    [Kind.store]: ['/pages/xxx_md/index'],
    [Kind.general]: catalogue,
    [Kind.rebooking]: ['/pages/min/Organizer/order_m/order_m'],
    [Kind.trial]: ['/pages/new_counsel/consult/consult_details', { member_id: coupon.from_id, tab_index: 3 }],
    [Kind.counselling]: catalogue,
    [Kind.gift]: GIFTING,
    [Kind.evaluation]: readings,
    [Kind.linkMic]: readings,
    [Kind.membership]: ['/pages/vipinfo/index/index'],
  }
  return places[Number(coupon.type)]
}

export function goToSpend(coupon: CouponFace) {
  const place = placeOf(coupon)
  if (place) pages.open(...place)
}
