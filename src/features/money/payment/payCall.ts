/** The request that pays an order from a balance, or fetches its order text for a payment app. */
import { quietly, reasonOf, saysLoggedOut, signInAgain } from '@/core/answers'
import type { Numeric, Outcome } from '@/core/endpoints'
import { logout } from '@/core/session'
import { openRecharge } from '@/features/kit/routes/openers'
import { PlatformError, same } from '@/platform/basics'
import { device } from '@/platform/device'
import { modal, toast } from '@/platform/feedback'
import { addressOf, http } from '@/platform/http'
import { pay } from '@/platform/pay'
import { getTokenStorage } from '@/platform/storage'
import { ORDER_PAY } from './api'
import { type AppChannel, isApp, type PayChannel } from './channels'
import { doubt, dropDoubt, hasRefusalCode, IF_CHARGED, isPaid, LOGIN_ENDED, standing } from './doubts'
import { pinFor } from './pin'

export interface PayTarget {
  sn: Numeric
  road: 'main' | 'live'
  path: string
  /** The codes besides 1 with which the path says "paid". */
  paidCodes?: Numeric[]
}

export const payTarget = (sn: Numeric, payapi: string | undefined, road: PayTarget['road']): PayTarget => ({
  sn,
  road,
  path: payapi || ORDER_PAY.course,
})

export interface PayReply {
  status: number
  body: unknown
}

/** "unclear": money may or may not have moved; `msg` is what the server said, if anything. */
export type Verdict = { is: 'accepted'; reply: PayReply } | { is: 'refused'; answer: Outcome } | { is: 'unclear'; msg?: string }

/** For a payment app any reply but a refusal is an order text. A balance has paid only where the code says so. */
export function judge(reply: PayReply | undefined, channel: PayChannel, paidCodes: Numeric[] = []): Verdict {
  if (reply?.status !== 200 || !reply.body) return { is: 'unclear' }
  const answer = reply.body as Outcome
  if (answer.error_msg || hasRefusalCode(answer)) return { is: 'refused', answer }
  const saysPaid = [1, ...paidCodes].some(code => same(answer.code, code))
  return isApp(channel) || saysPaid ? { is: 'accepted', reply } : { is: 'unclear', msg: answer.msg }
}

/** `more` is what a path wants to know besides. */
export async function payCall(target: PayTarget, channel: PayChannel, pin?: string, more: object = {}) {
  const query = {
    access_token: getTokenStorage(),
    sn: target.sn,
    pay_type: channel.pay_type,
    pay_password: pin && pinFor(target, pin),
    ...more,
  }
  const reply = await quietly(http.send({ method: 'GET', url: addressOf(target.road, target.path), query }))
  return judge(reply, channel, target.paidCodes)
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

const TOO_FEW_COINS = '您的钱包Quarni币不足！'
const TO_READ_IT_MS = 1000
/** Whoever has been told that their coins don't suffice can buy some, and come back. */
export function leadToRecharge({ msg }: Outcome, later: (ms: number, fn: () => unknown) => unknown) {
  if (msg === TOO_FEW_COINS) later(TO_READ_IT_MS, openRecharge)
}

/** Paid, or the person has been told `failure`. A line that broke on the way back is no failure: the order is looked up. */
export async function payInApp(sn: Numeric, channel: AppChannel, reply: PayReply, failure: string) {
  doubt(sn)
  try {
    const { ok } = await pay.request(channel.id, reply.body)
    if (ok) dropDoubt(sn)
    // Whoever has paid can still leave the app before it says so.
    const { paid, lapsed = '订单尚未支付，可以再试一次' } = ok ? { paid: true } : await standing(sn)
    if (!paid) void modal({ title: failure, text: paid === false ? lapsed : IF_CHARGED, cancel: false })
    return !!paid
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    const paid = error.code === 'transport' && (await isPaid(sn))
    if (paid === undefined) void modal({ title: '支付结果未确认', text: IF_CHARGED, cancel: false })
    else if (!paid) void modal({ title: failure, text: error.message, cancel: false })
    return !!paid
  }
}
