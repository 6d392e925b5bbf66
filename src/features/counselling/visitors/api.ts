import { main, type Numeric } from '@/core/endpoints'

export const READING_FINISHED = 3

/** A visitor's test or reading that has come to the counsellor. */
export interface VisitorAppraisal {
  /** What the report page takes: the test, and where the server names it, which of the visitor's results. */
  id: Numeric
  submit_id?: Numeric
  member_id: Numeric
  member_name: string
  title: string
  thumb: string
  created_time: string
  /** Above 0: a reading's order, with its `status` and its group. */
  order_id: Numeric
  status: Numeric
  group_id: string
  /** Above 0: the visitor has an archive. */
  archive: Numeric
}

export const visitorAppraisals = main<
  { page: number; num: number },
  { response_data: { list: VisitorAppraisal[]; count: Numeric } }
>('/Evaluation/visitorAppraisal')

/** `content` is an `ArchiveForm` as JSON text. */
export interface ClientArchive {
  id: Numeric
  content: string
}

/** With an empty `member_id`, one's own. */
export const archiveInfo = main<{ member_id: Numeric }, { data: ClientArchive }>('/Comment/archiveInfo')
/** An empty `id` makes a new one. `integral`: the points that it has earned. */
export const saveArchive = main<ClientArchive, { integral: Numeric }>('/Comment/archiveAdd', { once: true })
