import { toFen } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/counselling/needs/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import type { Member } from '@server/world/members'
import { createOrder, type OrderKind } from '@server/world/orders'
import { daysAgo, state } from '@server/world/state'

interface Need {
  id: number
  owner: number
  title: string
  /** Fen. */
  thankMoney: number
  /** Unix seconds: when it was published, and when its matching began last. */
  published: number
  matchingSince: number
  ended: boolean
}

/** Not the client: after a booking, the order list's question about a need would read as if the booking had failed. */
const SEEDED_OWNER = 5

const need = (id: number, title: string, days: number): Need => ({
  id,
  owner: SEEDED_OWNER,
  title,
  thankMoney: 5000,
  published: daysAgo(days),
  matchingSince: daysAgo(days),
  ended: false,
})
export const needs = state(() => [need(1, '失眠', 3), need(2, '工作压力', 2)])

const openNeeds = (member: Member) => needs().filter(({ owner, ended }) => owner === member.id && !ended)
const needOf = (member: Member, id: string) => openNeeds(member).find(one => same(one.id, id))
const GONE = '需求不存在或已结束'

forMembers(api.overdueNeed, (_, member) => {
  const overdue = openNeeds(member).find(({ matchingSince }) => matchingSince < daysAgo(1))
  if (!overdue) return refuse('暂无超时的需求')
  const { id, title, published } = overdue
  return { data: { id, title, pay_time: formatTime(published, 'YYYY-MM-DD HH:MM') }, msg: '暂时还没有咨询师接单，是否继续等待？' }
})

forMembers(api.setNeedStatus, ({ id, status }, member) => {
  const mine = needOf(member, id)
  if (!mine) return refuse(GONE)
  if (same(status, api.NeedStatus.keepWaiting)) return { msg: '增加感恩金，可以更快匹配到咨询师' }
  if (!same(status, api.NeedStatus.ended)) return refuse('不支持该操作')
  mine.ended = true
})

const raise: OrderKind<Need> = {
  obstacle: ({ detail }) => (detail.ended ? GONE : undefined),
  paid({ detail, fen }) {
    detail.thankMoney += fen
    detail.matchingSince = daysAgo(0)
  },
}

forMembers(api.rematch, ({ type, id, price }, member) => {
  const mine = needOf(member, id)
  if (!mine) return refuse(GONE)
  if (same(type, api.Rematch.asBefore)) {
    mine.matchingSince = daysAgo(0)
    return { msg: '已为您重新匹配' }
  }
  const fen = toFen(price)
  if (fen <= 0) return refuse('请输入正确的金额')
  return { price: fen, order_id: createOrder(raise, member, { title: '追加感恩金', fen, detail: mine }).sn }
})
