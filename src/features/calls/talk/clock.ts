import { computed, reactive, ref } from 'vue'
import { isOk, quietly } from '@/core/answers'
import { memberPush } from '@/core/api'
import { type Numeric, viaLive } from '@/core/endpoints'
import { minutesAndSeconds } from '@/core/time'
import { orderTime } from '@/features/kit/roomEntry/api'
import { type Off, same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import type { Allowance, Reminder } from './allowances'

export const TIME_IS_UP = '咨询时间已超时'
const LOG_EVERY = 5

interface Terms {
  sn: string
  allowance: Allowance
  overLiveRoad?: boolean
  remind?(text: string): void
  timeUp(): void
  /** Every five seconds, with the seconds so far. */
  log?(seconds: number): void
}

/** The clock of a call or a room. Every tick reads the time, since a hidden tab's timers doze. */
export function useTalkClock({ sn, allowance, overLiveRoad, remind, timeUp, log }: Terms) {
  const page = usePage()
  const [askTime, push] = overLiveRoad ? [viaLive(orderTime), viaLive(memberPush)] : [orderTime, memberPush]
  const elapsed = ref(0)
  const renewable = ref(false)
  /** The party of the order who gets the push before the end. */
  const pushTo = ref<Numeric>()
  let origin = 0
  let stopTicks: Off | undefined
  let metered = false
  let logged = 0
  let question = 0
  /** Unknown until the server has told the order's time: nothing ends before that. */
  let plan: { end: number; reminders: Reminder[] } | undefined

  /** Since the start, rounded up; 0 before it. */
  const seconds = () => origin && Math.ceil((Date.now() - origin) / 1000)

  async function readTime() {
    const mine = ++question
    const answer = await quietly(askTime({ sn }))
    const ms = Number.parseFloat(String(answer?.response_data))
    if (mine !== question || !answer || !isOk(answer) || Number.isNaN(ms)) return
    const length = Math.round(ms / 1000) + allowance.grace
    const reminders = allowance.reminders.filter(({ before }) => before < length)
    plan = { end: (metered ? elapsed.value : 0) + length, reminders }
    pushTo.value = answer.member_id
    renewable.value = same(answer.iss, 1)
  }

  function meter() {
    if (elapsed.value >= logged + LOG_EVERY) {
      logged = elapsed.value
      log?.(seconds())
      if (!plan) void readTime()
    }
    if (!plan) return
    const left = plan.end - elapsed.value
    if (left <= 0) {
      stop()
      return timeUp()
    }
    const due = plan.reminders.findLastIndex(({ before }) => left + (allowance.lag ?? 0) <= before)
    if (due < 0) return
    remind?.(plan.reminders[due]!.text)
    plan.reminders = plan.reminders.slice(due + 1)
    if (!plan.reminders.length) void quietly(push({ id: pushTo.value ?? 0, type: 10, order_number: sn }))
  }

  function stop() {
    stopTicks?.()
    metered = false
  }

  /** Counts from 00:00 without an end: for waiting, and for a call that has no limit. */
  function count() {
    stop()
    origin = Date.now()
    elapsed.value = logged = 0
    stopTicks = page.every(1000, () => {
      elapsed.value = Math.round((Date.now() - origin) / 1000)
      if (metered) meter()
    })
  }

  /** Counts from 00:00 against the order's time; a clock that does so already goes on. */
  function start() {
    if (metered) return
    count()
    metered = true
    if (!plan) void readTime()
  }

  /** The order's time has changed. A clock that runs against it starts over. */
  function readAnew() {
    plan = undefined
    if (!metered) return void readTime()
    stop()
    start()
  }

  const text = computed(() => minutesAndSeconds(elapsed.value))
  return reactive({ text, renewable, pushTo, seconds, readTime, count, start, readAnew, stop })
}
