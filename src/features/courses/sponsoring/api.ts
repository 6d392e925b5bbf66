import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface SponsorStudentRecord {
  head_img?: string
  name?: string
  mobile?: string
  /** Empty or 0 for who is no member. */
  member_id?: Numeric
}

/** What a scanned entry code tells the person at the door. */
export interface Entry {
  /** 1: it lets its holder in. */
  status: Numeric
  txt: string
}

/** Those enrolled in a sponsor's course; `guest` is the seat whose entry code was scanned. */
export const courseStudents = main<
  PageFields & { id: Numeric; guest?: Numeric },
  { data: SponsorStudentRecord[]; count: Numeric; entry?: Entry }
>('/FloorClass/getSponsorStudentListdataV2')
/** Sends a push to all who are enrolled in the course. */
export const notifyStudents = main<{ id: Numeric; title: string; content: string }>('/FloorClass/sponsorPushDataV1', {
  once: true,
})
