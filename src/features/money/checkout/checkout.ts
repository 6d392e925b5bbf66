/** The state of the checkout popup. The amounts follow from it, so a late answer can't undo what was chosen meanwhile. */
import { computed, reactive, shallowRef, watch } from 'vue'
import { isOk, listOf, quietly, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { NO_CONNECTION } from '@/core/loading'
import { getVip } from '@/core/vip'
import { birthdayDiscount } from '@/features/account/friends/api'
import { keepFittingCoupon, pickCoupon } from '@/features/money/coupons/choice'
import { FREE_USE, REBOOKING } from '@/features/money/coupons/kinds'
import { isMobile } from '@/core/text'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { giftCopiesPrice, sponsorState } from './api'
import { needsStore, ruleOf } from './kinds'
import { amountsOf, type Buyer } from './prices'
import { type Affiliation, type CheckoutChoice, CheckoutKind, type CheckoutProps, CourseMode, Entry, takesNow } from './purchase'

export const AT_ONCE = 1
export const BOOKED = 2
export const FOR_ONESELF = 1
export const FOR_ANOTHER = 2

export type Checkout = ReturnType<typeof useCheckout>

export function useCheckout(props: CheckoutProps) {
  const unit = () => props.initBuyNumberValue || 1
  const form = reactive({
    agreed: false,
    istype: 0,
    zixun_type: AT_ONCE,
    zixun_222: FOR_ONESELF,
    zixun_333: FOR_ANOTHER,
    minutes: unit(),
    number: 1,
    nums: 1,
    month: 1,
    tj_name: '',
    tj_phone: '',
    seek_mobile: '',
    affiliation: 0 as Numeric,
  })
  const buyer = shallowRef<Buyer>()
  const sponsor = shallowRef(false)
  const startPrice = shallowRef<Numeric>()
  const copies = shallowRef<{ number: number; price: Numeric; info?: string }>()
  /** The question for the buyer's rates, while it is under way. */
  const rating = shallowRef<Promise<unknown>>()
  const ownList = shallowRef<Affiliation[]>()

  const item = computed(() => props.ByConsulting ?? {})
  const rule = computed(() => ruleOf(props.active_nav, item.value))
  const entry = computed(() => Number(props.is_on_type) || Entry.plain)
  const is = (...kinds: CheckoutKind[]) => kinds.includes(props.active_nav)
  const inMode = (mode: number) => is(CheckoutKind.course) && form.istype === mode

  const options = computed(() =>
    listOf(ownList.value ?? props.md_affiliation_list).map(one => ({
      label: one.name ?? one.label ?? '',
      value: one.id ?? one.value ?? 0,
    })),
  )
  const selected = computed(() => options.value.find(option => same(option.value, form.affiliation)))
  const offersStores = computed(
    () => !rule.value.selects && options.value.length > 0 && entry.value === Entry.plain && !same(props.relatives, 1),
  )
  const offersQuota = computed(() => rule.value.selects === 'quota' && sponsor.value && same(item.value.is_minge, 1))
  /** Whom an enrolment can be for, by name; empty where there is nothing to say about it. */
  const enrolFor = computed((): Partial<Record<string, number>> => {
    if (!is(CheckoutKind.enrolment) || !(Number(item.value.is_belv) > 0)) return {}
    if (same(props.tt_tt, 2)) return { 自用: FOR_ONESELF }
    return { 给学员报名: FOR_ANOTHER, ...(same(item.value.quato_id, 7) && { 自用: FOR_ONESELF }) }
  })
  const forStudent = computed(() => '给学员报名' in enrolFor.value && (form.zixun_333 === FOR_ANOTHER || !enrolFor.value.自用))
  /** A free coupon is claimed by each for oneself. */
  const isGivable = computed(() => is(CheckoutKind.coupon) && Number(item.value.price) > 0)
  const isGift = computed(() => is(CheckoutKind.supervisionGift) || (isGivable.value && form.zixun_222 === FOR_ANOTHER))

  /** A quota pays for an enrolment as a free coupon would. */
  const coupon_num = computed(() => (offersQuota.value && selected.value ? FREE_USE : Number(props.coupon_num) || 0))
  const free = computed(() => coupon_num.value === FREE_USE)
  const covered = computed(() => free.value || (is(CheckoutKind.rebooking) && coupon_num.value === REBOOKING))
  const paidByQuota = computed(() => is(CheckoutKind.healingCamp) && Number(item.value.minge) > 0)

  function unitPrice() {
    if (is(CheckoutKind.rebooking)) return item.value.change_price
    if (inMode(CourseMode.copies) && copies.value) return copies.value.price
    const waiting = is(CheckoutKind.course, CheckoutKind.setMeal) && !buyer.value
    return (waiting && startPrice.value) || item.value.price
  }
  const soonest = () => (takesNow(item.value) ? AT_ONCE : BOOKED)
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

  keepFittingCoupon(() => amounts.value.beforeCoupon)
  watch(item, () => (form.nums = 1))
  watch(free, now => now && Object.assign(form, { zixun_type: soonest(), minutes: unit() }))

  async function learnBuyer() {
    const birthday = await birthdayDiscount()
    if (!isOk(birthday)) return
    const vip = await getVip()
    if (isOk(vip) && vip.data) buyer.value = { vip: vip.data, birthday: birthday.data }
  }

  async function learnSponsor() {
    const { code } = await sponsorState()
    if (same(code, 1) || same(code, 2)) sponsor.value = same(code, 1)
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
    buyer.value = copies.value = ownList.value = undefined
    const asking: Promise<unknown> | undefined =
      rule.value.rated && quietly(learnBuyer()).finally(() => rating.value === asking && (rating.value = undefined))
    rating.value = asking
    if (rule.value.selects === 'quota') void quietly(learnSponsor())
  }

  function replaceList(list: Affiliation[]) {
    ownList.value = list
    form.affiliation = 0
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
    const complete = passes(
      [form.agreed, '请先同意协议'],
      [!forStudent.value || form.tj_name.trim(), '请输入学员姓名'],
      [!forStudent.value || form.tj_phone.length === 11, '请输入正确的手机号'],
      [!isGift.value || (is(CheckoutKind.supervisionGift) ? isMobile(form.seek_mobile) : form.seek_mobile), '请输入正确的手机号'],
      [!(needsStore(rule.value) && offersStores.value) || selected.value, '请选择门店'],
    )
    if (!complete) return

    const all = {
      ...form,
      ...amounts.value,
      num: is(CheckoutKind.setMeal) ? 1 : form.minutes,
      coupon_num: coupon_num.value,
      store_id: selected.value?.value ?? 0,
      to_member_id: props.coupon_frendId ?? 0,
      zixun_222: isGift.value ? FOR_ANOTHER : FOR_ONESELF,
      zixun_333: forStudent.value ? FOR_ANOTHER : FOR_ONESELF,
    }
    const sent = fields.filter(field => field !== 'store_id' || entry.value === Entry.plain)
    for (const phone of forgets) form[phone] = ''
    return { type, ...Object.fromEntries(sent.map(field => [field, all[field]])) }
  }

  return reactive({
    form,
    item,
    rule,
    is,
    inMode,
    amounts,
    copies,
    rating,
    coupon_num,
    free,
    covered,
    paidByQuota,
    options,
    selected,
    offersStores,
    offersQuota,
    enrolFor,
    forStudent,
    isGivable,
    isGift,
    begin,
    priceCopies,
    replaceList,
    openCoupons,
    confirm,
  })
}
