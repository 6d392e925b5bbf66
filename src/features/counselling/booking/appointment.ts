/** What the button of the two booking pages does. They order on the main API, and end as the ordering road does. */
import { saysLoggedOut, succeeded } from '@/core/answers'
import type { Numeric, Outcome } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { orderService, type Provenance, SERVICE_PAY } from '@/features/counselling/ordering/api'
import { dueFor } from '@/features/counselling/ordering/dues'
import type OrderEnding from '@/features/counselling/ordering/OrderEnding.vue'
import type { TimeSelection } from '@/features/counselling/slots/grid'
import type { SlotGrid } from '@/features/counselling/slots/slotGrid'
import { storeGrid } from '@/features/counselling/slots/storedGrid'
import { openMyOrders } from '@/features/kit/routes/openers'
import { usePayment } from '@/features/money/payment/hosting'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { confirmPending, rebook } from './api'
import { ASK_FOR_PICK, NOTHING_PICKED, pickOf, SlotSeconds, slotsOrdered, whenOf } from './slotRequests'

/** After a refusal the times are read anew: somebody may have been quicker. */
function granted(answer: Outcome, grid: SlotGrid) {
  if (succeeded(answer)) return true
  if (!saysLoggedOut(answer)) void grid.loading?.again()
  return false
}

/** A new, paid appointment. The page places `<PayTypeBox :payment />` and the `<OrderEnding />` that `ending` gives. */
export function useNewAppointment(
  grid: SlotGrid,
  terms: Provenance & { on_type: Numeric },
  ending: () => InstanceType<typeof OrderEnding> | null,
  o: { exactly?: number; reminder?: number } = {},
) {
  const { subscribe_id = 0 } = usePage().query
  const payment = usePayment()

  function submit() {
    storeGrid(grid.week)
    const pick = pickOf(grid, ASK_FOR_PICK)
    if (!pick) return
    if (o.exactly && pick.time.length !== o.exactly) return toast(`需选择${o.exactly}个时间段`)
    return payment.buy({
      payapi: SERVICE_PAY,
      order: () => orderService({ ...slotsOrdered(subscribe_id, pick, SlotSeconds.hour), ...terms }),
      toPay: dueFor,
      paid({ sn }) {
        grid.markBooked(pick)
        ending()?.follow({ sn, reminder: o.reminder })
      },
    })
  }

  return { payment, submit }
}

const TO_READ = 1200

/** Chooses the time of an existing order: of a need that a counsellor has claimed (`id`), else of a booking that moves. */
export function useRescheduling(grid: SlotGrid, what: { id: number; order_id: number }) {
  const page = usePage()
  const { ask, done, leave } = what.id
    ? { ask: confirmPending, done: '预约成功', leave: () => openMyOrders('bought', pages.replace) }
    : { ask: rebook, done: '改签成功', leave: () => page.close() }
  let settled = false

  return oneAtATime(async () => {
    const pick = !settled && pickOf(grid, ASK_FOR_PICK)
    if (!pick || !granted(await withLoading('加载中', ask({ ...what, ...whenOf(pick) })), grid)) return
    settled = true
    grid.markBooked(pick)
    void toast(done, { icon: 'success' })
    page.laterIfOnTop(TO_READ, leave)
  })
}

/** One free hour for medical staff. `verify` asks for the worker's code, with which `order` tries again. */
export function useFreeHour(grid: SlotGrid, on_type: Numeric, verify: () => unknown) {
  const page = usePage()
  const { subscribe_id = 0 } = page.query
  let medical: Numeric = page.query.medical ?? 0
  let settled = false

  async function place(pick: TimeSelection) {
    const answer = await withLoading(
      '加载中',
      orderService({ ...slotsOrdered(subscribe_id, pick, SlotSeconds.quarter), on_type, medical }),
    )
    if (!granted(answer, grid)) return void (saysLoggedOut(answer) || verify())
    settled = true
    grid.markBooked(pick)
    page.later(1000, () => toast('下单成功', { ms: 2000 }))
    page.later(2100, () => page.close(2))
  }

  return oneAtATime(async (code?: string) => {
    if (settled) return
    medical = code ?? medical
    storeGrid(grid.week)
    const pick = pickOf(grid, NOTHING_PICKED)
    if (pick) await (pick.time.length > 1 ? toast('免费服务一个小时', { ms: 3000 }) : place(pick))
  })
}
