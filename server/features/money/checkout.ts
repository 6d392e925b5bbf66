import { vipState } from '@/core/api'
import * as api from '@/features/money/checkout/api'
import { Kind } from '@/features/money/coupons/kinds'
import { answer, forMembers, refuse } from '@server/frame'
import { FIRST_ORDER_RATE, memberRate, paidConsultations, sponsors, vipGrades } from '@server/world/buyers'
import { counsellorById } from '@server/world/counsellors'
import { couponOf, fits } from '@server/world/coupons'
import { courseById } from '@server/world/courses'

forMembers(vipState, (_, member) => {
  const grade_id = vipGrades().get(member.id) ?? 0
  const rate = { rebate_bili: memberRate(member) }
  const isfirst = paidConsultations(member)
  return { data: { isvip: Number(grade_id > 0), grade_id, isfirst, firstzk: FIRST_ORDER_RATE, rebate: [rate, rate, rate] } }
})

forMembers(api.orderCount, (_, member) => ({ count: paidConsultations(member) }))
forMembers(api.sponsorState, (_, member) => ({ code: sponsors().has(member.id) ? 1 : 2 }))

forMembers(api.giftCopiesPrice, ({ project_id, number }) => {
  const course = courseById(project_id)
  const copies = Number(number)
  if (!course) return refuse('课程不存在')
  if (!Number.isInteger(copies) || copies < 1 || copies > 100) return refuse('购买数量不正确')
  const rate = copies >= 10 ? 8 : copies >= 3 ? 9 : 10
  return { price: Math.ceil((course.price * copies * rate) / 10), info: rate < 10 ? `已享${rate}折` : '满3份9折，满10份8折' }
})

answer(api.linkMicNotice, () => ({
  text: [
    '1. 连麦按分钟计费，接通后开始计时。',
    '2. 解读仅供自我探索参考，不能代替诊断和治疗。',
    '3. 请勿透露住址、银行卡号等个人信息。',
    '4. 未成年人不可使用连麦服务。',
  ].join('\n'),
}))

const FEN_A_MINUTE = 300

forMembers(api.linkMicPrice, ({ to_member_id, ready_second, coupon_id }, member) => {
  if (!counsellorById(to_member_id)) return refuse('咨询师不存在')
  const minutes = Number(ready_second) || 0
  const coupon = couponOf(member, coupon_id)
  const free = coupon && fits(coupon, { kind: Kind.linkMic, fen: minutes * FEN_A_MINUTE }) ? coupon.definition.value : 0
  const price = Math.max(0, minutes - free) * FEN_A_MINUTE
  return member.coins >= price ? { price } : { price, code: 0, msg: '余额不足，请先充值' }
})
