import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface GuideExam {
  guide_id: Numeric
  /** A short label for its icon. */
  key1?: string
  title?: string
  /** The per cent of the course that is studied. */
  schedule?: Numeric
  /** 0 locked, 1 open */
  is_lock?: Numeric
  score?: Numeric
  /** 1: its certificate has been generated. */
  is_papers?: Numeric
}

export interface ExamTotals {
  /** 1: all exams are passed. */
  qualified: Numeric
  /** 1: the total certificate has been generated. */
  certificate: Numeric
  zongtitle: string
}

export const examList = main<PageFields, { data: GuideExam[]; count: Numeric } & ExamTotals>('/Guide/getGuideList')

export const GuideQuestionKind = { single: 1, multiple: 2, trueOrFalse: 3 } as const

/** A question of an exam. It goes back to the server whole, also with fields that aren't named here. */
export interface GuideQuestion {
  id?: Numeric
  title?: string
  /** A `GuideQuestionKind`. */
  toptype?: Numeric
  answers?: { aid: string; title?: string }[]
  /** The letters chosen, in ascending order. */
  myass?: string
  /** The right letters; only a stored sheet has them. */
  zheng?: string
  /** With `type` 1, `answer` "A" means true and "B" false. */
  type?: Numeric
  answer?: string
}

export interface GuidePaper {
  guide_id: Numeric
  /** Minutes. */
  duration: Numeric
  questions: GuideQuestion[]
  /** The numbers of all, of single-choice and of multiple-choice questions. */
  totalNum?: Numeric
  danNum?: Numeric
  duoNum?: Numeric
  totalscore?: Numeric
  /** Lines of notes. */
  t1?: string
  t2?: string
  t3?: string
}

export const examPaper = main<{ guide_id?: Numeric } & Partial<PageFields>, { data: GuidePaper }>('/Guide/getGuideInfo')

/** `testpaper` is the questions as JSON text, `ytime` the seconds allotted. */
export const handInPaper = main<{ testpaper: string; guide_id?: Numeric; ytime: number }, { score: Numeric; record_id: Numeric }>(
  '/Guide/submitGuideInfo',
  { once: 'untilHeard' },
)

export const answerSheet = main<{ record_id?: Numeric }, { data: { testper: GuideQuestion[] } }>('/Guide/getGuideRecordInfo')

export const examCertificate = main<{ guide_id?: Numeric }>('/Guide/generateCertificate')
export const totalCertificate = main('/Guide/totalCertificate')
