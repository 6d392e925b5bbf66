import type { Numeric } from '@/core/endpoints'

/** What a dialog holds besides its plain text. */
export const DialogKind = { scheduledNow: 2, liveKinds: 3, stoppable: 4, scheduledLives: 5, orders: 6 } as const
export type DialogKind = (typeof DialogKind)[keyof typeof DialogKind]

/** A row of a dialog's list, which shows one or two of these fields. The parent gets the whole row back. */
export interface DialogChoice {
  value?: Numeric
  name?: string
  appointment_title?: string
  timing_his?: string
  title?: string
  type?: Numeric
}
