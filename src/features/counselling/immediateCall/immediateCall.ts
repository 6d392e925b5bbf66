import { computed, reactive } from 'vue'
import { succeeded } from '@/core/answers'
import { useCountdown } from '@/core/countdown'
import { useImUser } from '@/core/imStore'
import { checkPermissionRecord } from '@/features/kit/permissions/callChecks'
import { same } from '@/platform/basics'
import { backKey, pages, usePage } from '@/platform/pages'
import { sendVerdict, Verdict } from './answer'
import { acceptInstantOrder } from './api'

const IDLE = 0
const TO_DECIDE = 60

/** The question whether to take an instant order. The countdown only urges: at 0 both buttons still work. */
export function useImmediateCall() {
  const page = usePage()
  // Only a push leads here, and a push carries nothing but a route.
  const asked = page.query
  const { order_number = '', remark } = same(asked.call, 1) ? asked : ({} as typeof asked)
  const countdown = useCountdown()
  const lose_time = computed(() => countdown.left)
  const call = reactive({ showpopup: true, lose_time, remark: remark || '无留言', accept, refuse })

  countdown.start(TO_DECIDE)

  const tell = (verdict: number) => same(asked.is_now_call, 1) && void sendVerdict(verdict, asked)

  function decide() {
    call.showpopup = false
    useImUser().updateCallStatus(IDLE)
  }

  async function accept() {
    decide()
    const answer = await acceptInstantOrder({ sn: order_number }).catch((error: unknown) => {
      call.showpopup = true
      throw error
    })
    if (succeeded(answer)) {
      tell(Verdict.accepted)
      void checkPermissionRecord()
    }
    page.laterIfOnTop(2000, () => pages.switchTab('/pages/home/index'))
  }

  function refuse() {
    decide()
    tell(Verdict.refused)
    backKey()
  }

  return call
}
