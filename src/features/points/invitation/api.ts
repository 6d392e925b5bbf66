import { main, type Numeric } from '@/core/endpoints'

/** Any other state: it is running, and there is nothing to do. */
export const InvitationState = { ended: 1, open: 3, signedUp: 4 } as const
/** The `type` of an activity that advertises a course. */
export const WITH_COURSE = 2

/** A place for somebody whom the member brings; `member_id` 0 while it is empty. */
export interface InviteeSlot {
  member_id: Numeric
  head_img?: string
  nickname?: string
  /** 1: they have signed in since they registered. */
  is_login?: Numeric
}

export interface InvitationActivity {
  id: Numeric
  title?: string
  image?: string
  /** Words about the winners. */
  tttt?: string
  type?: Numeric
  /** The course's route. */
  url?: string
  /** An `InvitationState`. */
  state?: Numeric
  /** Unix seconds. */
  end_time?: Numeric
  /** A picture with details. */
  thumb2?: string
  rule?: string
  views?: Numeric
  signup?: Numeric
  /** Stands above the slots. */
  tips?: string
  invitee?: InviteeSlot[]
}

export const invitationActivity = main<{ id: Numeric }, { response_data: InvitationActivity }>('/Integral/getIntegralInfo')
export const joinInvitation = main<{ id: Numeric }>('/Integral/addRecord', { once: 'untilHeard' })
