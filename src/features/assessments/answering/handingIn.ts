import { agrees } from '@/platform/feedback'

/** Asked before a test or an exam is handed in of which so many questions are unanswered. */
export const agreesToMissing = async (count: number) => !count || (await agrees(`还有 ${count} 题未作答，确定交卷吗？`))
