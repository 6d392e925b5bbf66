/**
 * One's own orders, rooms, needs, gifts and stocks change without this screen: the other party acts, another tab pays,
 * time runs out. These keep what it shows true.
 */
import { events } from '@/platform/events'
import { withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { push } from '@/platform/push'
import { type Judging, quietly, succeeded } from './answers'
import type { Outcome } from './endpoints'

/** Reads own records whenever the page shows, when a purchase was refused, and when a push arrives: it may be about one of them. */
export function keepCurrent(load: () => Promise<unknown>) {
  const page = usePage()
  page.onShow(load)
  const again = () => page.isOnTop() && quietly(load())
  push.on('received', again)
  events.on('own_records_stale', again)
}

/** For a countdown on one of them that has run out: a second later the server has moved it on, and it is read again. */
export function useRunOut() {
  const page = usePage()
  return () => page.later(1000, () => events.emit('own_records_stale'))
}

/**
 * A step on one of them: true, or the person has been told why not. The records are read again either way, for a refusal
 * or a lost reply says that what is shown is no longer so.
 */
export async function stepOn(load: () => Promise<unknown>, request: Promise<Outcome>, judging?: Judging) {
  try {
    return succeeded(await withLoading('加载中', request), judging)
  } finally {
    void quietly(load())
  }
}
