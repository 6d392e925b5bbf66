import { same } from '@/platform/basics'

const COURSE_AGREEMENTS = 17
const CONSULTATION_AGREEMENTS = 16

const type = (value: number, subject: string, set: number, certificates: { heading?: string; marked?: boolean } = {}) => ({
  value,
  label: `${subject}认证`,
  /** The arguments of the agreement's page. */
  agreement: { open_type: set, title: `${subject}协议` },
  hasTags: set === CONSULTATION_AGREEMENTS,
  certificates,
})
const HYPNOSIS = { heading: 'Belvane催眠证书' }

export const CERTIFICATION_TYPES = [
  type(1, '大咖课程', COURSE_AGREEMENTS),
  type(2, '成长课程', COURSE_AGREEMENTS, { marked: false }),
  type(3, '专业课程', COURSE_AGREEMENTS, HYPNOSIS),
  type(4, '线下咨询', CONSULTATION_AGREEMENTS),
  type(5, '催眠咨询', CONSULTATION_AGREEMENTS, HYPNOSIS),
  type(6, '心理咨询', CONSULTATION_AGREEMENTS),
  type(7, '更多咨询', CONSULTATION_AGREEMENTS),
]

export const certificationType = (value: unknown) => CERTIFICATION_TYPES.find(one => same(one.value, value))
