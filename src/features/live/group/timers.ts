import { countDown } from '@/core/countdown'
import type { Off } from '@/platform/basics'

/** Where time comes from: a page, for instance. */
export interface Clock {
  later(ms: number, fn: () => unknown): Off
  every(ms: number, fn: () => unknown): Off
}

/** Timers by name: starting one replaces the one that runs under its name. */
export class Timers {
  private running = new Map<string, Off>()
  private ended = false

  constructor(private clock: Clock) {}

  later(name: string, ms: number, fn: () => unknown) {
    this.start(name, () => this.clock.later(ms, () => (this.running.delete(name), fn())))
  }

  every(name: string, ms: number, fn: () => unknown) {
    this.start(name, () => this.clock.every(ms, fn))
  }

  /** Tells the seconds that are left, at once and by the clock, down to 0. */
  countDown(name: string, seconds: number, tell: (secondsLeft: number) => unknown) {
    const later = (ms: number, fn: () => unknown) => (this.later(name, ms, fn), () => this.stop(name))
    countDown({ later }, Date.now() + seconds * 1000, tell)
  }

  stop(name: string) {
    this.running.get(name)?.()
    this.running.delete(name)
  }

  stopAll() {
    for (const name of this.running.keys()) this.stop(name)
  }

  /** For good: an answer that comes late starts none. */
  end() {
    this.ended = true
    this.stopAll()
  }

  private start(name: string, begin: () => Off) {
    this.stop(name)
    if (!this.ended) this.running.set(name, begin())
  }
}
