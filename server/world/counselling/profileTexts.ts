/** What counsellors write about their work, beside the introduction in their own record. */
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { type Counsellor, SERVICE_CLASSES } from './counsellors'
import { state } from '../state'

/** For each class of service. */
const GROUPS = [
  ['长期焦虑的上班族', '受失眠困扰的人', '情绪低落的年轻人'],
  ['恋爱中的伴侣', '婚姻遇到难关的夫妻', '刚经历分手的人'],
  ['青春期孩子的父母', '中小学生', '新手妈妈'],
  ['职场新人', '高压岗位的管理者', '正在考虑转行的人'],
  ['大学生', '在人群中容易紧张的人', '不擅长拒绝的人'],
  ['想更了解自己的人', '正在经历告别的人', '处在人生转折期的人'],
]

export const CLIENT_GROUPS = GROUPS.flatMap((titles, index) =>
  titles.map((title, place) => ({ id: SERVICE_CLASSES[index]!.id * 10 + place, title, classId: SERVICE_CLASSES[index]!.id })),
)

interface ProfileTexts {
  /** The introduction's parts, as the app keeps them apart: JSON text. */
  parts?: string
  /** How the counsellor works. */
  process: string
  welcome: string
  groupIds: number[]
}

const texts = state(() => new Map<number, ProfileTexts>())

export function textsOf({ id, classId }: Counsellor) {
  const groupIds = CLIENT_GROUPS.flatMap(group => (group.classId === classId ? group.id : []))
  if (!texts().has(id)) texts().set(id, { process: '', welcome: '', groupIds })
  return texts().get(id)!
}

/** In the counsellor's own words, where they have kept the parts apart. */
export const expertiseOf = (counsellor: Counsellor) => readJson<{ expertise?: string }>(textsOf(counsellor).parts)?.expertise

export const groupsOf = (counsellor: Counsellor) =>
  CLIENT_GROUPS.filter(({ id }) => textsOf(counsellor).groupIds.some(chosen => same(chosen, id)))

/** The members whom the platform has asked to go over their texts, each with the certification under which it says so. */
export const textsToMend = state(() => new Map([[2, 3]]))
