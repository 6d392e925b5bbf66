/** The time of a consultation order, as it passes in the chat: only while the chat is in front, and the other has it open too. */
import { onScopeDispose, shallowReactive } from 'vue'
import { isOk, listOf, quietly } from '@/core/answers'
import { type Off, same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'
import { type ConsultOrderTimer, openOrders, reduceTime } from './api'

const OFFER_AT = 180
const REPORT_EVERY = 5
const CLOSING_DELAY = 700
/** In seconds: an order that ends with more left has been ended elsewhere, since the guess is never so far off. */
const ENDED_ABOVE = 30

interface Listeners {
  /** `short`: the order began with no more than the three minutes. */
  runsLow(short: boolean): void
  over(): void
}

export function useOrderCountdown(to_member_id: string, { runsLow, over }: Listeners) {
  const page = usePage()
  const clock = shallowReactive({
    order: undefined as ConsultOrderTimer | undefined,
    /** Between two reports this is a guess: the server alone counts. */
    left: 0,
    /** Since the first order began. */
    elapsed: 0,
    /** Why no time passes now. */
    pause: '',
    /** The number of a paid renewal, which counts down next. */
    renewal: '',
    start,
  })

  let short = false
  let offered = false
  let stopTicking: Off | undefined
  let countedUntil = 0
  /** The part of `elapsed` that the server knows of. */
  let heard = 0
  let reportedAt = 0
  let reporting: Promise<void> | undefined
  let shown = true

  function start(order: ConsultOrderTimer) {
    Object.assign(clock, { order, left: Math.max(0, Number(order.hour_second) || 0), renewal: '' })
    heard = clock.elapsed
    short = offered = clock.left <= OFFER_AT
    if (short) runsLow(true)
    run()
  }

  function run() {
    if (!shown || !clock.order) return
    stopTicking?.()
    countedUntil = Date.now()
    stopTicking = page.every(1000, tick)
    void report()
  }

  /** By the clock: ticks come late, or not at all, on a busy phone. */
  function tick() {
    const passed = Math.round((Date.now() - countedUntil) / 1000)
    countedUntil += passed * 1000
    const spent = clock.pause ? 0 : Math.min(clock.left, passed)
    Object.assign(clock, { left: clock.left - spent, elapsed: clock.elapsed + spent })
    offer()
    if ((spent && !clock.left) || countedUntil - reportedAt >= REPORT_EVERY * 1000) void report()
  }

  function offer() {
    if (offered || clock.left > OFFER_AT) return
    offered = true
    if (!clock.renewal) runsLow(false)
  }

  const report = () => (reporting ??= tell().finally(() => (reporting = undefined)))

  /** What wasn't heard is reported again with the next seconds. */
  async function tell() {
    const { order } = clock
    if (!order || !hasToken()) return
    reportedAt = Date.now()
    const hour_second = clock.elapsed - heard
    const answer = await quietly(reduceTime({ sn: order.sn, hour_second }))
    if (order !== clock.order) return
    // Without a connection the two aren't in the chat together, and no time passes.
    if (!answer) return void (clock.pause = '网络已断开')
    if (!isOk(answer)) return
    heard += hour_second
    // Its time wasn't up: it has been ended elsewhere.
    const ended = clock.left > ENDED_ABOVE
    const left = Number(answer.hour_second ?? NaN)
    Object.assign(clock, { left: Number.isNaN(left) ? clock.left : left, pause: answer.pause ?? '' })
    offer()
    if (!clock.left && shown) await end(ended)
  }

  async function end(early: boolean) {
    stopTicking?.()
    const renewal = clock.renewal && (await quietly(openOrders({ to_member_id })))
    const next = renewal && isOk(renewal) && listOf(renewal.data).find(({ sn }) => same(sn, clock.renewal))
    if (next) return start(next)
    clock.order = undefined
    void toast(early ? '本次咨询已结束' : short ? '服务时长已用尽' : '剩余时间已到')
    page.later(CLOSING_DELAY, over)
  }

  function rest() {
    stopTicking?.()
    return report()
  }

  page.onShow(() => {
    shown = true
    run()
  })
  page.onHide(() => {
    shown = false
    void rest()
  })
  // A page that is hidden has reported already, and may close under another member's login.
  onScopeDispose(() => shown && rest())

  return clock
}
