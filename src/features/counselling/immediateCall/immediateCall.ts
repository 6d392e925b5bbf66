import { computed, reactive, shallowRef } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import { useCountdown } from '@/core/countdown'
import { keepCurrent } from '@/core/current'
import { useImUser } from '@/core/imStore'
import { oneAtATime } from '@/core/taps'
import { checkPermissionRecord } from '@/features/kit/permissions/callChecks'
import { decideOrder, Decision, type OrderRecord } from '@/features/orders/records/api'
import { standingOf } from '@/features/orders/records/codes'
import { agreesToReject, orderBySn } from '@/features/orders/records/order'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { backKey, pages, usePage } from '@/platform/pages'
import { sendVerdict, Verdict } from './answer'
import { acceptInstantOrder } from './api'

const IDLE = 0
const TO_DECIDE = 60
const TO_READ = 2000

/** The question whether to take an instant order. The countdown only urges: at 0 both buttons still work. */
export function useImmediateCall() {
  const page = usePage()
  // Only a push leads here, and a push carries nothing but a route.
  const asked = page.query
  const { order_number = '', remark } = same(asked.call, 1) ? asked : ({} as typeof asked)
  const order = shallowRef<OrderRecord>()
  const countdown = useCountdown()
  const lose_time = computed(() => countdown.left)
  const call = reactive({ showpopup: true, lose_time, remark: remark || '无留言', accept, refuse: oneAtATime(refuse) })

  countdown.start(TO_DECIDE)

  // Its client may call it off, or its time may pass, while the question stands.
  keepCurrent(async () => {
    if (!order_number) return
    order.value = await quietly(orderBySn('seller', order_number))
    if (!order.value || !call.showpopup || standingOf(order.value).is('waiting')) return
    decided()
    void toast(standingOf(order.value).is('refunded') ? '该订单已取消' : '该订单已处理')
    page.laterIfOnTop(TO_READ, backKey)
  })

  const tell = (verdict: number) => same(asked.is_now_call, 1) && void sendVerdict(verdict, asked)

  function decided() {
    call.showpopup = false
    useImUser().updateCallStatus(IDLE)
  }

  /** Hides the question while the decision is sent, and shows it again when no answer comes. */
  async function send<T>(request: () => Promise<T>) {
    decided()
    return withLoading('加载中', request()).catch((error: unknown) => {
      call.showpopup = true
      throw error
    })
  }

  async function accept() {
    const answer = await send(() => acceptInstantOrder({ sn: order_number }))
    if (succeeded(answer)) {
      tell(Verdict.accepted)
      void checkPermissionRecord()
    }
    page.laterIfOnTop(TO_READ, () => pages.switchTab('/pages/home/index'))
  }

  async function refuse() {
    if (!(await agreesToReject(order.value))) return
    const order_id = order.value?.id ?? order_number
    if (succeeded(await send(() => decideOrder({ order_id, status: Decision.reject })))) tell(Verdict.refused)
    page.whenOnTop(backKey)
  }

  return call
}
