/** The time of a consultation order, as it passes in the chat. It passes only while the chat is in front. */
import { onScopeDispose, shallowReactive } from 'vue'
import { isOk, listOf, quietly } from '@/core/answers'
import { type Off, same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'
import { type ConsultOrderTimer, openOrders, reduceTime } from './api'

const OFFER_AT = 180
const CLOSING_DELAY = 700

interface Listeners {
  /** `short`: the order began with no more than the three minutes. */
  runsLow(short: boolean): void
  over(): void
}

export function useCountdown(to_member_id: string, { runsLow, over }: Listeners) {
  const page = usePage()
  const clock = shallowReactive({
    order: undefined as ConsultOrderTimer | undefined,
    left: 0,
    /** Since the first order began. */
    elapsed: 0,
    /** The number of a paid renewal, which counts down next. */
    renewal: '',
    start,
  })

  let short = false
  let unreported = 0
  /** Seconds whose report got no yes: only the order's remaining time can tell whether they were counted. */
  let inDoubt = 0
  let reporting: Promise<unknown> | undefined
  let stopTicking: Off | undefined
  let countedUntil = 0
  let shown = true

  function start(order: ConsultOrderTimer) {
    Object.assign(clock, { order, left: Math.max(0, Number(order.hour_second) || 0), renewal: '' })
    inDoubt = 0
    short = clock.left <= OFFER_AT
    if (short) runsLow(true)
    run()
  }

  function run() {
    if (!shown || stopTicking) return
    countedUntil = Date.now()
    stopTicking = page.every(1000, tick)
  }

  /** By the clock: ticks come late, or not at all, on a busy phone. */
  function count() {
    const passed = Math.max(0, Math.min(clock.left, Math.round((Date.now() - countedUntil) / 1000)))
    countedUntil += passed * 1000
    unreported += passed
    Object.assign(clock, { left: clock.left - passed, elapsed: clock.elapsed + passed })
  }

  function tick() {
    const before = clock.left
    count()
    if (!clock.left) return end()
    if (before > OFFER_AT && clock.left <= OFFER_AT && !clock.renewal) runsLow(false)
  }

  function pause() {
    if (!stopTicking || !clock.order) return
    stopTicking()
    stopTicking = undefined
    count()
    if (!unreported || !hasToken()) return
    const hour_second = unreported
    unreported = 0
    reporting = quietly(reduceTime({ sn: clock.order.sn, hour_second })).then(answer => {
      if (!answer || !isOk(answer)) inDoubt += hour_second
    })
  }

  /** `null`: it isn't open. `undefined`: that can't be known now. */
  async function lookUp(sn: string) {
    await reporting
    const answer = await quietly(openOrders({ to_member_id }))
    return answer && isOk(answer) ? (listOf(answer.data).find(order => same(order.sn, sn)) ?? null) : undefined
  }

  async function end() {
    pause()
    const next = clock.renewal && (await lookUp(clock.renewal))
    if (next) return start(next)
    clock.order = undefined
    void toast(short ? '服务时长已用尽' : '剩余时间已到')
    page.later(CLOSING_DELAY, over)
  }

  /** A call or a room may have drawn on the order meanwhile. */
  async function resume({ sn }: ConsultOrderTimer) {
    const now = await lookUp(sn)
    if (stopTicking || clock.order?.sn !== sn) return
    if (now !== undefined) {
      const onServer = Number(now?.hour_second) || 0
      if (onServer >= clock.left + inDoubt) unreported += inDoubt
      inDoubt = 0
      clock.left = Math.max(0, onServer - unreported)
    }
    run()
  }

  page.onShow(() => {
    shown = true
    return clock.order && resume(clock.order)
  })
  page.onHide(() => {
    shown = false
    pause()
  })
  onScopeDispose(pause)

  return clock
}
