/** What a reading is made of: the cards of the two decks, and the meanings of the numbers. */
import { type DrawnCard, type NumberCodes, ReadingKind } from '@/features/assessments/readingOrders/material'
import { ohCard, tarotCard } from './addresses'
import { TAROT_DECK } from './tarot'

export function dealtTarot(n: number, sequence: number): DrawnCard {
  const [title, , keywords] = TAROT_DECK[n]!
  return { appraisal_id: ReadingKind.tarot, thumb: tarotCard(n), title, sequence, keywords }
}

export const OH_CARDS = 17
export const dealtOhCard = (n: number): DrawnCard => ({ appraisal_id: ReadingKind.ohCards, thumb: ohCard(n) })

/** For each digit: its theme, its traits, too much of it, too little of it. */
const DIGITS = [
  ['可能', '开放、随和，不急着给自己下定义。', '容易随波逐流。', '不太敢从头开始。'],
  ['独立', '有主见，愿意迈出第一步。', '习惯独自硬撑，不肯求助。', '常常怀疑自己的决定。'],
  ['陪伴', '细腻、耐心，善于倾听。', '容易迁就别人，忽略自己。', '不太敢表达不同的意见。'],
  ['表达', '热情、有创意，乐于分享感受。', '兴致来得快，去得也快。', '想法很多，却说不出口。'],
  ['安稳', '踏实、有条理，让人放心。', '计划一变就感到不安。', '生活容易失去节奏。'],
  ['自由', '好奇、灵活，喜欢新的体验。', '很难在一件事上停留。', '想改变，又迟迟不动身。'],
  ['关怀', '温暖、负责，看重身边的人。', '把别人的事都扛在肩上。', '不知道怎样表达在乎。'],
  ['思考', '爱钻研，凡事想弄个明白。', '想得太多，做得太少。', '容易轻信现成的答案。'],
  ['成就', '目标清楚，有把事做成的魄力。', '只顾赶路，忘了休息。', '不敢争取自己应得的。'],
  ['包容', '心怀理想，能体谅不同的人。', '不忍拒绝，界限模糊。', '难以放下过去的事。'],
] as const

const themesOf = (digits: string) => [...digits].map(digit => `「${DIGITS[Number(digit)]![0]}」`)

function jointMeaning(password: string) {
  const [first, second, outcome] = themesOf(password)
  return {
    password,
    content1: `从${first}出发，经过${second}，你会慢慢走向${outcome}。`,
    content2: `别人先看到你的${first}，相处久了，才懂得你的${outcome}。`,
  }
}

/** Every code is a text of digits. */
export function meaningsOf(codes: Record<Exclude<keyof NumberCodes, 'appraisal_id'>, string>): NumberCodes {
  const [, content1, content2, content3] = DIGITS[Number(codes.personality)]!
  const meaning = (password: string, lead: string) => ({ password, content1: `${lead}${themesOf(password).join('')}。` })
  return {
    personality: { password: codes.personality, content1, content2, content3 },
    heart: meaning(codes.heart, '你心里最渴望的是'),
    circumcenter: meaning(codes.circumcenter, '在别人眼里，你最鲜明的是'),
    subconscious: meaning(codes.subconscious, '遇到难处时，你会不自觉地寻找'),
    later: meaning(codes.later, '年岁渐长，你会越来越看重'),
    unite: codes.unite.split(',').map(jointMeaning),
  }
}
