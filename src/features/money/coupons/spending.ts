import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import type { CouponFace } from './api'
import { isReadingPass, Kind } from './kinds'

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
