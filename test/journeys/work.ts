import { expect } from 'vitest'
import type { Phone } from './site'

type TraceEvent = { name: string; pid: number; tid: number; dur?: number; tdur?: number; args: { name?: string } }

export const FRAME_MS = 1000 / 60

/** Figures judge by this and not by the time that passes: a busy machine must not fail them. */
export async function workDuring({ page }: Pick<Phone, 'page'>, doing: () => Promise<unknown>) {
  const browser = page.context().browser()!
  await browser.startTracing(page, { categories: ['toplevel'] })
  let trace: Buffer | undefined
  try {
    await doing()
  } finally {
    // Also after a failure: a browser that still records can't measure the next figure.
    trace = await browser.stopTracing()
  }
  const { traceEvents } = JSON.parse(String(trace)) as { traceEvents: TraceEvent[] }
  const threads = traceEvents.filter(({ args }) => args?.name === 'CrRendererMain')
  const tasks = traceEvents.filter(
    ({ name, pid, tid }) => name.endsWith('::RunTask') && threads.some(one => one.pid === pid && one.tid === tid),
  )
  const sum = (of: 'dur' | 'tdur') => tasks.reduce((total, task) => total + (task[of] ?? 0), 0) / 1000
  return {
    /** The milliseconds of each task of the pages' threads, of which a frame is one, by the thread's own clock: it stands while the thread waits for a processor. */
    tasks: tasks.map(({ tdur = 0 }) => tdur / 1000).filter(Boolean),
    total: sum('tdur'),
    /** How many times longer the tasks took than they worked: 1 on an idle machine. */
    delay: Math.max(1, sum('dur') / sum('tdur')),
  }
}

/** Over so many frames: the work of one on average, and how many came late because of their own work. */
export async function framesDuring(phone: Phone, frames: number, doing: () => Promise<unknown>) {
  const { tasks, total } = await workDuring(phone, doing)
  expect(tasks.length, 'the trace holds every frame').toBeGreaterThanOrEqual(frames)
  return { perFrame: total / frames, late: tasks.filter(ms => ms > 25).length }
}
