import { ref } from 'vue'

const HABIT_MS = 1000

/** The place in a paper. */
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
    /** An answer leads on by itself. */
    leadOn(index: number) {
      show(index)
      ledOnAt = Date.now()
    },
    /** Whoever taps "下一题" after an answer, out of habit, is there already: no open question is passed over. */
    isThere: () => Date.now() - ledOnAt < HABIT_MS && !isAnswered(questions()[current.value]!),
  }
}
