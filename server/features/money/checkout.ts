import { vipState } from '@/core/api'
import * as api from '@/features/money/checkout/api'
import { answer, forMembers, refuse } from '@server/frame'
import { linkMicRate, priceLinkMic } from '@server/world/chat/linkMic'
import { paidConsultations, sponsors, vipStateOf } from '@server/world/money/buyers'

forMembers(vipState, (_, member) => ({ data: { ...vipStateOf(member), url: '/pages/vipinfo/index/index' } }))

forMembers(api.orderCount, (_, member) => ({ count: paidConsultations(member) }))
forMembers(api.sponsorState, (_, member) => ({ code: sponsors().has(member.id) ? 1 : 2 }))

answer(api.linkMicNotice, () => ({
  text: [
    '1. 连麦按分钟计费，接通后开始计时。',
    '2. 解读仅供自我探索参考，不能代替诊断和治疗。',
    '3. 请勿透露住址、银行卡号等个人信息。',
    '4. 未成年人不可使用连麦服务。',
  ].join('\n'),
}))

forMembers(api.linkMicPrice, ({ to_member_id, ready_second, coupon_id }, member) => {
  const rate = linkMicRate(to_member_id)
  if (!rate) return refuse('咨询师不存在')
  const amounts = { price: priceLinkMic(member, rate, Number(ready_second) || 0, coupon_id).fen, have_price: member.coins }
  return member.coins >= amounts.price ? amounts : { ...amounts, code: 0, msg: '余额不足，请先充值' }
})
