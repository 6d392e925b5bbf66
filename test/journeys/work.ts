import type { Browser } from 'playwright-core'
import { expect } from 'vitest'
import type { Phone } from './site'

type TraceEvent = { name: string; pid: number; tid: number; dur?: number; tdur?: number; args: { name?: string } }

export const FRAME_MS = 1000 / 60

/** How long `buildRows` takes on the machine where the figures' limits were found. */
const USUAL_MS = 6
const [WARMING_UP, TIMES] = [4, 5]

function buildRows() {
  const list = document.createElement('ul')
  list.innerHTML = Array.from({ length: 100 }, (_, n) => `<li><b>${n}</b><span>${n * 7}</span></li>`).join('')
  document.body.append(list)
  for (const row of list.querySelectorAll('li')) row.style.padding = `${row.textContent.length}px`
  void list.offsetHeight
  list.remove()
}

/** How many times longer than usual the same work takes in this browser, as on an old laptop or a busy machine. */
async function slownessOf(browser: Browser) {
  const page = await browser.newPage()
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  async function worked() {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'ThreadTime')!.value * 1000
  }
  const took: number[] = []
  for (let time = 0; time < WARMING_UP + TIMES; time++) {
    const before = await worked()
    await page.evaluate(buildRows)
    took.push((await worked()) - before)
  }
  await page.close()
  return took.slice(WARMING_UP).sort((a, b) => a - b)[TIMES >> 1]! / USUAL_MS
}

/**
 * Measures how much a page works, not how much time passes, so that neither a slow nor a busy machine fails a figure. The
 * milliseconds are converted to those of the machine where the figures' limits were found.
 */
export async function workDuring({ page }: Pick<Phone, 'page'>, doing: () => Promise<unknown>) {
  const browser = page.context().browser()!
  const slownessBefore = await slownessOf(browser)
  await browser.startTracing(page, { categories: ['toplevel'] })
  let trace: Buffer | undefined
  try {
    await doing()
  } finally {
    // Also after a failure: a browser that still records can't measure the next figure.
    trace = await browser.stopTracing()
  }
  const slowness = Math.max(slownessBefore, await slownessOf(browser))
  const { traceEvents } = JSON.parse(String(trace)) as { traceEvents: TraceEvent[] }
  const threads = traceEvents.filter(({ args }) => args?.name === 'CrRendererMain')
  const tasks = traceEvents.filter(
    ({ name, pid, tid }) => name.endsWith('::RunTask') && threads.some(one => one.pid === pid && one.tid === tid),
  )
  const sum = (of: 'dur' | 'tdur') => tasks.reduce((total, task) => total + (task[of] ?? 0), 0) / 1000
  /** How many times longer the tasks took than they worked: 1 on an idle machine. */
  const waiting = Math.max(1, sum('dur') / sum('tdur'))
  return {
    /** How many ms each task of the pages' threads has worked, such as a frame. Waiting for a processor doesn't count. */
    tasks: tasks.map(({ tdur = 0 }) => tdur / 1000 / slowness).filter(Boolean),
    total: sum('tdur') / slowness,
    waiting,
    /** How many times longer than usual something takes by the clock: for limits on time that passes. */
    delay: waiting * slowness,
  }
}

/** Over so many frames: the work of one on average, and how many came late because of their own work. */
export async function framesDuring(phone: Phone, frames: number, doing: () => Promise<unknown>) {
  const { tasks, total } = await workDuring(phone, doing)
  expect(tasks.length, 'the trace holds every frame').toBeGreaterThanOrEqual(frames)
  return { perFrame: total / frames, late: tasks.filter(ms => ms > 25).length }
}
