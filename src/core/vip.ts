import { succeeded } from './answers'
import { vipState } from './api'

/** The member's discounts. A visitor has none, and isn't asked to sign in for that. */
export async function getVip() {
  const answer = await vipState()
  succeeded(answer, { loggedOut() {} })
  return answer
}
