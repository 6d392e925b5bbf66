import type { Member } from '../account/members'
import { nobody, type OrderKind, paidOrdersOf } from '../orders/orders'
import { daysAgo, state } from '../state'
import { giveBack } from './deposits'
import { type Holdings, holdingsOf } from './wallet'

/** The holdings that keep a ledger of their own. */
export type Holding = Exclude<keyof Holdings, 'cartDeposit' | 'sisterPoints'>

export interface Movement {
  member: number
  holding: Holding
  /** Below 0: it has left the holding. */
  fen: number
  title: string
  /** Unix seconds. */
  at: number
  /** `own` and `team` tell whose sale has earned it. */
  cause: 'own' | 'team' | 'grant' | 'transfer' | 'claim'
}

type Seed = [days: number, Holding, fen: number, title: string, Movement['cause']]
const SEEDS: Record<number, Seed[]> = {
  1: [[6, 'subsidy', 3000, '新人投流补贴', 'grant']],
  2: [
    [0.1, 'commission', 12_600, '推荐课程：七天睡眠修复课', 'own'],
    [0.2, 'commission', 8000, '团队咨询业绩', 'team'],
    [1, 'subsidy', -300, '领取投流补贴', 'claim'],
    [2, 'earningsDeposit', -300, '每日领取押金', 'claim'],
    [3.3, 'earningsDeposit', 4800, '咨询收益留存', 'own'],
    [9, 'subsidy', 8300, '完成咨询订单奖励', 'grant'],
    [20, 'commission', -10_000, '业绩提成转出到余额', 'transfer'],
    [30, 'subsidy', 12_000, '咨询师入驻补贴', 'grant'],
    [35, 'commission', 22_000, '推荐咨询套餐', 'own'],
    [60, 'earningsDeposit', 45_500, '交纳收益押金', 'grant'],
  ],
  3: [
    [0.1, 'commission', 66_400, '推荐线下工作坊', 'own'],
    [1, 'presidentDeposit', -1500, '释放总裁押金', 'claim'],
    [1, 'lecturerDeposit', -600, '释放讲师押金', 'claim'],
    [2, 'presidentDeposit', -1500, '释放总裁押金', 'claim'],
    [12, 'commission', 120_000, '团队课程业绩', 'team'],
    [40, 'subsidy', 60_000, '直播开播补贴', 'grant'],
    [90, 'earningsDeposit', 100_000, '交纳收益押金', 'grant'],
    [90, 'presidentDeposit', 303_000, '交纳总裁押金', 'grant'],
    [90, 'lecturerDeposit', 120_600, '交纳讲师押金', 'grant'],
  ],
}

/** The newest first. */
const movements = state<Movement[]>(() =>
  Object.entries(SEEDS).flatMap(([member, seeds]) =>
    seeds.map(([days, holding, fen, title, cause]) => ({
      member: Number(member),
      holding,
      fen,
      title,
      cause,
      at: daysAgo(days),
    })),
  ),
)

export const held = (member: Member, holding: Holding) => holdingsOf(member)[holding] ?? 0

/** The newest first, each with what was `left` after it. */
export function movementsOf(member: Member, holding: Holding) {
  let before = held(member, holding)
  return movements()
    .filter(one => one.member === member.id && one.holding === holding)
    .map(one => ({ ...one, left: (before -= one.fen) + one.fen }))
}

export function book(member: Member, holding: Holding, fen: number, title: string, cause: Movement['cause']) {
  holdingsOf(member)[holding] = held(member, holding) + fen
  movements().unshift({ member: member.id, holding, fen, title, cause, at: daysAgo(0) })
}

/** A member adds money of their own to what they hold. */
export const ownMoney: OrderKind<{ holding: Holding }> = {
  paid: ({ fen, title, detail }, buyer) => book(buyer, detail.holding, fen, `交纳${title}`, 'grant'),
  concerns: nobody,
}

/**
 * Own money goes back the way it came, and the rest into the balance, with a row in both ledgers. The caller has seen to it
 * that the holding has enough.
 */
export function release(member: Member, holding: Holding, fen: number, title: string, cause: 'transfer' | 'claim') {
  book(member, holding, -fen, title, cause)
  const paid = paidOrdersOf(ownMoney).filter(({ detail }) => detail.holding === holding)
  giveBack(member, paid, fen, { title })
}
