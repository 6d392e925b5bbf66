/** Buying coins: the same two steps for the recharge page, a live room and a payment that falls short. */
import { type Numeric, viaLive } from '@/core/endpoints'
import { rechargeOrder } from './api'
import type { AppChannel } from './channels'
import { payThroughApp, placeOrder } from './ownChannels'
import { type PayTarget, payTarget } from './payCall'

export const TOP_UP_PATH = '/amount/amount_pay'

export interface TopUpRoad {
  order(amounts: { amount: number; amount_giving: number }): ReturnType<typeof rechargeOrder>
  target(sn: string): PayTarget
  /** Stands before the reason for a refused order. */
  refused: string
  /** Said when the payment app has failed or was left. */
  failed: string
}

const MAIN_TOP_UP: TopUpRoad = {
  order: rechargeOrder,
  target: sn => payTarget(sn, TOP_UP_PATH, 'main'),
  refused: '错误：',
  failed: '未能成功支付',
}

export const LIVE_ROOM = { zbj: 9 } as const

export const LIVE_TOP_UP: TopUpRoad = {
  order: amounts => viaLive(rechargeOrder)({ ...LIVE_ROOM, ...amounts }),
  target: sn => payTarget(sn, `/api${TOP_UP_PATH}`, 'live'),
  refused: '',
  failed: '支付失败',
}

/** `paidAfterAll` gets an order in doubt that turns out to be paid. */
export const orderTopUp = (fen: number, bonusFen = 0, paidAfterAll?: (sn: Numeric) => unknown, road = MAIN_TOP_UP) =>
  placeOrder(() => road.order({ amount: fen, amount_giving: bonusFen }), { refused: road.refused, paidAfterAll })

export const payTopUp = (sn: string, channel: AppChannel, stillWanted: () => boolean, road = MAIN_TOP_UP) =>
  payThroughApp(road.target(sn), channel, stillWanted, road.failed)
