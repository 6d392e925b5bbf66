import type { Numeric } from '@/core/endpoints'
import { saveTable } from '@/core/exports'
import { SIGN_IN_EXPORT } from './api'

/** Who signed in to a show. */
export const exportSignIns = (record_id: Numeric | undefined) =>
  saveTable({ road: 'live', path: SIGN_IN_EXPORT }, { record_id }, '签到记录')
