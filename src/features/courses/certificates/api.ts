import { main, type Numeric } from '@/core/endpoints'

/** A member's enrolment in a certificate course. */
export interface CertificateRecord {
  id: Numeric
  student_id?: Numeric
  title?: string
  thumb?: string
  /** The address of the generated picture; empty until there is one. */
  certificate?: string
  /** 1 not earned yet, 2 earned */
  is_lock?: Numeric
  /** 1: homework may be handed in. */
  status?: Numeric
  /** The numbers of tasks set and of submissions made. */
  c_task?: Numeric
  count?: Numeric
  /** The lecturer. */
  nickname?: string
  /** Per cent studied, with or without its sign. */
  progress?: Numeric
}

export const Listed = { homework: 1, certificates: 2 } as const

/** `true` is the member's grade; 0 for none. */
export const certificateList = main<
  { page: number; num?: number; status: number },
  { response_data: { lists: CertificateRecord[]; count: Numeric; true: Numeric } }
>('/Certificate/certificate_list')

export interface CertificateDetail {
  id: Numeric
  title?: string
  info?: string
  certificate?: string
  thumb?: string
  /** 1: the picture is still to be generated. */
  is_generate?: Numeric
  bottom_info?: string[]
}

export const certificateDetail = main<{ id?: Numeric }, { response_data: CertificateDetail }>('/Certificate/certificate_info')
export const drawCertificate = main<{ id?: Numeric }, { info: { certificate: string } }>('/Certificate/student_generate')

/** `verif_type` is the name of the certification. */
export const counsellorCertificates = main<{ member_id?: Numeric }, { lists: { verif_type?: string; certificate?: string }[] }>(
  '/User/certificateImg',
)

export interface HomeworkSubmission {
  created_time?: string
  thumbs?: string[]
}

export const handInHomework = main<{ thumbs: string; certificate_id?: Numeric; student_id?: Numeric }>(
  '/Certificate/add_student_work',
  { once: 'untilHeard' },
)
export const homeworkSubmissions = main<
  { student_id?: Numeric; page: number },
  { response_data: { list: HomeworkSubmission[] } }
>('/Certificate/student_work_list')
