import { ref } from 'vue'
import { isOk, listOf, quietly } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import { toCny } from '@/core/money'
import { usePaging } from '@/core/paging'
import { oneAtATime, throttle } from '@/core/taps'
import { storeCouponChoice } from '@/features/money/coupons/choice'
import { pages, usePage } from '@/platform/pages'
import { claimVoucher, myVouchers, usableVouchers, type VoucherRecord, vouchersOnOffer } from './api'

const LIMIT = 20
export const THANKS = '感谢您的领取，此代金券已成功入账若您已准备就绪，不妨立即使用，以便继续领取更多优惠。'

const CLAIMING = { title: '领取代金券', ask: vouchersOnOffer }
const HOLDING = { title: '我的代金券', ask: myVouchers }
const CHOOSING = { title: '选择代金券', ask: usableVouchers }

type Box = 'user_massage' | 'user_image'
const openCourses = () => pages.open('/pages/min/Organizer/index/index', { type: 1 })

export function useVouchers(boxes: () => { onShowBox(name: Box): void; onHideBox(name: Box): void } | null) {
  const page = usePage<'/pages/min/voucher/voucher'>()
  const mode = [CLAIMING, HOLDING, CHOOSING][Number(page.query.type) - 1] ?? CLAIMING
  const id = (mode === CHOOSING && page.query.id) || 0
  const list = usePaging(paging => mode.ask({ ...paging, keywords: '', id }), { limit: LIMIT })
  const claimable = ref(false)

  async function lookForOffers() {
    const answer = await quietly(vouchersOnOffer({ page: 1, limit: LIMIT, keywords: '', id }))
    claimable.value = !!answer && isOk(answer) && listOf(answer.data).length > 0
    if (claimable.value) boxes()?.onShowBox('user_image')
  }

  keepCurrent(list.again)
  if (mode === HOLDING) page.onLoad(lookForOffers)

  const claim = oneAtATime(async (voucher: VoucherRecord) => {
    if (await stepOn(list.again, claimVoucher({ id: voucher.id }))) boxes()?.onShowBox('user_massage')
  })

  function choose({ amount, voucher_id }: VoucherRecord) {
    storeCouponChoice(toCny(amount), voucher_id)
    page.close()
  }

  return {
    title: mode.title,
    offered: mode === CLAIMING,
    list,
    claimable,
    take: throttle(mode === CLAIMING ? claim : mode === CHOOSING ? choose : openCourses),
    /** After a tap in the notice box or on the badge: opens the vouchers on offer, or the courses. */
    proceed() {
      boxes()?.onHideBox(mode === HOLDING ? 'user_image' : 'user_massage')
      return mode === HOLDING ? pages.open(page.route, { type: 1 }) : openCourses()
    },
  }
}
