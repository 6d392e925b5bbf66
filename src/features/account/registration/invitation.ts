import { quietly, succeeded } from '@/core/answers'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { givenIn, type Query } from '@/platform/routes'
import { bargainHelp, type Invitation, testInvitation } from './api'

/** `cepin`: what besides the registration itself the inviter is credited with. */
export const Cepin = { test: '9', bargain: '11' } as const

export function invitationIn(query: Query): Invitation {
  const given = givenIn(query)
  return {
    from_member_id: given.from_member_id ?? '',
    share_member_id: given.share_member_id ?? '',
    share_distribution: given.share_distribution ?? '',
    integral_tj_id: given.integral_tj_id ?? '',
    integral_id: given.integral_id ?? '',
    project_id: given.project_id ?? '',
    information_id: given.information_id ?? '',
  }
}

/** Once the new member's token is stored: tells the server if they were invited to a test, or to help with a bargain. */
export async function reportInvitation({ cepin, from_member_id: member_id = '', integral_id = '' }: Query) {
  const report =
    cepin === Cepin.test
      ? testInvitation({ type: 1, member_id, appraisal_id: integral_id })
      : cepin === Cepin.bargain && bargainHelp({ type: 1, member_id, project_id: integral_id })
  const answer = report && (await quietly(report))
  if (!answer || !succeeded(answer) || cepin !== Cepin.bargain) return
  void toast('砍价成功', { icon: 'success' })
  events.emit('bargain_helped')
}
