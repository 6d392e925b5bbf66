import { shallowReactive, ref } from 'vue'
import { toast, withLoading } from '@/platform/feedback'
import { type Judging, quietly, reasonOf, succeeded } from './answers'
import type { Outcome } from './endpoints'

export const NO_CONNECTION = '网络连接失败'

export interface Loading<T> {
  /** Stays while it is asked for again, and when that fails. */
  value: T | undefined
  state: 'loading' | 'ready' | 'failed'
  failure: string
  again(): Promise<void>
}

/**
 * One thing that a screen shows, for `Loaded`. It starts with `page.onLoad(thing.again)` or `page.onShow(thing.again)`;
 * the answer to an older question is dropped.
 */
export function useLoading<A extends Outcome, T>(
  ask: () => Promise<A>,
  pick: (answer: A) => T | null | undefined,
  judging?: Judging,
) {
  const value = ref<T>()
  let question = 0

  const loading: Loading<T> = shallowReactive({
    get value() {
      return value.value
    },
    set value(next) {
      value.value = next
    },
    state: 'loading',
    failure: '',
    async again() {
      const mine = ++question
      loading.state = 'loading'
      const answer = await quietly(ask())
      if (mine !== question) return
      if (answer && succeeded(answer, judging)) {
        value.value = pick(answer) ?? undefined
        loading.state = 'ready'
      } else {
        loading.failure = answer ? reasonOf(answer) : NO_CONNECTION
        loading.state = 'failed'
      }
    },
  })
  return loading
}

/** For a tap that can't go on without it: asks for what isn't there yet. Without it, the person has been told why. */
export async function obtain<T>(wanted: Loading<T>) {
  if (wanted.value === undefined) await withLoading('', wanted.again())
  if (wanted.value === undefined) void toast(wanted.failure || '暂无内容')
  return wanted.value
}
