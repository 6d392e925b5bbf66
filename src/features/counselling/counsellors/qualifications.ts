import type { Numeric } from '@/core/endpoints'

/** By the codes of a member's `verify_types`. */
export const QUALIFICATIONS: Record<string, string> = {
  1: '二级咨询师',
  2: '三级咨询师',
  3: 'Belvane催眠师',
  4: '精神科医师',
  10: '塔罗咨询师',
  11: 'OH咨询师',
  12: '笔迹分析咨询师',
  13: '数字心理咨询师',
}

/** Other codes, such as a listener's, have no badge. */
export const qualificationsOf = (codes: Numeric[]) => codes.flatMap(code => QUALIFICATIONS[code] ?? [])
