import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { OrderRecord } from '@/features/orders/records/api'

/** A bought package of on-site sessions. */
export interface WriteOffPackage {
  case_id: Numeric
  /** Sessions left. */
  zxtimes: Numeric
}

export interface WriteOffNotice {
  /** The request's. */
  id: Numeric
  /** 2 the member's request was agreed, 3 it was refused, else one for the member to decide */
  type?: Numeric
  /** The applicant and the package. */
  name?: string
  title?: string
  times?: Numeric
  remain?: Numeric
  /** Why it was refused. */
  remark?: string
}

export const writeOffNotices = main<void, { data: WriteOffNotice[] }>('/myorder/caseNotice')
export const applyForWriteOff = main<{ case_id?: Numeric; times: number }>('/myorder/caseWriteOffApply')

export const AGREE = 1
export const REFUSE = 2
/** `case_id` is the request's id here. `scene`: 1 from the notice box, 2 from the list of requests. */
export const decideWriteOff = main<{ case_id?: Numeric; type: typeof AGREE | typeof REFUSE; remark: string; scene: 1 | 2 }>(
  '/myorder/caseWriteOff',
)

export const CaseStatus = { inProgress: 1, finished: 2 } as const

/** With the fields of its order that the contact buttons read. */
export interface OnSiteCaseRecord extends WriteOffPackage, Omit<OrderRecord, 'id'> {
  project_name?: string
  lecturer_name?: string
  status_str?: string
  /** Set when the reader is the case's counsellor. */
  is_lecturer?: Numeric | boolean
}
export const onSiteCaseList = main<{ page: number; num: number }, { data: OnSiteCaseRecord[]; count: Numeric }>(
  '/myorder/caseList',
)

export const caseDetail = main<
  { case_id?: Numeric },
  { data: { title: string; lecturer_name: string; zxtimes: Numeric; sponsor_name: string; status: Numeric } }
>('/myorder/caseDetail')

export const WriteOffState = { waiting: 1, agreed: 2, refused: 3 } as const

export interface WriteOffApplication {
  id: Numeric
  /** The applicant's. */
  head_img?: string
  name?: string
  times: Numeric
  apply_time?: string
  status: Numeric
  /** 1: it is the reader's to decide. */
  is_operable: Numeric
}
export const writeOffApplications = main<PageFields & { case_id?: Numeric }, { data: WriteOffApplication[]; count: Numeric }>(
  '/myorder/caseWriteOffList',
)
