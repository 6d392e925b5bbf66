import { toFen } from '@/core/money'
import * as api from '@/features/counselling/levels/api'
import { gradeName, TOP_GRADE } from '@/features/kit/people/levels'
import { answer, forMembers, refuse } from '@server/frame'
import { isOnline } from '@server/messaging/accounts'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { counsellorById, counsellors } from '@server/world/counselling/counsellors'
import { NEED_TIERS, NOBODY_THERE, TIERS_EXPLAINED } from '@server/world/counselling/needTiers'
import { held, ownMoney } from '@server/world/money/earnings'
import { createOrder } from '@server/world/orders/orders'

examples({ '/pages/new_counsel/consult/dj': { query: { type: 5 }, as: '13800000002', visitors: true } })

/** Hours, and amounts in CNY. */
type Merits = Record<api.Threshold, number>

const askedFor = (grade: number): Merits => ({
  lessonhs: grade * 130,
  supervise_consult_h: Math.max(0, grade - 3) * 10,
  performance_amount: grade * 20_000,
  deposit: grade * 25,
})

/** Nothing records supervision and sales, so they are estimated from the hours served. */
function meritsOf(member: Member): Merits {
  const hours = counsellorById(member.id)?.hoursServed ?? 0
  return {
    lessonhs: hours,
    supervise_consult_h: Math.floor(hours / 12),
    performance_amount: hours * 150,
    deposit: held(member, 'earningsDeposit') / 100,
  }
}

const gradeOf = (member: Member) => counsellorById(member.id)?.grade ?? 0
const missing = (member: Member, merit: api.Threshold) =>
  Math.max(0, askedFor(gradeOf(member) + 1)[merit] - meritsOf(member)[merit])

const allGrades = () =>
  Array.from({ length: TOP_GRADE }, (_, index) => {
    const { lessonhs, supervise_consult_h, performance_amount } = askedFor(index + 1)
    return { grade_name: gradeName(index + 1), lessonh: lessonhs, supervise_consult_h, performance_amount }
  })

answer(api.gradeTable, ({ type }, member) => {
  if (type === '1') return { data: allGrades() }
  const isSomebodyThere = counsellors().some(({ id }) => id !== member?.id && isOnline(id))
  return { data: NEED_TIERS, txt: (isSomebodyThere ? '' : NOBODY_THERE) + TIERS_EXPLAINED }
})

forMembers(api.gradeProgress, (_, member) => {
  const id = gradeOf(member)
  const who = { id, member_name: member.nickname, head_img: member.head_img }
  if (id === TOP_GRADE) return { response_data: who }
  const [next, own] = [askedFor(id + 1), meritsOf(member)]
  const figures = api.DIMENSIONS.flatMap(({ threshold, rate, figure }) => [
    [rate, missing(member, threshold) ? Math.floor((own[threshold] / next[threshold]) * 100) : 100],
    [`need_${figure}`, missing(member, threshold)],
    [`current_${figure}`, own[threshold]],
  ])
  return { response_data: { ...who, next_grade_info: next, ...Object.fromEntries(figures) } }
})

forMembers(api.upgrade, (_, member) => {
  const counsellor = counsellorById(member.id)
  if (!counsellor) return refuse('请先完成咨询师认证')
  if (counsellor.grade === TOP_GRADE) return refuse('已是最高等级')
  if (api.DIMENSIONS.some(({ threshold }) => missing(member, threshold))) return refuse('暂未达到升级条件')
  counsellor.grade++
})

const depositDue = (member: Member) => toFen(missing(member, 'deposit'))

forMembers(api.gradeDepositOrder, (_, member) => {
  if (!counsellorById(member.id)) return refuse('请先完成咨询师认证')
  const fen = depositDue(member)
  if (!fen) return refuse('押金已交足')
  const order = createOrder(ownMoney, member, { title: '收益押金', fen, detail: { holding: 'earningsDeposit' } })
  order.lapsed = () => (fen === depositDue(member) ? undefined : '应交金额已变化，请重新下单')
  return { sn: order.sn, price: fen }
})
