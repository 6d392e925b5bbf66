import { onScopeDispose } from 'vue'
import { events } from '@/platform/events'
import { withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { quietly } from './answers'
import { pause } from './time'

const BETWEEN_TRIES = 2000

/**
 * For a request that follows a payment: without a connection it is repeated until the server answers, and then the member's own
 * records are read again. Its page waits meanwhile, so that nobody takes the purchase for lost and pays twice. `undefined`: the
 * page is gone.
 */
export function useUntilHeard() {
  const page = usePage()
  let left = false
  onScopeDispose(() => (left = true))

  async function keepAsking<T>(ask: () => Promise<T>) {
    let answer: T | undefined
    while (!answer && !left) {
      await pause(BETWEEN_TRIES)
      answer = left ? undefined : await quietly(ask())
    }
    if (answer) events.emit('own_records_stale')
    return answer
  }

  return async function untilHeard<T>(ask: () => Promise<T>) {
    const answer = await quietly(ask())
    if (answer || left) return answer
    return page.isOnTop() ? withLoading('支付成功，正在等待网络', keepAsking(ask)) : keepAsking(ask)
  }
}
