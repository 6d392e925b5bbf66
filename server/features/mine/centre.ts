import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import { memberIdentity, type MemberIdentity } from '@/features/account/profile/api'
import { PoolStatus } from '@/features/calls/pendingOrders/api'
import * as api from '@/features/mine/centre/api'
import { forMembers, refuse } from '@server/frame'
import { poster } from '@server/samples/addresses'
import { isHidden } from '@server/world/account/blocks'
import { favouritesOf } from '@server/world/account/favourites'
import { fansOf, followedBy } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { waitingFor } from '@server/world/counselling/consultationSteps'
import { counsellorById } from '@server/world/counselling/counsellors'
import { poolOf } from '@server/world/counselling/pool'
import { heldGrade, soldGrade } from '@server/world/memberships/memberships'
import { couponsOf, heldCoupons } from '@server/world/money/coupons'
import { holdingsOf } from '@server/world/money/wallet'
import { type GiftStock, giftStocks, isExpired, leftOf } from '@server/world/promotion/gifts'
import { referrerOf } from '@server/world/promotion/referrals'
import { daysAgo, state } from '@server/world/state'

const EXPIRES_SOON_DAYS = 7
const WAN = 10_000

/** What waits for a member. */
export interface Agenda {
  /** The member is told once. */
  expiringPoints?: number
}
const agendas = state<Record<number, Agenda>>(() => ({
  101: { expiringPoints: 120 },
}))
const agendaOf = ({ id }: Pick<Member, 'id'>) => (agendas()[id] ??= {})

/** Unix seconds, by member. */
const superVipEnds = state(() => new Map([[3, daysAgo(-900)]]))

const money = (fen: number, unit: string) => (fen < WAN * 100 ? [formatPrice(fen), unit] : [formatPrice(fen / WAN), `万${unit}`])

function purseOf({ coins, amount, integral }: Member): MemberIdentity {
  const [currency, currency_txt] = money(coins, '')
  const [earnings, amount_txt] = money(amount, '元')
  return { currency, currency_txt, amount: earnings, amount_txt, integral, integral_txt: '' }
}

function tiesOf(member: Member): MemberIdentity {
  const { id, nickname = '', name = '' } = referrerOf(member) ?? {}
  return {
    is_rozavod: Number('sisterPoints' in holdingsOf(member)),
    tjnickname: nickname,
    tjname: counsellorById(id) ? name : '',
  }
}

forMembers(memberIdentity, ({ member_id }, asker) => {
  const member = member_id ? memberById(member_id) : asker
  if (!member) return refuse('用户不存在')
  const { id, head_img, nickname, sign, is_sale } = member
  if (isHidden(id)) return { data: { head_img, nickname } }
  const counsellor = counsellorById(id)
  const held = heldGrade(id)
  return {
    data: {
      head_img,
      nickname,
      sign,
      is_sale,
      yellow: Number(!!counsellor?.yellowV),
      grade: counsellor?.grade ?? 0,
      ajia: counsellor?.bigV ? 'A+' : '',
      attention: followedBy(id).length,
      fensi: fansOf(id).length,
      collection: favouritesOf(id).length,
      grade_id: held?.grade.id ?? 0,
      is_vip: Number(!!held),
      ...(held && {
        grade_title: held.grade.title,
        vip_end: formatTime(held.end),
        button: soldGrade(held.grade.id) ? '去续费' : '去升级',
      }),
      ...(member === asker && { ...purseOf(member), ...tiesOf(member) }),
    },
  }
})

forMembers(api.superVip, (_, member) => {
  const end = superVipEnds().get(member.id)
  return end ? { viptime: formatTime(end), img: poster(4, '至尊VIP权益', '全部催眠课程，家人共享') } : refuse('尚未开通')
})

forMembers(api.expiringCoupons, (_, member) => ({
  response_data: couponsOf(member).filter(coupon => coupon.expiresAt <= daysAgo(-EXPIRES_SOON_DAYS)).length,
}))

forMembers(api.giftCounts, (_, { id }) => {
  const stocks = giftStocks().filter(stock => stock.owner === id && !isExpired(stock))
  const left = (some: GiftStock[]) => some.reduce((all, stock) => all + leftOf(stock), 0)
  const [p, v] = [left(stocks.filter(({ course }) => course)), left(stocks.filter(({ grade }) => grade))]
  const c = heldCoupons().filter(({ owner, given }) => owner === id && given).length
  return { count: { p, v, c, all: p + v + c } }
})

forMembers(api.ordersToConfirm, (_, member) => {
  const open = poolOf(member).filter(({ status }) => status !== PoolStatus.refunded)
  return open.length ? { count: open.filter(({ status }) => status === PoolStatus.toConfirm).length } : refuse('暂无新订单')
})

forMembers(api.pendingOrders, (_, member) => {
  const count = waitingFor(member).length
  return count ? { code: count, msg: `您有${count}个咨询订单等待处理，请尽快到“销售订单”中查看。` } : refuse('暂无待处理订单')
})

forMembers(api.expiringPoints, (_, member) => {
  const agenda = agendaOf(member)
  const points = agenda.expiringPoints
  delete agenda.expiringPoints
  return { text: points ? `您有${points}个Davoder将在本月底过期。` : '' }
})
