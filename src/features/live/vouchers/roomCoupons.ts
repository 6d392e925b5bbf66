import { reactive, ref } from 'vue'
import { quietly, SILENT, succeeded } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { refreshMember } from '@/core/memberRecord'
import { throttle } from '@/core/taps'
import type { LiveCouponCard } from '@/features/live/commerce/api'
import { useRoom } from '@/features/live/room/room'
import { Kind } from '@/features/money/coupons/kinds'
import { usePayment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { BuyMode, claimRoomCoupon, COUPON_PAY, GONE, issueVoucher, orderRoomCoupon } from './api'

const ONE_TAP_IN = 1000
const PAYMENT_READ_FOR = 600

/** Claiming, buying, giving and issuing the coupons of a room. */
export function useRoomCoupons() {
  const page = usePage()
  const { coupons, popups, fromMemberId } = useRoom()
  const payment = usePayment()
  const gift = reactive({ asked: false, seek_mobile: '' })
  const toGive = ref<LiveCouponCard>()

  function accepts(answer: Outcome, card: LiveCouponCard) {
    if (!same(answer.code, GONE)) return succeeded(answer)
    void toast(answer.msg, { at: 'bottom' })
    coupons.gone(card)
    return false
  }

  async function claim(card: LiveCouponCard) {
    if (same(card.is_receive, 1)) return toast('已领取', { at: 'bottom' })
    const answer = await withLoading('领取中', claimRoomCoupon({ id: card.id }))
    if (!accepts(answer, card)) return
    const { txt, price, number } = answer
    coupons.change(card, { is_receive: 1 })
    popups.close('Modal_Coupon')
    if (same(number, 0)) popups.open('user_massage_box', txt)
    else popups.open('sign_in', { txt, price })
  }

  const order = (card: LiveCouponCard, buy_type: number) =>
    payment.buy({
      payapi: COUPON_PAY,
      order: () => orderRoomCoupon({ coupon_id: card.id, buy_type, seek_mobile: gift.seek_mobile, from_id: fromMemberId }),
      accepts: answer => accepts(answer, card),
      toPay({ response_data }) {
        gift.asked = false
        return { sn: response_data?.sn, fen: response_data?.price }
      },
      paid({ answer: { txt } }) {
        // Only the server's words tell who has got the gift.
        if (buy_type === BuyMode.gift) page.later(PAYMENT_READ_FOR, () => popups.open('user_massage_box', txt))
        else if (same(card.coupon_type, Kind.voucher))
          page.later(PAYMENT_READ_FOR, () => popups.open('sign_in', { txt, bought: true }))
        return quietly(refreshMember(SILENT))
      },
    })

  function buy(card: LiveCouponCard) {
    if (!same(card.jiacan, BuyMode.gift)) return order(card, BuyMode.own)
    toGive.value = card
    gift.asked = true
  }

  async function issue({ id }: LiveCouponCard) {
    if (succeeded(await withLoading('发放中', issueVoucher({ coupo_id: id, num: 0 })))) void toast('发放成功')
  }

  const tapped = throttle((act: () => unknown) => act(), ONE_TAP_IN)
  return {
    payment,
    gift,
    claim: (card: LiveCouponCard) => tapped(() => claim(card)),
    buy: (card: LiveCouponCard) => tapped(() => buy(card)),
    issue: (card: LiveCouponCard) => tapped(() => issue(card)),
    give: () => tapped(() => order(toGive.value!, BuyMode.gift)),
  }
}
