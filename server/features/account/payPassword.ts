import * as api from '@/features/account/credentials/api'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { provenOwner } from '@server/world/account/logins'
import { pinRefusal } from '@server/world/money/wallet'
import { state } from '@server/world/state'

examples({ '/pages/min/set/payPassword': { as: '13800000004' } })

const PROOF_LASTS = 10 * 60_000
/** Until when each member's SMS code allows one new PIN. */
const proofs = state(() => new Map<number, number>())

forMembers(api.checkSmsCode, ({ mobile, code }, member) => {
  if (provenOwner(mobile, code) !== member) return refuse('验证码不正确')
  proofs().set(member.id, Date.now() + PROOF_LASTS)
})

forMembers(api.savePin, ({ pay_password, re_pay_password, is_reset, old_pay_password }, member) => {
  if (!/^[\da-f]{32}$/.test(pay_password) || pay_password !== re_pay_password) return refuse('两次输入密码不一致')
  if (is_reset !== '1') {
    const refusal = pinRefusal(member, old_pay_password)
    if (refusal) return refusal
  } else if (member.pinDigest && Date.now() > (proofs().get(member.id) ?? 0)) return refuse('请先通过短信验证')
  proofs().delete(member.id)
  member.pinDigest = pay_password
})
