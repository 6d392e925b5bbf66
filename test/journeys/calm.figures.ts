import { setTimeout as pause } from 'node:timers/promises'
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

/** Each has parts that load above others. */
const SCREENS = [
  '/pages/live_broadcast/index/index',
  '/pages/live_broadcast/LiveNews/LiveNews?roomId=LiveRoom10000003&member_id=3',
  '/pages/counsel/onlineCounsel/onlineCounselDetail?id=1002',
  '/pages/set-meal/set-meal?id=2013',
  '/pages/min/poster/DiscountZone/DiscountZone?istype=7',
  '/pages/min/roll_package/hud',
  '/pages/min/Organizer/order_m/order_m',
  '/pages/new_class/index',
  '/website/index/index',
]
/** The pause between two answers, long enough to draw the first. A slower machine merely notices fewer shifts. */
const APART_MS = 80

/** The server's answers arrive one by one, the pictures after them. */
async function slowly(page: Page, first: 'oldest' | 'newest') {
  const held: Route[] = []
  const kindOf = (route: Route) => route.request().resourceType()
  function next() {
    const answers = held.filter(route => kindOf(route) === 'fetch')
    const route = (first === 'oldest' ? answers[0] : answers.at(-1)) ?? held[0]!
    return held.splice(held.indexOf(route), 1)[0]!
  }
  let turn = Promise.resolve()
  await page.route('**', route => {
    if (!['fetch', 'image'].includes(kindOf(route))) return route.continue()
    held.push(route)
    return (turn = turn.then(() => pause(APART_MS)).then(() => next().continue()))
  })
}

/** However long the answers take here, no part of the page gives up waiting for another. */
function standStill() {
  const { setTimeout } = window
  const short = (then: TimerHandler, ms = 0, ...rest: unknown[]) => (ms < 1000 ? setTimeout(then, ms, ...rest) : 0)
  Object.assign(window, { setTimeout: short })
}

const shiftOf = ({ page }: Phone) =>
  page.evaluate(
    () =>
      new Promise<number>(done => {
        const observer = new PerformanceObserver(list =>
          done(list.getEntries().reduce((sum, entry) => sum + (entry as PerformanceEntry & { value: number }).value, 0)),
        )
        observer.observe({ type: 'layout-shift', buffered: true })
        requestAnimationFrame(() => requestAnimationFrame(() => done(0)))
      }),
  )

test.for(SCREENS)('%s moves nothing while it loads', async route => {
  for (const first of ['oldest', 'newest'] as const) {
    const phone = await site.open(route, {
      as: CLIENT,
      before: page => Promise.all([page.addInitScript(standStill), slowly(page, first)]),
    })
    const shift = await shiftOf(phone)
    console.log(`${route}, the ${first} answer first: a shift of ${shift.toFixed(3)}`)
    expect(shift).toBeLessThanOrEqual(0.1)
  }
})
