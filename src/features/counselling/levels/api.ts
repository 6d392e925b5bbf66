import { live, main, type Numeric } from '@/core/endpoints'

/** What a grade asks for: hours served, hours under supervision (0 for none), and sales in CNY. */
export interface GradeRow {
  grade_name?: string
  lessonh?: Numeric
  supervise_consult_h?: Numeric
  performance_amount?: Numeric
}

/** A grade of counsellor for which a need can be published. */
export interface DemandPriceTier extends GradeRow {
  id?: Numeric
  type_id?: Numeric
  grade_desc?: string
  /** CNY for an hour; the first is the usual one. */
  price_list?: Numeric[]
}
/** `type` 1 asks for every grade; without it come the tiers, and `txt` is the markup that explains them. */
export const gradeTable = live<{ type?: 1 }, { data: DemandPriceTier[]; txt: string }>('/Demand/DemandManagement/gerPrice')

/** The names under which each of the four requirements arrives. A rate is in per cent. */
export const DIMENSIONS = [
  { threshold: 'lessonhs', rate: 'lessonh_rate', figure: 'lessons_h' },
  { threshold: 'supervise_consult_h', rate: 'supervise_rate', figure: 'supervise_consult_h' },
  { threshold: 'performance_amount', rate: 'performance_amount_rate', figure: 'performance_amount' },
  { threshold: 'deposit', rate: 'deposit_rate', figure: 'deposit' },
] as const
type Dimension = (typeof DIMENSIONS)[number]
export type Threshold = Dimension['threshold']
type Figure = Dimension['rate'] | `${'need' | 'current'}_${Dimension['figure']}`

export interface GradeProgress extends Partial<Record<Figure, Numeric>> {
  /** The grade. */
  id?: Numeric
  member_name?: string
  head_img?: string
  /** Absent at the top. */
  next_grade_info?: Partial<Record<Threshold, Numeric>>
}
export const gradeProgress = main<void, { response_data: GradeProgress }>('/User/getMyGrade')
export const upgrade = main('/User/upGradeMember', { once: 'untilHeard' })

/** `price` is in fen. */
export const gradeDepositOrder = main<void, { sn: string; price: Numeric }>('/Deposit/buy_deposit')
export const GRADE_DEPOSIT_PAY_PATH = '/Deposit/pay_deposit'
