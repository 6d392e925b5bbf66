import { cover } from '../samples/addresses'
import type { Category } from './counsellors'
import { state } from './state'

export const EVALUATION_CLASSES: Category[] = ['健康', '性格', '情感', '职场', '亲子'].map((title, index) => ({
  id: index + 1,
  title,
}))

/** A psychological test. */
export interface Evaluation {
  id: number
  classId: number
  title: string
  summary: string
  picture: string
  questions: number
  /** In fen; 0 is free. */
  price: number
  timesTaken: number
  recommended: boolean
}

/** Class, title, summary, price. */
const EVALUATIONS: [number, string, string, number][] = [
  [1, '焦虑水平自测', '最近总是心神不宁？用三分钟了解自己的紧张程度。', 0],
  [2, '性格优势探索', '找到你身上最有力量的五种品质。', 1990],
  [3, '依恋类型测试', '在亲密关系里，你习惯靠近还是躲开？', 990],
  [1, '睡眠质量评估', '从入睡到醒来，看看是什么影响了你的休息。', 0],
  [4, '职业倦怠评估', '是暂时累了，还是需要认真调整？', 990],
  [5, '养育风格测试', '了解你和孩子相处的方式。', 1290],
  [1, '情绪晴雨表', '回顾最近两周，给心情做一次小体检。', 0],
  [2, '高敏感特质测试', '容易被触动，也许正是你的天赋。', 690],
  [3, '爱的表达方式', '你和伴侣，说的是同一种爱的语言吗？', 0],
  [4, '职业兴趣探索', '什么样的工作，会让你眼里有光？', 2990],
]

/** Ids 1 to 10. */
export const evaluations = state(() =>
  EVALUATIONS.map(([classId, title, summary, price], index): Evaluation => ({
    id: index + 1,
    classId,
    title,
    summary,
    picture: cover(index + 8),
    questions: 10 + (index % 4) * 5,
    price,
    timesTaken: 1280 + ((index * 3571) % 26_000),
    recommended: index < 6,
  })),
)
