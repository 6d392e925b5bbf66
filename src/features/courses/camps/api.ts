import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface HealingCampRow {
  id: Numeric
  thumb?: string
  /** 1 to 4: `type_name` lies on the picture. */
  type?: Numeric
  type_name?: string
  title?: string
  /** In fen. */
  price_now?: Numeric
}
export const healingCamps = main<PageFields & { keywords: string }, { data: HealingCampRow[]; count: Numeric }>(
  '/HealingCamp/liaoyuying',
)

export interface HealingCampDetail {
  /** The id under which the camp takes enrolments, as a course. */
  project_id?: Numeric
  title?: string
  /** When it begins, as text. */
  time?: string
  /** The lecturer. */
  head_img?: string
  name?: string
  /** Texts of several lines. */
  about?: string
  rule?: string
  thumb?: string
  video?: string
  /** In fen. */
  price?: Numeric
  /** Above 0: one of the member's places pays for it. */
  minge?: Numeric
  /** 1: the member is enrolled. */
  is_me?: Numeric
  /** 0 to come, 1 under way, 2 over */
  jindunow?: Numeric
}
export const healingCampInfo = main<{ id: Numeric }, { info: HealingCampDetail }>('/HealingCamp/liaoyuyingInfo')
