import { listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'

export interface Option {
  /** Its letter, text and picture. */
  o_p: string
  o_n?: string
  o_m?: string
  /** In a branching test, the id of the question that follows. */
  o_t?: Numeric
}

export interface Question {
  id: Numeric
  title?: string
  image?: string
  option_json?: Option[]
  /** The chosen letter; empty while unanswered. */
  useranswer?: string
}

export const isChosen = ({ useranswer }: Question, { o_p, o_m }: Option) =>
  o_m ? same(useranswer, o_p) : String(useranswer ?? '').includes(o_p)

/** The place of the question that an option leads to, or -1. */
export const following = (questions: readonly Question[], option: Option) =>
  questions.findLastIndex(({ id }) => same(id, option.o_t))

/** A branch ends where the chosen option leads nowhere. */
export function endsBranch(questions: readonly Question[], question: Question) {
  const chosen = listOf(question.option_json).find(({ o_p }) => same(o_p, question.useranswer))
  return !!chosen && following(questions, chosen) < 0
}
