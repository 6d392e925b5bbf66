import { inCny } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/counselling/yellowV/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { icon, slide } from '@server/samples/addresses'
import type { Member } from '@server/world/account/members'
import { counsellorById, servicesOf } from '@server/world/counselling/counsellors'
import { createOrder, nobody, type OrderKind } from '@server/world/orders/orders'
import { daysAgo, state } from '@server/world/state'

const PLAN = { id: 1, fen: 29_800, days: 365 }

const CONDITIONS: [title: string, picture: string, holds: (member: Member) => boolean][] = [
  ['已通过咨询师认证', 'certificate', ({ id }) => !!counsellorById(id)],
  ['已发布咨询服务', 'chat-2', ({ id }) => servicesOf(id).length > 0],
  ['已填写自我介绍', 'edit', ({ id }) => !!counsellorById(id)?.introduction],
]

const BENEFITS = [
  ['专属标识', 'certificate-2'],
  ['优先推荐', 'rocket'],
  ['快速匹配', 'target'],
  ['精选评价', 'star'],
]

forMembers(api.yellowDiamondPlan, (_, member) => ({
  response_data: {
    id: PLAN.id,
    thumb: slide(2, '黄V认证', '让来访者更快找到您'),
    txt1: '满足以下条件，即可开通',
    text: CONDITIONS.map(([title, picture, holds]) => ({ title, icon: icon(picture), is: Number(holds(member)) })),
    shiming: Number(!!member.cardid),
    txt2: `开通费用${inCny(PLAN.fen)}，有效期${PLAN.days}天，到期后可再次开通`,
    icon: BENEFITS.map(([title, picture]) => ({ title, icon: icon(picture!) })),
    txt3: '开通后，您的头像旁会一直带着它',
  },
}))

/** Unix seconds, by member; who had the badge from the start has it for another half year. */
const ends = state(() => new Map<number, number>())
const endOf = (id: number) => (counsellorById(id)?.yellowV ? (ends().get(id) ?? daysAgo(-183)) : undefined)

forMembers(api.yellowDiamondHolding, (_, { id }) => {
  const end = endOf(id)
  return end ? { endtime: formatTime(end) } : refuse('尚未开通')
})

const badge: OrderKind = {
  obstacle: (_, { id }) => (endOf(id) ? '您已开通黄V认证' : undefined),
  paid(_, { id }) {
    ends().set(id, daysAgo(-PLAN.days))
    counsellorById(id)!.yellowV = true
  },
  concerns: nobody,
}

forMembers(api.orderYellowDiamond, ({ y_id }, member) => {
  if (!same(y_id, PLAN.id)) return refuse('该认证不存在')
  if (endOf(member.id)) return refuse('您已开通黄V认证')
  const unmet = CONDITIONS.find(([, , holds]) => !holds(member))
  if (unmet) return refuse(`尚未满足条件：${unmet[0]}`)
  if (!member.cardid) return refuse('请先完成实名认证')
  const { sn, fen } = createOrder(badge, member, { title: '开通黄V认证', fen: PLAN.fen, detail: undefined })
  return { response_data: { sn, total_price: fen } }
})

examples({ '/pages/min/v_Approve/v_Approve': { as: '13800000003' } })
