import type { Check } from '@/core/checks'

/** A feedback form's own words for each field that is left empty. With them, a message of any length will do. */
export type Lacking = Record<'content' | 'name' | 'mobile', string>

export const saysEnough = (content: string): Check => [content.trim() && content.length >= 5, '内容不少于5字！']
