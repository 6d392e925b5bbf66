import { ref } from 'vue'

const HABIT_MS = 1000

/** Which question of a paper shows. */
export function useTurning<Row>(questions: () => readonly Row[], isAnswered: (question: Row) => unknown) {
  const current = ref(0)
  let ledOnAt = -Infinity

  function show(index: number) {
    ledOnAt = -Infinity
    if (questions()[index]) current.value = index
  }

  return {
    current,
    show,
    /** Shows the question to which an answer leads by itself. */
    leadOn(index: number) {
      show(index)
      ledOnAt = Date.now()
    },
    /** True just after an answer has led on: a tap on "下一题" is a habit then, and must not pass over the open question. */
    isThere: () => Date.now() - ledOnAt < HABIT_MS && !isAnswered(questions()[current.value]!),
  }
}
