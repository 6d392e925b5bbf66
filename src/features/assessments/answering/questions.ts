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

const chosenIn = (question: Question) => listOf(question.option_json).find(({ o_p }) => same(o_p, question.useranswer))

/** A branch ends where the chosen option leads nowhere. */
export function endsBranch(questions: readonly Question[], question: Question) {
  const chosen = chosenIn(question)
  return !!chosen && following(questions, chosen) < 0
}

/** What is still to be answered: in a branching test, of the questions to which its answers lead. */
export function unanswered<Row extends Question>(questions: readonly Row[], branching: boolean) {
  const asked = new Set(branching ? questions.slice(0, 1) : questions)
  if (branching)
    // The loop also visits the questions that it adds on the way.
    for (const question of asked) {
      const chosen = chosenIn(question)
      const next = chosen && questions[following(questions, chosen)]
      if (next) asked.add(next)
    }
  return [...asked].filter(({ useranswer }) => !useranswer)
}
