import { main, type Numeric } from '@/core/endpoints'

export interface RecommendedCourse {
  id: Numeric
  project_type?: Numeric
  cover_thumb?: string
  title?: string
}

export const recommendedCourses = main<{ iskkkkk: 1 }, { data: RecommendedCourse[] }>('/ProjectNew/getNewProject')

/** `code` 1: the member may apply for the certificate. */
export const certificateCondition = main('/FloorClass/condition')

export interface CertificateApplication {
  name: string
  /** "1" for a man, "2" for a woman. */
  sex: string
  mobile: string
  address: string
  id_number: string
  /** The address of the photo. */
  thumb: string
}
export const applyForCertificate = main<CertificateApplication>('/FloorClass/Certificate', { once: 'untilHeard' })
