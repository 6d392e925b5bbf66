import { onTestFinished, vi } from 'vitest'

const ROW = 60
const VIEWPORT = 100_000

/** A page test has no layout, and a virtual list draws nothing without one. For `world`: every row fits into its list. */
export function layOut() {
  class Measurer {
    tell: (entries: object[]) => void
    constructor(tell: (entries: object[]) => void) {
      this.tell = tell
    }
    observe(target: Element) {
      const height = target.matches('[role=log]') ? VIEWPORT : ROW
      queueMicrotask(() => this.tell([{ target, contentRect: { width: 375, height } }]))
    }
    unobserve() {}
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', Measurer)
  // The list begins with the next frame, which would wait for the test's clock.
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => queueMicrotask(draw))
  vi.stubGlobal('cancelAnimationFrame', () => {})
  onTestFinished(() => void vi.unstubAllGlobals())
}
