import { computed, reactive, ref, type ShallowRef, watch } from 'vue'
import { keepCurrent } from '@/core/current'
import { type Loading, obtain, useLoading } from '@/core/loading'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { CheckoutKind } from '@/features/money/checkout/purchase'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { givenIn } from '@/platform/routes'
import { giftQuote, GIFTS_PAY, gradeTabs, orderGifts, type VipGradeTab } from './api'
import type MembershipCheckout from './MembershipCheckout.vue'
import { anyGrades, useGradeOffer } from './offer'

const BLUE = 'linear-gradient(100deg, #b2c3ff, #9fb4ff)'
const GOLD = 'linear-gradient(100deg, #ffd37b, #ffc96a)'

/** The grades, and the two purchases of the chosen one: for oneself and for friends. */
export function useGradesPage(checkout: Readonly<ShallowRef<InstanceType<typeof MembershipCheckout> | null>>) {
  const page = usePage<'/pages/vipinfo/index/index'>()
  const { from_user_id = 0 } = givenIn(page.query)
  const birthday = ref(false)

  const grades: Loading<VipGradeTab[]> = useLoading(gradeTabs, answer => {
    if (!grades.value) birthday.value = same(answer.is_birthday, 1)
    return anyGrades(answer)
  })
  const offer = useGradeOffer(grades)
  const quote = useLoading(
    () => giftQuote({ number: 1, grade_id: offer.grade!.grade_id }),
    ({ title, price, iscoupons, is_coupon }) => ({ title, price, iscoupons, is_coupon }),
  )
  const tint = computed(() => (offer.current === 0 && grades.value?.length !== 1 ? BLUE : GOLD))

  keepCurrent(grades.again)
  watch(
    () => offer.grade,
    () => {
      quote.value = undefined
      void quote.again()
    },
  )

  function turn(by: number) {
    const { length } = grades.value!
    offer.current = (offer.current + by + length) % length
  }

  function buy() {
    if (!signedIn()) return
    birthday.value = false
    const item = { title: offer.grade?.grade_title, ...quote.value, price: offer.plan?.pay_price }
    return checkout.value?.confirm(item, offer.purchase(from_user_id))
  }

  const give = oneAtATime(async () => {
    if (!signedIn()) return
    const terms = await obtain(quote)
    if (!terms) return
    const { grade_id } = offer.grade!
    await checkout.value?.confirm(
      terms,
      {
        payapi: GIFTS_PAY,
        order: chosen => orderGifts({ grade_id, small_shop_id: offer.small_shop_id, ...chosen }),
        toPay: ({ data }) => ({ sn: data?.sn, fen: data?.price }),
      },
      CheckoutKind.membershipGift,
    )
  })

  return reactive({ grades, offer, tint, birthday, turn, buy, give })
}
