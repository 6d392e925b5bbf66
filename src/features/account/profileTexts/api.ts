import { main, type Numeric } from '@/core/endpoints'

/** The four parts of a counsellor's introduction. */
export interface IntroductionParts {
  bio?: string
  expertise?: string
  honors?: string
  education_training?: string
}

export interface CounsellorProfileText {
  /** The four parts, one after the other, each on a line of its own. */
  t_content?: string
  t_content_json?: IntroductionParts | string
  /** How the counsellor works. */
  course?: string
  /** Greets a new client. */
  hyyu?: string
  /** The ids of the chosen groups of clients, joined by ",". */
  goodgroup?: string
  /** `true` 1: chosen */
  goodgroupList?: { id: Numeric; title: string; true?: Numeric }[]
}

export const profileTexts = main<void, { response_data: CounsellorProfileText }>('/User/getTcontent')

export const saveProfileTexts = main<{
  t_content: string
  /** JSON text. */
  t_content_json: string
  course: string
  goodgroup: string
  hyyu: string
}>('/User/updateTcontent')

export const saveWelcome = main<{ hyyu: string }>('/User/updateHyyu')
