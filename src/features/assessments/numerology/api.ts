import { main, type Numeric } from '@/core/endpoints'
import type { NumberCodes } from '@/features/assessments/readingOrders/material'

/** `unite`: the twelve joint numbers, joined by commas. */
export const interpretNumbers = main<
  Record<'appraisal_id' | 'personality' | 'heart' | 'circumcenter' | 'subconscious' | 'later' | 'unite', Numeric>,
  { data: NumberCodes }
>('/Tarot/getJointPasswordList', { uncoded: true })
