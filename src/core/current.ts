/**
 * The member's own orders, rooms, needs, gifts and stocks can change while a screen shows them: the other party acts, another tab
 * pays, time runs out. These functions read them again.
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

/** For an own record whose countdown has run out: a second later, when the server has changed the record, it is read again. */
export function useRunOut() {
  const page = usePage()
  return () => page.later(1000, () => events.emit('own_records_stale'))
}

/**
 * Takes a step on an own record, such as an order: true, or the person has been told why not. The records are read again either
 * way: after a refusal or a lost reply, what is shown may be out of date.
 */
export async function stepOn(load: () => Promise<unknown>, request: Promise<Outcome>, judging?: Judging) {
  try {
    return succeeded(await withLoading('加载中', request), judging)
  } finally {
    void quietly(load())
  }
}
