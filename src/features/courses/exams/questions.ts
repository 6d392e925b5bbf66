import { same } from '@/platform/basics'
import { type GuideQuestion, GuideQuestionKind } from './api'

export const PASS_MARK = 60

export const takesSeveral = (question: GuideQuestion) => same(question.toptype, GuideQuestionKind.multiple)

/** The question's answer after a tap on the option with this letter. */
export function answerAfter(question: GuideQuestion, letter: string) {
  if (!takesSeveral(question)) return letter
  const chosen = (question.myass ?? '').split('')
  return (chosen.includes(letter) ? chosen.filter(other => other !== letter) : [...chosen, letter]).sort().join('')
}

const VERDICTS: Record<string, string> = { A: '对', B: '错' }

export const rightAnswer = ({ type, answer = '', zheng }: GuideQuestion) => (same(type, 1) ? VERDICTS[answer] : zheng)
