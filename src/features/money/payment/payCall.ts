/** The request that pays an order from a balance, or fetches its order text for a payment app. */
import { isOk, quietly, reasonOf, saysLoggedOut, signInAgain } from '@/core/answers'
import type { Numeric, Outcome } from '@/core/endpoints'
import { logout } from '@/core/session'
import { PlatformError, same } from '@/platform/basics'
import { device } from '@/platform/device'
import { modal, toast, withLoading } from '@/platform/feedback'
import { addressOf, http } from '@/platform/http'
import { pay, type PayResult } from '@/platform/pay'
import { getTokenStorage } from '@/platform/storage'
import { orderLook } from './api'
import { type AppChannel, isApp, type PayChannel } from './channels'
import { pinFor } from './pin'

const LOGIN_ENDED = -9

export const IF_CHARGED = '如已扣款请勿重复支付，可在钱包明细中核对'

export interface PayTarget {
  sn: Numeric
  road: 'main' | 'live'
  path: string
}

export const payTarget = (sn: Numeric, payapi: string | undefined, road: PayTarget['road']): PayTarget => ({
  sn,
  road,
  path: payapi || '/Project/project_pay',
})

export interface PayReply {
  status: number
  body: unknown
}

export type Verdict = { is: 'accepted'; reply: PayReply } | { is: 'refused'; answer: Outcome } | { is: 'failed' }

/** A body without a `code` is an order text: good for a payment app, but no word that a balance has paid. */
export function judge(reply: PayReply | undefined, channel: PayChannel): Verdict {
  if (reply?.status !== 200 || !reply.body) return { is: 'failed' }
  const answer = reply.body as Outcome
  if (answer.error_msg || [0, -1, LOGIN_ENDED].some(code => same(answer.code, code))) return { is: 'refused', answer }
  return isApp(channel) || answer.code != null ? { is: 'accepted', reply } : { is: 'failed' }
}

export async function payCall(target: PayTarget, channel: PayChannel, pin?: string) {
  const query = {
    access_token: getTokenStorage(),
    sn: target.sn,
    pay_type: channel.pay_type,
    pay_password: pin && pinFor(target, pin),
  }
  return judge(await quietly(http.send({ method: 'GET', url: addressOf(target.road, target.path), query })), channel)
}

/** WeChat Pay's order text for the orders that the mirror API keeps. */
export async function mirrorPayCall({ sn }: PayTarget, channel: PayChannel) {
  const form = { sn, attach: 1, access_token: getTokenStorage(), version_number: device.version, device: device.platform }
  return judge(await quietly(http.send({ url: addressOf('mirror', '/api/getWxPay'), form })), channel)
}

export function tellRefusal(answer: Outcome) {
  if (saysLoggedOut(answer)) return signInAgain(answer)
  if (same(answer.code, LOGIN_ENDED)) logout()
  void toast(reasonOf(answer))
}

/** The server's word on an order whose outcome went unheard; undefined while that can't be had either. */
export async function isPaid(sn: Numeric) {
  const answer = await withLoading('支付中', quietly(orderLook({ sn })))
  return answer?.code === undefined ? undefined : isOk(answer)
}

/** Paid, or the person has been told `failure`. A line that broke on the way back is no failure: the order is looked up. */
export async function payInApp(sn: Numeric, channel: AppChannel, reply: PayReply, failure: string): Promise<PayResult> {
  try {
    const outcome = await pay.request(channel.id, reply.body)
    if (!outcome.ok) void modal({ title: failure, cancel: false })
    return outcome
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    const paid = error.code === 'transport' && (await isPaid(sn))
    if (paid === undefined) void modal({ title: '支付结果未确认', text: IF_CHARGED, cancel: false })
    else if (!paid) void modal({ title: failure, text: error.message, cancel: false })
    return { ok: !!paid, result: error }
  }
}
