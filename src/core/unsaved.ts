import { watch } from 'vue'
import { loginStorage } from '@/platform/login'
import { usePage } from '@/platform/pages'
import type { Numeric } from './endpoints'

type Rows<Field extends string> = readonly ({ id?: Numeric } & { [F in Field]?: string })[]

const keyOf = (paper: string) => `answers_${paper}`

/**
 * The answers of a test or an exam that hasn't been handed in: they wait on this phone, as long as the login lasts, and the
 * back key asks in these `words`. Gives what puts earlier ones back into the questions.
 */
export function keepAnswers<Field extends string>(paper: string, field: Field, questions: () => Rows<Field>, words: string) {
  const given = () => questions().flatMap(question => (question[field] ? [[String(question.id), question[field]]] : []))
  watch(given, now => now.length && loginStorage.set(keyOf(paper), Object.fromEntries(now)))
  usePage().asksToLeave(() => given().length > 0 && !!loginStorage.get(keyOf(paper)) && words)

  return <Own extends Rows<Field>>(fresh: Own) => {
    const earlier = loginStorage.get<Record<string, Own[number][Field]>>(keyOf(paper)) ?? {}
    for (const question of fresh) question[field] ||= earlier[String(question.id)]!
    return fresh
  }
}

/** For a test or an exam that has been handed in. */
export const forgetAnswers = (paper: string) => loginStorage.remove(keyOf(paper))
