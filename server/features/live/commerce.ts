import * as api from '@/features/live/commerce/api'
import { returnCarDeposit } from '@/features/money/wallet/api'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { records } from '@server/messaging/records'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { counsellorById } from '@server/world/counselling/counsellors'
import { endedShows, roomOf } from '@server/world/live/lives'
import { freeCarts, hasCart } from '@server/world/live/offers'
import { giveBack } from '@server/world/money/deposits'
import { holdingsOf } from '@server/world/money/wallet'
import { createOrder, nobody, type OrderKind, paidOrdersOf } from '@server/world/orders/orders'

forMembers(api.cartState, (_, member) => {
  const { open, unopened, unqualified } = api.CartCondition
  return { code: hasCart(member) ? open : member.verify_types.length ? unopened : unqualified }
})

const CART_DEPOSIT = 50_000

/** What the page lists before a cart is opened. Only the first two are required. */
const CART_CONDITIONS: [title: string, holds: (anchor: Member) => boolean][] = [
  ['已通过咨询师认证', ({ verify_types }) => verify_types.length > 0],
  ['已完成至少一场直播', ({ id }) => endedShows().some(show => show.roomNumber === roomOf(id)?.number)],
  ['直播间已填写介绍（建议）', ({ id }) => !!roomOf(id)?.introduction],
]

forMembers(api.cartConditions, (_, member) => ({
  data: CART_CONDITIONS.map(([title, holds]) => ({ title, checked: Number(holds(member)) })),
  message: `开通需交纳押金${CART_DEPOSIT / 100}元，可随时在“我的钱包”中退还，退还后小黄车同时关闭。黄V用户免押金。`,
}))

const deposit: OrderKind = {
  obstacle: (_, anchor) => (hasCart(anchor) ? '小黄车已开通' : undefined),
  paid: ({ fen }, anchor) => void (holdingsOf(anchor).cartDeposit = fen),
  concerns: nobody,
}

forMembers(api.openCart, (_, member) => {
  if (hasCart(member)) return { code: api.CartOpening.opened }
  if (!CART_CONDITIONS.slice(0, 2).every(([, holds]) => holds(member))) return refuse('条件不符合')
  if (counsellorById(member.id)?.yellowV) {
    freeCarts().add(member.id)
    return { code: api.CartOpening.opened }
  }
  const { sn, fen } = createOrder(deposit, member, { title: '小黄车押金', fen: CART_DEPOSIT, detail: undefined })
  return { code: api.CartOpening.feeDue, price: fen, prove_id: sn }
})

forMembers(returnCarDeposit, (_, member) => {
  const holdings = holdingsOf(member)
  if (!holdings.cartDeposit) return refuse('没有可退还的押金')
  giveBack(member, paidOrdersOf(deposit), holdings.cartDeposit, { title: '小黄车押金退还', kind: 9 })
  holdings.cartDeposit = 0
  return { msg: '押金已原路退回' }
})

examples({ '/pages/min/authentication/Certification_ofo/Certification_ofo': { as: '13800000002' } })

// The groups that an anchor shows on their page.
answer(api.fanGroups, fields => {
  const shown = [...records().groups.values()].filter(group => group.ownerID === fields.member_id && group.fields.person === '1')
  const rows = shown.map(({ groupID, name, avatar, members }) => ({
    number: groupID,
    name,
    faceurl: avatar,
    count: members.size,
  }))
  return { ...paged(rows, fields), txt: '主播的粉丝群' }
})

forMembers(api.joinFanGroup, ({ group_id }, member) => {
  const group = records().groups.get(group_id)
  if (group?.fields.person !== '1') return refuse('该群聊不存在')
  if (group.members.has(String(member.id))) return { code: api.ALREADY_ADMITTED }
})
