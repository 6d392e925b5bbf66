/** The state of the checkout popup. The amounts follow from it, so a late answer can't undo what was chosen meanwhile. */
import { computed, reactive, type Ref, shallowRef, watch } from 'vue'
import { isOk, quietly, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { NO_CONNECTION } from '@/core/loading'
import { knownAmount } from '@/core/money'
import { getVip } from '@/core/vip'
import { birthdayDiscount } from '@/features/account/friends/api'
import { keepFittingCoupon, pickCoupon } from '@/features/money/coupons/choice'
import { FREE_USE, REBOOKING } from '@/features/money/coupons/kinds'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { giftCopiesPrice } from './api'
import { ruleOf } from './kinds'
import { usePlaces } from './places'
import { amountsOf, type Buyer } from './prices'
import { type CheckoutChoice, CheckoutKind, type CheckoutProps, CourseMode, Entry, entryOf, takesNow } from './purchase'
import { useRecipient } from './recipient'

export const AT_ONCE = 1
export const BOOKED = 2

export type Checkout = ReturnType<typeof useCheckout>

export function useCheckout(props: CheckoutProps, open: Ref<boolean>) {
  const unit = () => props.initBuyNumberValue || 1
  const form = reactive({
    agreed: false,
    istype: 0,
    zixun_type: AT_ONCE,
    minutes: unit(),
    number: 1,
    nums: 1,
    month: 1,
  })
  const buyer = shallowRef<Buyer>()
  const startPrice = shallowRef<Numeric>()
  const copies = shallowRef<{ number: number; price: Numeric; info?: string }>()
  /** The question for the buyer's rates, while it is under way. */
  const rating = shallowRef<Promise<unknown>>()

  const item = computed(() => props.ByConsulting ?? {})
  const rule = computed(() => ruleOf(props.active_nav, item.value))
  const entry = computed(() => entryOf(props))
  const recipient = useRecipient(props)
  const places = usePlaces(props, () => rule.value)
  const is = (...kinds: CheckoutKind[]) => kinds.includes(props.active_nav)
  const inMode = (mode: number) => is(CheckoutKind.course) && form.istype === mode

  /** A quota pays for an enrolment as a free coupon would. */
  const coupon_num = computed(() => (places.offersQuota && places.selected ? FREE_USE : Number(props.coupon_num) || 0))
  const free = computed(() => coupon_num.value === FREE_USE)
  const covered = computed(() => free.value || (is(CheckoutKind.rebooking) && coupon_num.value === REBOOKING))
  const paidByQuota = computed(() => is(CheckoutKind.healingCamp) && Number(item.value.minge) > 0)

  function unitPrice() {
    if (is(CheckoutKind.rebooking)) return item.value.change_price
    if (inMode(CourseMode.copies) && copies.value) return copies.value.price
    const waiting = is(CheckoutKind.course, CheckoutKind.setMeal) && !buyer.value
    return (waiting && startPrice.value) || item.value.price
  }
  const soonest = () => (takesNow(item.value) && !item.value.hasTimes ? AT_ONCE : BOOKED)
  const units = () =>
    is(CheckoutKind.service) ? form.minutes / unit() : (rule.value.steppers ?? []).reduce((all, name) => all * form[name], 1)

  const amounts = computed(() =>
    amountsOf({
      kind: props.active_nav,
      item: { ...item.value, price: unitPrice() },
      mode: form.istype,
      entry: entry.value,
      units: units(),
      coupon_num: coupon_num.value,
      buyer: rule.value.rated && buyer.value,
    }),
  )

  /** The total that the sheet shows. Without a known price there is none: the order's reply tells it. */
  const total = computed(() => {
    if (inMode(CourseMode.group)) return knownAmount(item.value.groups?.new_price ?? item.value.groups?.price)
    if (covered.value) return 0
    return paidByQuota.value || knownAmount(unitPrice()) === undefined ? undefined : amounts.value.total
  })

  keepFittingCoupon(() => (open.value ? amounts.value.beforeCoupon : undefined))
  watch(item, () => (form.nums = 1))
  // When the counsellor leaves while the sheet is open, a booking is chosen instead.
  watch(
    () => item.value.hasTimes,
    has => has && (form.zixun_type = BOOKED),
  )
  watch(free, now => now && Object.assign(form, { zixun_type: soonest(), minutes: unit() }))

  async function learnBuyer() {
    const birthday = await birthdayDiscount()
    if (!isOk(birthday)) return
    const vip = await getVip()
    if (isOk(vip) && vip.data) buyer.value = { vip: vip.data, birthday: birthday.data }
  }

  async function priceCopies(number: number) {
    form.number = number
    const asked = item.value
    const answer = await withLoading('加载中', quietly(giftCopiesPrice({ project_id: asked.id, number, zone: props.zone ?? 0 })))
    if (number !== form.number || asked !== item.value) return
    if (!answer) void toast(NO_CONNECTION)
    // The stepper goes back to the number that the total is for.
    if (!answer || !succeeded(answer)) form.number = copies.value?.number ?? 1
    else if (Number(answer.price)) copies.value = { number, price: Number(answer.price), info: answer.info }
  }

  function begin(mode = 0, price?: Numeric) {
    Object.assign(form, { istype: mode, zixun_type: soonest(), minutes: unit(), number: 1 })
    startPrice.value = price
    // The purchase before may have used up the first order.
    buyer.value = copies.value = undefined
    places.begin()
    const asking: Promise<unknown> | undefined =
      rule.value.rated && quietly(learnBuyer()).finally(() => rating.value === asking && (rating.value = undefined))
    rating.value = asking
  }

  function openCoupons() {
    const { id, is_coupon, member_id, hover_type } = item.value
    const price = amounts.value.beforeCoupon
    const type = rule.value.coupon

    if (entry.value === Entry.hypnosisCentre) void toast('暂未开放')
    else if (entry.value === Entry.listeningGroup) pickCoupon({ type: 1, price, is_coupon, member_id })
    else if (entry.value === Entry.store) pickCoupon({ type: 6, price })
    else if (typeof type === 'number') {
      const appraisal_id = is(CheckoutKind.test) ? id : undefined
      pickCoupon({ type, price, appraisal_id, is_class: is(CheckoutKind.enrolment) ? 1 : undefined })
    } else pickCoupon({ type: 1, price, is_coupon, member_id, ready_second: hover_type })
  }

  /** The choice, or the person has been told what is missing. */
  function confirm(): CheckoutChoice | undefined {
    if (is(CheckoutKind.service) && same(item.value.is_free, 2)) return void toast(item.value.freetxt, { ms: 5000 })
    const { type, fields, forgets = [] } = rule.value
    const complete = passes([form.agreed, '请先同意协议'], ...recipient.checks(), [
      !places.isNeeded || places.selected,
      '请选择门店',
    ])
    if (!complete) return

    const all = {
      ...form,
      ...recipient.fields(),
      ...amounts.value,
      num: is(CheckoutKind.setMeal) ? 1 : form.minutes,
      coupon_num: coupon_num.value,
      store_id: places.selected?.value ?? 0,
      to_member_id: props.coupon_frendId ?? 0,
    }
    const sent = fields.filter(field => field !== 'store_id' || entry.value === Entry.plain)
    const { tj_phone, seek_mobile } = recipient
    for (const phone of forgets) recipient[phone] = ''
    props.payment?.quote(total.value, () => {
      Object.assign(recipient, { tj_phone, seek_mobile })
      open.value = true
    })
    return { type, ...Object.fromEntries(sent.map(field => [field, all[field]])) }
  }

  return reactive({
    form,
    item,
    rule,
    is,
    inMode,
    amounts,
    total,
    paidByQuota,
    copies,
    rating,
    coupon_num,
    free,
    covered,
    recipient,
    places,
    begin,
    priceCopies,
    openCoupons,
    confirm,
  })
}
