/** The request that pays an order from a balance, or fetches its order text for a payment app. */
import { quietly, reasonOf, saysLoggedOut, signInAgain } from '@/core/answers'
import type { Numeric, Outcome } from '@/core/endpoints'
import { logout } from '@/core/session'
import { PlatformError, same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { addressOf, http } from '@/platform/http'
import { pay, type PayResult } from '@/platform/pay'
import { getTokenStorage } from '@/platform/storage'
import { type AppChannel, isApp, type PayChannel } from './channels'
import { pinFor } from './pin'

const LOGIN_ENDED = -9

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

/** An app that can't be reached has not paid; `trouble` says why. */
export async function payInApp(channel: AppChannel, reply: PayReply): Promise<PayResult & { trouble?: string }> {
  try {
    return await pay.request(channel.id, reply.body)
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    return { ok: false, result: error, trouble: error.message }
  }
}
