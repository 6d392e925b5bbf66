import { main, type Numeric } from '@/core/endpoints'

export const CaseRecordType = { consultation: 1, package: 2, need: 3 } as const

export type CaseField = 'info' | 'evaluation' | 'expression' | 'goal' | 'summary'
export type CaseNotes = Partial<Record<CaseField, string>>

/** A counsellor's notes on one order. */
export interface CaseRecord extends CaseNotes {
  id: Numeric
  type?: Numeric
  order_id?: Numeric
  pay_time?: string
  created_time?: string
  /** The client, and the counsellor. */
  member_name?: string
  member_head_img?: string
  to_member_name?: string
  /** 0: another counsellor's, not to be shown */
  is_self?: Numeric
}

interface OfOrder {
  type?: Numeric
  order_id?: Numeric
}

export const caseRecordList = main<
  { member_id?: Numeric; page: number; num: number },
  { response_data: { lists: CaseRecord[]; count: Numeric } }
>('/CaseRecord/CaseRecordList')

/** Code 1 and the `id`: the order has a record. */
export const caseRecordCheck = main<OfOrder, { id: Numeric }>('/CaseRecord/isCaseRecord')
export const caseRecord = main<{ id?: Numeric }, { response_data: CaseRecord }>('/CaseRecord/CaseRecordInfo')
/** The first saved field makes the record. */
export const saveCaseNotes = main<OfOrder & CaseNotes>('/CaseRecord/CaseRecord')
