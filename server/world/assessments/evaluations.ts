import type { Question } from '@/features/assessments/answering/questions'
import { same } from '@/platform/basics'
import { cover } from '../../samples/addresses'
import type { Category } from '../counselling/counsellors'
import { Class, CURRENT, LEGACY, type Seed } from './evaluationSeeds'
import { state } from '../state'

export const EVALUATION_CLASSES: Category[] = [
  { id: Class.health, title: '健康' },
  { id: Class.character, title: '性格' },
  { id: Class.love, title: '情感' },
  { id: Class.work, title: '职场' },
  { id: Class.family, title: '亲子' },
  { id: Class.company, title: '人际' },
]

export const classTitle = (id: number) => EVALUATION_CLASSES.find(one => one.id === id)?.title ?? ''

/** A psychological test. Amounts are in fen. */
export interface Evaluation {
  id: number
  classId: number
  title: string
  summary: string
  picture: string
  /** An answer scores the place of its option, from 1. */
  questions: Question[]
  /** What a high score shows much of; `welcome` where that is good news. */
  measures: string
  welcome?: true
  /** Paid for before it is answered, each time; or afterwards, for its report. */
  sale: 'free' | 'before' | 'after'
  price: number
  formerPrice?: number
  timesTaken: number
  recommended: boolean
  /** For a test that is built on a scale: what it says about that scale. */
  scale?: string
  hasDocument?: true
  /** Its report is meant to be gone through with a counsellor. */
  forCounselling?: true
  /** Of the older list, where a test is bought once for all. */
  legacy?: true
  branching?: true
}

const FIRST_LEGACY_ID = 201

const fromSeed = (seed: Seed, id: number): Evaluation => ({
  id,
  picture: cover(id, 'test', seed.title),
  sale: seed.price ? 'before' : 'free',
  price: 0,
  timesTaken: 1280 + (((id - 1) * 3571) % 26_000),
  recommended: id <= 6,
  ...seed,
})

/** Ids from 1. */
export const evaluations = state(() => CURRENT.map((seed, index) => fromSeed(seed, index + 1)))
export const legacyTests = state(() => LEGACY.map((seed, index) => fromSeed({ ...seed, legacy: true }, FIRST_LEGACY_ID + index)))

export const evaluationById = (id: unknown) => [...evaluations(), ...legacyTests()].find(test => same(test.id, id))
