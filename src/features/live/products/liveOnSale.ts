import { computed, reactive, ref, watch } from 'vue'
import { isOk, quietly, saysLoggedOut, signInAgain, succeeded } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { noticeLater } from '@/core/reports'
import { currentMember, signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { counsellorProfile } from '@/features/counselling/counsellors/api'
import { reserve } from '@/features/live/scheduled/reservations'
import type { CheckoutChoice } from '@/features/money/checkout/purchase'
import { useSponsor } from '@/features/money/checkout/sponsor'
import { useCouponChoice } from '@/features/money/coupons/choice'
import { usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { modal, toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'
import { acceptOffer, receivingOffer } from './api'
import { kindOf } from './kinds'
import { linkTo, posterOf, shareDataOf } from './sharing'
import { offerOf } from './states'
import { isFromBrowser, watchClass, watchScheduled } from './watching'

interface Checkout {
  onShowBox(): unknown
  onHideBox(): unknown
}

/** A live's page: what it shows, and the way from there to a reservation, a purchase and the live itself. */
export function useLiveOnSale(checkout: () => Checkout | null) {
  const page = usePage<'/pages/live/liveDetail/index'>()
  const { open_id: id = '', istype = '0', share_id = '0' } = page.query
  const kind = kindOf(istype)
  const payment = usePayment()
  const coupon = useCouponChoice()
  const agreed = ref(true)
  const isSponsor = useSponsor()

  const live = useLoading(
    () => kind.load(id),
    answer => answer.live,
  )
  const anchor = useLoading(
    () => counsellorProfile({ member_id: live.value?.member_id }),
    answer => answer.data,
  )
  keepCurrent(live.again)
  page.onPullDown(live.again)
  // With each answer: whether the anchor is on air may have changed, too.
  watch(
    () => live.value,
    value => value?.member_id && anchor.again(),
  )
  noticeLater()

  const href = linkTo(id, istype)

  async function agree(on: boolean) {
    agreed.value = on
    if (!hasToken()) return
    const answer = await quietly(kind.agree(id, on ? 1 : 2))
    if (!answer || !succeeded(answer, { refused() {} })) agreed.value = false
  }

  const watchIt = oneAtATime(async () => {
    const visit = { page, agreed: agreed.value, href, share_id }
    if (live.value) await (same(istype, 4) ? watchScheduled : watchClass)(live.value, visit)
    // Where it didn't open, it may be over.
    if (page.isOnTop()) void quietly(live.again())
  })

  function openCheckout() {
    coupon.reset()
    checkout()?.onShowBox()
  }

  /** Before the checkout the member is asked about an offer that takes the place of the purchase, if there is one. */
  const buy = oneAtATime(async () => {
    const { tanc, appointment_id = '' } = live.value!
    if (!signedIn()) return
    const offer = same(tanc, 1) ? await withLoading('加载中', receivingOffer({ appointment_id })) : undefined
    if (offer && saysLoggedOut(offer)) return signInAgain(offer)
    if (!offer || !isOk(offer)) return openCheckout()
    const answer = await modal({ text: offer.msg })
    if (answer === 'cancel') openCheckout()
    if (answer !== 'ok' || !succeeded(await withLoading('加载中', acceptOffer()))) return
    await live.again()
    await watchIt()
  })

  function order({ tj_phone: mobile = '' }: CheckoutChoice) {
    checkout()?.onHideBox()
    return payment.buy({
      payapi: kind.payapi,
      order: () => kind.order({ live_id: id, appointment_id: id, bargain_id: coupon.bargain_id, mobile }),
      toPay: ({ response_data: { sn, price: fen } = {} }) => ({ sn, fen }),
      paid() {
        // Should the reload fail, the next tap must not buy again.
        if (live.value) live.value.is_buy = 1
        return live.again()
      },
    })
  }

  const isReserved = computed(() => Number(live.value?.is_appointment) > 0)
  const switchReservation = oneAtATime(async () => {
    const { roomnumber, is_appointment: reservation } = live.value!
    const reservable = { id, roomnumber, reservation }
    if (!isReserved.value) await reserve(kind.reservations, reservable, live.again)
    else if (await stepOn(live.again, kind.reservations.cancel(reservable))) void toast('取消成功')
  })

  return reactive({
    id,
    live,
    anchor,
    payment,
    coupon,
    checkoutKind: kind.checkout,
    agreed,
    agree,
    offer: computed(() => live.value && offerOf(live.value, !!currentMember())),
    watchIt,
    buy,
    order,
    /** Only for whoever has a seat. */
    canReserve: computed(() => !!live.value?.canReserve && same(live.value.is_buy, 1)),
    isReserved,
    switchReservation,
    share: () => live.value && shareDataOf(live.value, href, isSponsor.value && isFromBrowser(live.value)),
    poster: computed(() => live.value && posterOf(live.value, href)),
  })
}
