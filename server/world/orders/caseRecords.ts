import type { CaseNotes } from '@/features/orders/caseRecords/api'
import { daysAgo, state } from '../state'

export interface WrittenRecord {
  id: number
  notes: CaseNotes
  /** Unix seconds. */
  at: number
}

/** By the order's id. */
export const caseRecords = state(
  () =>
    new Map<number, WrittenRecord>([
      [
        440,
        {
          id: 1,
          at: daysAgo(15.9),
          notes: {
            info: '女，28 岁，互联网公司运营，独居。首次接受心理咨询。',
            evaluation: '焦虑自评量表标准分 58，轻度焦虑。',
            expression: '近三个月入睡困难，周日晚上尤其明显，反复担心工作出错。',
            goal: '能在半小时内入睡；下班后不再反复查看工作消息。',
            summary: '来访者觉察能力较好。本次以建立关系为主，布置了睡前呼吸练习。',
          },
        },
      ],
      [441, { id: 2, at: daysAgo(8.9), notes: { info: '第二次咨询。本周坚持练习五天，入睡时间有所缩短。' } }],
      [306, { id: 3, at: daysAgo(3.9), notes: { info: '首次来访，希望改善与家人的沟通。' } }],
    ]),
)

export const hasCaseRecord = ({ id }: { id: number }) => caseRecords().has(id)
