import { main, type Numeric, type PageFields } from '@/core/endpoints'

export const CREDITED = 1

export interface PointsLedgerEntry {
  title?: string
  addtime?: string
  /** `CREDITED`; anything else was taken. */
  mode?: Numeric
  /** Without a sign. */
  integral?: Numeric
}

/** `integral` is the balance. */
export const pointsLedger = main<
  PageFields & { keywords?: string },
  { data: PointsLedgerEntry[]; count: Numeric; integral: Numeric }
>('/IntegralAll/getMyIntegralList')
