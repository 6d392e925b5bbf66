/** What only the viewers of a browser-anchored room need: who brought them, and how they pay that person. */
import { sharerCodes } from '@/features/live/settlement/api'
import { bindSharer } from '@/features/live/watching/api'
import { answer, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { SOLD_OUTSIDE } from '@server/world/live/shelves'
import { sponsors } from '@server/world/money/buyers'
import { creditTo, referrerOf } from '@server/world/promotion/referrals'

const ANCHOR = 3
const query = { roomId: '60010007', member_id: 0, appointment_id: 9707, HostID: ANCHOR, share_id: 0 }
const { type, id } = SOLD_OUTSIDE

examples({
  '/pages/live_broadcast/pc_livePlayer/app_beginshow': { query },
  '/pages/live_broadcast/pc_livePlayer/pc_livePlayer': { query },
  '/pages/live_broadcast/pc_livePlayer/h5_livePlayer': { query },
  '/pages/live_broadcast/pc_livePlayer/order_settlement': { query: { share_id: ANCHOR, type, id }, visitors: true },
})

forMembers(bindSharer, ({ from_id }, member) => {
  if (!referrerOf(member)) creditTo(from_id, member)
})

const CODES = {
  xcx_qrcode: '/local/contact-code.svg',
  weixin_zhifu: '/local/weixin-code.svg',
  zhifubao_zhifu: '/local/alipay-code.svg',
}

answer(sharerCodes, ({ from_id }) => {
  if (!Number(from_id)) return { data: CODES }
  const sharer = memberById(from_id)
  if (!sharer || !sponsors().has(sharer.id)) return refuse('分享人暂不支持收款')
  const { xcx_qrcode, weixin_zhifu, zhifubao_zhifu } = sharer
  return { data: { xcx_qrcode, weixin_zhifu, zhifubao_zhifu } }
})
