import * as api from '@/features/account/credentials/api'
import { md5 } from '@/platform/md5'
import { answer, forMembers, refuse } from '@server/frame'
import { dropLinks, numberRefusal, provenOwner, signedIn } from '@server/world/account/logins'
import { leaveNumber } from '@server/world/account/persons'

answer(api.recoverPassword, ({ mobile, code, password }) => {
  const member = provenOwner(mobile, code)
  if (!member) return refuse('验证码错误')
  if (!/^[a-z\d]{6,18}$/i.test(password)) return refuse('密码仅支持6-18位字母或数字')
  member.passwordDigest = md5(password)
  member.logins++
  // Somebody who knew the old password may have linked an account of their own to this one.
  dropLinks(member)
  return signedIn(member)
})

forMembers(api.changePassword, ({ mobile, code, password }, member) => {
  if (provenOwner(mobile, code) !== member) return refuse('验证码错误')
  if (!/^(?=.*\d)(?=.*[a-z])(?=.*[A-Z])[a-zA-Z\d]{6,16}$/.test(password)) return refuse('密码须包含数字和大小写字母，共6-16位')
  member.passwordDigest = md5(password)
})

forMembers(api.changeMobile, ({ mobile, code }, member) => {
  const refusal = numberRefusal(mobile, code)
  if (refusal) return refusal
  leaveNumber(member)
  member.mobile = mobile
})
