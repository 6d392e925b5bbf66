import * as api from '@/core/api'
import { answer, forMembers, refuse } from '@server/frame'
import { memberByMobile, recordOf } from '@server/world/account/members'
import { expectedAnswers } from '@server/world/account/sms'
import { awaits } from '@server/world/promotion/gifts'
import { state } from '@server/world/state'

forMembers(api.userInfo, (_, member) => ({ response_data: { lists: recordOf(member) } }))

answer(api.smsCode, ({ mobile, flag, tttst, answer }) => {
  if (!/^\d{6,11}$/.test(mobile)) return refuse('手机号格式不正确')
  if (tttst === '989' && expectedAnswers().get(mobile) !== answer) return refuse('答案错误')
  if (flag === '1' && memberByMobile(mobile)) return refuse('该手机号已注册')
  // With `tttst` 989 the request may come from the website's registration, whose number isn't registered yet.
  if (flag === '2' && tttst !== '989' && !memberByMobile(mobile) && !awaits(mobile)) return refuse('该手机号尚未注册')
})

/** What each member's phone has told about itself. */
export const phones = state(() => new Map<number, { platform?: string; deviceId?: string; pushId?: string }>())
const learn = (id: number, fact: object) => void phones().set(id, { ...phones().get(id), ...fact })

forMembers(api.phoneType, ({ platform }, member) => learn(member.id, { platform }))
forMembers(api.pushClientId, ({ cid }, member) => learn(member.id, { pushId: cid }))
forMembers(api.deviceOnline, ({ deviceType }, member) => learn(member.id, { deviceId: deviceType }))
answer(api.limitsOfAuthority, () => ({ data: { is_obtain: 1 } }))
answer(api.dailyActivity, () => {})
forMembers(api.backstageNotice, () => {})

forMembers(api.counsellorCheck, (_, member) => (member.verify_types.length ? {} : refuse('尚未认证')))
