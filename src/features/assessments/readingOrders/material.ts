/** The result of a card reading: a list of drawn cards, or one record of number codes. */
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'

/** `appraisal_id` */
export const ReadingKind = { tarot: 91, numberCodes: 92, handwriting: 93, ohCards: 94 } as const

export interface DrawnCard {
  /** Of a photo of handwriting: its upload's `request_id`. */
  id?: Numeric
  appraisal_id?: Numeric
  thumb?: string
  title?: string
  /** 1 upright, 2 reversed */
  sequence?: Numeric
  keywords?: string
  /** On the first of the OH cards: what the client saw in each. */
  whatSeen1?: string
  whatSeen2?: string
  whatSeen3?: string
}

/** `password` is the code's number: a result of the reading, and no secret. */
export type Code = { password?: Numeric } & Partial<Record<`content${1 | 2 | 3}`, string>>

const SINGLE_CODES = { heart: '内心密码', circumcenter: '外心密码', subconscious: '潜意识密码', later: '晚年密码' }
export type NumberCodes = { appraisal_id?: Numeric; personality?: Code; unite?: Code[] } & Partial<
  Record<keyof typeof SINGLE_CODES, Code>
>

/** The cards of a material from outside; number codes have none. */
export const cardsOf = (material: unknown) =>
  (Array.isArray(material) ? (material as DrawnCard[]) : []).filter(card => card && typeof card === 'object')

const isTarot = (card: DrawnCard) => same(card.appraisal_id, ReadingKind.tarot)
export const isReversed = (card: DrawnCard) => isTarot(card) && same(card.sequence, 2)

export function captionOf(card: DrawnCard) {
  if (!isTarot(card) || !card.title) return ''
  return card.title + (card.sequence ? (same(card.sequence, 1) ? ' + 正位 ' : ' + 逆位') : '')
}

/** The client's notes on the three OH cards; empty if one is missing. */
export function ohNotes([first, second]: DrawnCard[]) {
  const notes = [first?.whatSeen1, first?.whatSeen2, first?.whatSeen3]
  const told = second && same(first?.appraisal_id, ReadingKind.ohCards) && notes.every(Boolean)
  return told ? notes.map((note, index) => [`第${'一二三'[index]}张图所见：`, note] as const) : []
}

interface Section {
  heading: string
  points: [label: Numeric | undefined, text?: string][]
}

export const traitsOf = ({ content1, content2, content3 }: Code) =>
  Object.entries({ 性格特征: content1, 过多: content2, 过少: content3 })

export function codeSections(reading: NumberCodes) {
  if (!same(reading.appraisal_id, ReadingKind.numberCodes)) return []
  const { personality, unite } = reading
  const sections: Section[] = []
  if (personality) sections.push({ heading: `您属于${personality.password ?? ''}号人\u200C：`, points: traitsOf(personality) })
  for (const [name, label] of Object.entries(SINGLE_CODES)) {
    const code = reading[name as keyof typeof SINGLE_CODES]
    if (code) sections.push({ heading: `${label}：${code.password ?? ''}`, points: [['', code.content1]] })
  }
  const combined = (Array.isArray(unite) ? unite : []).flatMap((code: Code | null): Section['points'] => [
    [code?.password],
    ['', `深度解析：${code?.content1 ?? ''}`],
    ['', `人际投射：${code?.content2 ?? ''}`],
  ])
  if (combined.length) sections.push({ heading: '联合密码', points: combined })
  return sections
}
