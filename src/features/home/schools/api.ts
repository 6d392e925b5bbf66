import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface SchoolRecord {
  id: Numeric
  title?: string
  desc?: string
  icon?: string
  video?: string
  images?: string[]
  /** A picture. */
  qrcode?: string
}

export const schoolList = main<PageFields, { count: Numeric; list: SchoolRecord[] }>('/OfficialWebsite/schoolList')
export const schoolInfo = main<{ id: Numeric }, { info: SchoolRecord }>('/OfficialWebsite/schoolInfo')
