import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface StudentRow {
  member_id: Numeric
  head_img?: string
  nickname?: string
  name?: string
  mobile?: string
  /** 1 recruited by the member, 2 by one of the member's recruits */
  recom_is?: Numeric
}
export const students = main<PageFields, { data: StudentRow[]; count: Numeric }>('/Project/getProjectActivity')

export const CALL = 1
export const MESSAGE = 2
export type StudentAction = typeof CALL | typeof MESSAGE
