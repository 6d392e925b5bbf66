import { quietly, SILENT, succeeded } from '@/core/answers'
import { refreshMember } from '@/core/memberRecord'
import { goToMiravel, landByGuide } from '@/features/account/signIn/afterLogin'
import { guideStatus } from '@/features/account/signIn/api'
import { pages, type ThisPage } from '@/platform/pages'
import { LOGIN } from '@/platform/pageTable'
import { givenIn } from '@/platform/routes'
import { bargainHelp, type Invitation, testInvitation } from './api'

/** What differs between the two ways to an account. */
export interface Road {
  invitation: Invitation
  /** Runs once the new member's token is stored. */
  finish(): unknown
}

const Cepin = { test: '9', bargain: '11' }

export const fromLoginPage = ({ query }: ThisPage): Road => ({
  invitation: { from_member_id: givenIn(query).from_member_id ?? '' },
  async finish() {
    void quietly(refreshMember(SILENT))
    await landByGuide(await guideStatus(), goToMiravel)
  },
})

export function byInvitation({ query, later, isOnTop }: ThisPage): Road {
  const given = givenIn(query)
  const invitation = {
    from_member_id: given.from_member_id ?? '',
    share_member_id: given.share_member_id ?? '',
    share_distribution: given.share_distribution ?? '',
    integral_tj_id: given.integral_tj_id ?? '',
    integral_id: given.integral_id ?? '',
    project_id: given.project_id ?? '',
    information_id: given.information_id ?? '',
  }

  function report() {
    const { from_member_id: member_id, integral_id } = invitation
    if (query.cepin === Cepin.test) return quietly(testInvitation({ type: 1, member_id, appraisal_id: integral_id }))
    if (query.cepin === Cepin.bargain) return quietly(bargainHelp({ type: 1, member_id, project_id: integral_id }))
  }

  function finish() {
    void report()?.then(answer => answer && succeeded(answer))
    if (invitation.integral_tj_id) return later(1200, () => isOnTop() && pages.replace(LOGIN))
    void quietly(refreshMember(SILENT))
    goToMiravel()
  }

  return { invitation, finish }
}
