import * as api from '@/features/signIn/api'
import { md5 } from '@/platform/md5'
import { answer, refuse } from '../frame'
import { memberByMobile, tokenOf } from '../world/members'
import { isSmsCode } from '../world/sms'

answer(api.login, ({ mobile, type, code, password }) => {
  const member = memberByMobile(mobile)
  if (type === '1' && !isSmsCode(code)) return refuse('验证码错误')
  if (!member || (type !== '1' && member.passwordDigest !== md5(password))) return refuse('手机号或密码错误')
  return { response_data: { access_token: tokenOf(member) } }
})
