import { getCurrentScope, ref, shallowReactive, toRaw, watch } from 'vue'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { hasToken } from '@/platform/storage'
import { type Judging, quietly, reasonOf, saysLoggedOut, succeeded } from './answers'
import type { Outcome } from './endpoints'
import { currentMember } from './session'

export const NO_CONNECTION = '网络连接失败'

/** What would help: a sign-in, another try (the line was lost, the server busy), or neither of them. */
export type Remedy = 'signIn' | 'retry' | 'none'

export function remedyFor(answer: Outcome | undefined): Remedy {
  if (answer && saysLoggedOut(answer)) return 'signIn'
  return !answer || same(answer.error_code, 'unreadable') || /繁忙|稍后/.test(reasonOf(answer)) ? 'retry' : 'none'
}

/** Asks again when a visitor signs in, who may then get another answer. Gives a function to call after each answer. */
export function renewAtLogin(again: () => unknown) {
  let visitors = false
  if (getCurrentScope())
    watch(
      () => currentMember()?.id,
      id => id && visitors && again(),
    )
  return () => void (visitors = !hasToken())
}

const shownInPlace = new WeakSet<object>()
/** Marks a record or list whose widget shows a refusal itself while it has nothing else to show, so that no toast repeats it. */
export const showsRefusals = (loading: object) => void shownInPlace.add(toRaw(loading))
export const judgingFor = (loading: object, isEmpty: boolean, judging: Judging = {}): Judging =>
  isEmpty && !judging.refused && shownInPlace.has(toRaw(loading)) ? { ...judging, refused() {} } : judging

export interface Loading<T> {
  /** Stays while it is asked for again, and when that fails. */
  value: T | undefined
  state: 'loading' | 'ready' | 'failed'
  failure: string
  /** What would help after a failure. */
  remedy: Remedy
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
    remedy: 'retry',
    async again() {
      const mine = ++question
      loading.state = 'loading'
      const answer = await quietly(ask())
      if (mine !== question) return
      if (answer && succeeded(answer, judgingFor(loading, value.value === undefined, judging))) {
        value.value = pick(answer) ?? undefined
        loading.state = 'ready'
      } else {
        loading.failure = answer ? reasonOf(answer) : NO_CONNECTION
        loading.remedy = remedyFor(answer)
        loading.state = 'failed'
      }
      answered()
    },
  })
  const answered = renewAtLogin(loading.again)
  return loading
}

/** Gives a value that a tap needs, and loads it first if it is missing. Where it can't be had, the person has been told why. */
export async function obtain<T>(wanted: Loading<T>) {
  if (wanted.value === undefined) await withLoading('', wanted.again())
  if (wanted.value === undefined) void toast(wanted.failure || '暂无内容')
  return wanted.value
}
