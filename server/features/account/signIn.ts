import * as api from '@/features/account/signIn/api'
import { md5 } from '@/platform/md5'
import { answer, app, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { isSignedBy, OTHER_IDENTITY } from '@server/world/account/identity'
import { enrol, numberRefusal, signedIn, socialAccounts } from '@server/world/account/logins'
import { type Member, memberById, memberByMobile, tokenOf } from '@server/world/account/members'
import { expectedAnswers, isSmsCode } from '@server/world/account/sms'
import { awaits } from '@server/world/promotion/gifts'
import { nextId, state } from '@server/world/state'

examples({
  '/pages/face/face': { query: { types: 2 } },
  '/pages/login/new_people': { query: { account: 2, identity: 1 }, as: '13800000004' },
})

const callingCodes = {
  中国: 86,
  中国香港: 852,
  中国澳门: 853,
  中国台湾: 886,
  新加坡: 65,
  马来西亚: 60,
  日本: 81,
  美国: 1,
  英国: 44,
  澳大利亚: 61,
}
answer(api.phoneCodes, () => ({
  response_data: Object.entries(callingCodes).map(([name, code]) => ({ name, phonecode: String(code) })),
}))

answer(api.mathQuestion, ({ mobile }) => {
  const digit = () => 1 + Math.floor(Math.random() * 9)
  const [a, b] = [digit(), digit()]
  expectedAnswers().set(mobile, String(a + b))
  return { data: { question: `${a}+${b}=` } }
})

/** Members whose account was made when they signed in to fetch a gift. Their first login needs no real-name check. */
const cameForGifts = state(() => new Set<number>())

answer(api.login, ({ mobile, phonecode, type, code, password }) => {
  let member = mobile ? memberByMobile(mobile) : undefined
  if (type === '1' && !isSmsCode(code)) return refuse('验证码错误')
  if (type === '1' && !member && awaits(mobile)) {
    member = enrol({ mobile, phonecode })
    cameForGifts().add(member.id)
  }
  if (type === '1' && !member) return refuse('该手机号尚未注册')
  if (!member || (type !== '1' && member.passwordDigest !== md5(password))) return refuse('手机号或密码错误')
  return signedIn(member)
})

answer(api.thirdLogin, ({ openid, from_source }) => {
  let member = memberById(socialAccounts().get(openid))
  if (!member && from_source === '2' && openid !== 'no-mobile') {
    return { response_data: { code: 0, results: { unionid: `union-${openid}`, openid, access_token: md5(openid) } } }
  }
  member ??= enrol({ mobile: '' })
  socialAccounts().set(openid, member.id)
  return { response_data: { code: 1, access_token: tokenOf(member), is_mobile_binding: member.mobile ? 0 : 1 } }
})

answer(api.weChatBinding, ({ mobile, code, phonecode, openid, access_tokens }) => {
  if (access_tokens !== md5(openid)) return refuse('微信授权已失效，请重新登录')
  if (!mobile || !isSmsCode(code)) return refuse('验证码错误')
  const member = memberByMobile(mobile) ?? enrol({ mobile, phonecode })
  socialAccounts().set(openid, member.id)
  return signedIn(member)
})

forMembers(api.bindMobile, ({ mobile, code }, member) => {
  if (member.mobile) return refuse('该账号已绑定手机号')
  return numberRefusal(mobile, code) ?? { response_data: { mobile: (member.mobile = mobile) } }
})

forMembers(api.realNameGate, (_, { id, gate, guided }) => {
  if (gate === 'refused') return refuse('您的账号暂时无法登录，请联系客服')
  if (!guided && cameForGifts().has(id)) return { code: 1, certifyId: '' }
  return { code: { verified: 1, 'face check due': 2, 'no identity': 3 }[gate], certifyId: '' }
})

/** Only the face service's word counts, never the app's `is_true`. */
const faceChecks = state(() => new Map<string, { member: Member; name: string; cardid: string; passed?: boolean }>())

forMembers(api.startFaceCheck, (sent, member) => {
  const { name, cardid } = sent.cardid ? sent : member
  if (!/^\d{17}[\dX]$/i.test(cardid)) return refuse('身份证号格式不正确')
  if (!isSignedBy(member, name, cardid)) return refuse(OTHER_IDENTITY)
  const certifyId = `face-${nextId()}`
  faceChecks().set(certifyId, { member, name, cardid })
  return { data: { certifyId } }
})

app.post('/local/face', async context => {
  const result = new URLSearchParams(await context.req.text())
  const check = faceChecks().get(result.get('certifyId') ?? '')
  if (check) check.passed = result.get('retCode') === '1000'
  return context.json({})
})

forMembers(api.endFaceCheck, ({ certifyId }, member) => {
  const check = faceChecks().get(certifyId)
  if (check?.member !== member || !check.passed) return refuse('认证未通过')
  Object.assign(member, { name: check.name, cardid: check.cardid, gate: 'verified' })
})

forMembers(api.guideStatus, (_, { guided, city_id, is_sale }) => ({
  data: { window: guided ? 2 : 1, account: city_id ? 1 : 2, identity: is_sale ? 2 : 1 },
}))

forMembers(api.chooseRoad, (_, member) => void (member.guided = true))

answer(api.loginPositionLog, () => {})
