import { GuideQuestionKind } from '@/features/courses/exams/api'
import { Sample } from './courses'

export interface BankQuestion {
  id: number
  kind: number
  title: string
  options: string[]
  /** The right letters. */
  key: string
}

export interface Exam {
  /** Also the id of its certificate. */
  id: number
  courseId: number
  label: string
  title: string
  minutes: number
  bank: BankQuestion[]
}

/** Without options it is true (A) or false (B). */
const bank = (firstId: number, drafts: [title: string, key: string, options?: string][]) =>
  drafts.map(([title, key, options], index): BankQuestion => {
    const choice = key.length > 1 ? GuideQuestionKind.multiple : GuideQuestionKind.single
    const kind = options ? choice : GuideQuestionKind.trueOrFalse
    return { id: firstId + index, kind, title, key, options: (options ?? '对 错').split(' ') }
  })

const SLEEP = bank(1, [
  ['想让作息稳定下来，最该先固定的是什么？', 'B', '午睡时长 起床时间 晚饭菜单 枕头高度'],
  ['躺了很久仍然睡不着，比较合适的做法是？', 'C', '反复看时间 刷一会儿手机 起身做点安静的事 用力逼自己睡'],
  ['下面哪种饮品最不适合睡前喝？', 'A', '浓咖啡 温水 热牛奶 大麦茶'],
  ['哪些做法有助于入睡？', 'AC', '调暗灯光 睡前剧烈运动 缓慢地呼吸 在床上加班'],
  ['适合睡眠的卧室通常是怎样的？', 'ABD', '安静 偏暗 闷热 通风'],
  ['哪些习惯容易打乱睡眠节律？', 'BD', '早晨晒太阳 周末睡到中午 按时吃饭 傍晚长时间补觉'],
  ['夜里偶尔醒来一两次是正常的。', 'A'],
  ['睡前喝酒能提高整夜的睡眠质量。', 'B'],
])

const LISTENING = bank(101, [
  ['下面哪一句是开放式提问？', 'D', '你生气了吗 是他的错吧 你吃饭了吗 那时你有什么感受'],
  ['对方说到一半沉默了，倾听者首先可以？', 'A', '安静地陪伴 马上换话题 给出建议 结束谈话'],
  ['共情最接近下面哪种说法？', 'B', '替对方做决定 体会并回应对方的感受 赞同对方的一切 讲自己的经历'],
  ['哪些属于积极倾听？', 'AC', '复述要点 随时打断 核对自己的理解 急着评判'],
  ['哪些情况应当寻求督导或转介？', 'ABC', '对方有自伤风险 超出自己的能力 自己被强烈触动 对方语速较慢'],
  ['哪些做法有助于保持边界？', 'BD', '随叫随到 约定时长 接受贵重礼物 事先说明保密范围'],
  ['倾听的目的是尽快给出解决办法。', 'B'],
  ['倾听者也需要照顾自己的情绪。', 'A'],
])

export const SampleExam = { passed: 43, oneMinute: 44, locked: 46 } as const

export const EXAMS: Exam[] = [
  { id: SampleExam.passed, courseId: Sample.owned, label: '基础', title: '睡眠修复基础考试', minutes: 30, bank: SLEEP },
  { id: SampleExam.oneMinute, courseId: Sample.owned, label: '速测', title: '睡眠知识一分钟速测', minutes: 1, bank: SLEEP },
  { id: SampleExam.locked, courseId: Sample.practical, label: '实操', title: '倾听师实操考试', minutes: 20, bank: LISTENING },
]
