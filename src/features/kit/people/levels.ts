import type { Numeric } from '@/core/endpoints'

/** The levels of counsellors from the first up. A level has three steps, and each step is a grade: 1 to 24. */
export const LEVELS = ['清', '明', '元', '宋', '唐', '汉', '秦', '上古'] as const
const STEPS = ['一', '二', '三'] as const
export const TOP_GRADE = LEVELS.length * STEPS.length

/** Counted from 1. */
export const levelNumber = (grade?: Numeric | null) => Math.ceil(Number(grade) / STEPS.length)
/** Undefined where there is no such grade. */
export const levelOf = (grade?: Numeric | null) => LEVELS[levelNumber(grade) - 1]
export const gradeName = (grade?: Numeric | null) =>
  levelOf(grade) && `${levelOf(grade)}·${STEPS[(Number(grade) - 1) % STEPS.length]}阶`
