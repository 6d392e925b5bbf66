import { computed, reactive, shallowRef } from 'vue'
import { isOk, quietly, succeeded } from '@/core/answers'
import { type VipState, vipState } from '@/core/api'
import { type Numeric, viaLive } from '@/core/endpoints'
import { knownAmount } from '@/core/money'
import { currentMember } from '@/core/session'
import { phoneCodes } from '@/features/account/signIn/api'
import { placeNames } from '@/features/kit/regions/places'
import { GoodsType, type RoomGoods } from '@/features/live/commerce/api'
import { estimateOf } from '@/features/money/checkout/estimate'
import { same } from '@/platform/basics'
import type { GoodsKind } from './kinds'

export type Basket = ReturnType<typeof basketOf>

/** One item on its way to an order: what was entered and learnt for it, and its estimate. The next gets one of its own. */
export function basketOf(item: RoomGoods, kind: GoodsKind, coupon: { coupon_num: number }) {
  const is = (...types: string[]) => types.includes(String(item.type))
  const isTicket = is(GoodsType.live)
  const onSale = !!Number(item.is_seckill)
  const price = knownAmount(item.price)
  const hasRates = price !== undefined && (!is(GoodsType.course, GoodsType.platformCourse) || same(item.is_vip, 1))
  /** The minutes of one unit, or 0 for an item that is one unit. */
  const unit = (is(GoodsType.consultation) && Number(item.hover_txt)) || 0
  const lasts = Number.parseFloat(String(item.ready_second)) || 0

  const buyer = currentMember()
  const form = reactive({
    minutes: unit || lasts || 60,
    tj_phone: '',
    user_name: buyer?.name ?? '',
    cityress: placeNames(buyer ?? {}).join('-'),
    /** Province, city and district, once they have been picked. */
    areaid: [] as Numeric[],
  })
  const vip = shallowRef<Partial<VipState> | undefined>(is(GoodsType.membership) ? { isvip: item.is_vip } : undefined)

  const units = computed(() => (unit ? form.minutes / unit : 1))
  const estimate = computed(() =>
    estimateOf({
      price: price ?? 0,
      minutes: lasts,
      units: units.value,
      group: hasRates ? kind.group : undefined,
      vip: vip.value,
      coupon_num: coupon.coupon_num,
    }),
  )
  /** Whether the total is shown with its savings, or as the list amount. */
  const isReduced = computed(
    () => !isTicket && !onSale && (coupon.coupon_num !== 0 || same(vip.value?.isvip, 1) || estimate.value.first_order > 0),
  )
  /** Nothing where the price isn't known: the order tells it. */
  const total = computed(() => (price === undefined ? price : isReduced.value ? estimate.value.total : estimate.value.list))

  async function learnBuyer() {
    const answer = await viaLive(vipState)()
    if (isOk(answer)) vip.value = answer.data
  }
  if (kind.group) void quietly(learnBuyer())
  if (isTicket) void quietly(viaLive(phoneCodes)().then(answer => succeeded(answer)))

  return reactive({ item, kind, is, isTicket, onSale, hasRates, unit, form, units, estimate, isReduced, total })
}
