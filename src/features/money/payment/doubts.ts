/** Orders in doubt: they may be paid, though no answer has come. The phone keeps them for each member, also through a reload. */
import { isOk, listOf, quietly, reasonOf, saysLoggedOut, SILENT, succeeded } from '@/core/answers'
import { type Answer, type Numeric, origins, type Outcome } from '@/core/endpoints'
import { knownMember } from '@/core/memberRecord'
import { currentMember } from '@/core/session'
import { same } from '@/platform/basics'
import { modal, toast, withLoading } from '@/platform/feedback'
import { getTokenStorage, hasToken, storage } from '@/platform/storage'
import { orderLook } from './api'

export const IF_CHARGED = '如已扣款请勿重复支付，可在钱包明细中核对'
export const LOGIN_ENDED = -9
const SERVER_FAULT = 500

/** Only these codes of a pay reply say that no money has moved. */
export const hasRefusalCode = (answer: Outcome) => [0, -1, LOGIN_ENDED].some(code => same(answer.code, code))

/** Such an answer doesn't tell what the server has done. */
export function isServerFault(answer: Outcome & { status?: Numeric }) {
  if (origins.get(answer)?.road === 'rest') return !same(answer.status, 1) && !(Number(answer.error_code) > 0)
  return !(Number(answer.code) < SERVER_FAULT)
}

interface Doubt {
  sn: Numeric
  warned?: boolean
}

const key = () => `orders_in_doubt_${currentMember()?.id}`
const doubts = () => listOf(storage.get<Doubt[]>(key()))
const others = (sn: Numeric) => doubts().filter(one => !same(one.sn, sn))

export const isInDoubt = (sn: Numeric) => doubts().some(one => same(one.sn, sn))

/** Remembers an order as in doubt. Call it before money can move. */
export const doubt = (sn: Numeric, warned?: true) => storage.set(key(), [...others(sn), { sn, warned }])

export function dropDoubt(sn: Numeric) {
  if (others(sn).length) storage.set(key(), others(sn))
  else storage.remove(key())
}

export interface Standing {
  /** Undefined while nobody can tell. */
  paid?: boolean
  /** Why no other attempt can succeed. */
  lapsed?: string
}

async function lookUp(sn: Numeric): Promise<Standing> {
  const answer = await quietly(orderLook({ sn }))
  return answer && !isServerFault(answer) && !saysLoggedOut(answer) ? { paid: isOk(answer), lapsed: answer.lapsed } : {}
}

/** The server's word on an order whose outcome went unheard. */
export async function standing(sn: Numeric, busy = '支付中') {
  const word = await withLoading(busy, lookUp(sn))
  if (word.paid) dropDoubt(sn)
  return word
}
export const isPaid = async (sn: Numeric, busy?: string) => (await standing(sn, busy)).paid

/** Before an order is paid: an earlier attempt may have gone through. */
export const wasPaidUnheard = async (sn: Numeric) => isInDoubt(sn) && !!(await isPaid(sn))

/**
 * Before every order: true when nothing stands in its way. Who has paid without hearing of it is told so instead,
 * and `paidAfterAll` gets that order. What can't be settled is warned of once.
 */
export async function mayOrder(paidAfterAll?: (sn: Numeric) => unknown) {
  const login = getTokenStorage()
  if (hasToken()) await quietly(knownMember(SILENT))
  for (const { sn, warned } of doubts()) {
    const { paid } = await withLoading('加载中', lookUp(sn))
    if (login !== getTokenStorage()) break
    if (paid !== undefined) dropDoubt(sn)
    if (paid) {
      await modal({ title: '上一笔订单已支付成功', text: '请勿重复购买，可在钱包明细中核对', ok: '知道了', cancel: false })
      paidAfterAll?.(sn)
      return false
    }
    if (paid === undefined && !warned) {
      const answer = await modal({ title: '上一笔支付结果未确认', text: IF_CHARGED, ok: '继续购买' })
      // A live that ends takes its questions along, perhaps unread.
      if (answer !== 'dismissed') doubt(sn, true)
      if (answer !== 'ok') return false
    }
  }
  // Whoever has signed in meanwhile hasn't asked for this order.
  return login === getTokenStorage()
}

/**
 * One attempt to pay from a balance. Whatever isn't accepted is looked up, a refusal too: it may answer the browser's own
 * repeat of a request that has paid.
 */
export async function attempt<V extends { is: 'accepted' | 'refused' | 'unclear' }>(sn: Numeric, request: () => Promise<V>) {
  const doubtedBefore = isInDoubt(sn)
  doubt(sn)
  const verdict = await request()
  const { paid, lapsed }: Standing = verdict.is === 'accepted' ? { paid: true } : await standing(sn)
  // A refusal says nothing about the attempt before it.
  if (verdict.is === 'accepted' || (verdict.is === 'refused' && paid === false && !doubtedBefore)) dropDoubt(sn)
  return { verdict, paid, lapsed }
}

/**
 * Pays minutes from the coins without a payment box. It gives the reply of a paid order, which is empty where only
 * the look-up has confirmed it; else the person has been told.
 */
export async function payWithoutPin<Payload>(sn: string, pay: (order: { sn: string }) => Promise<Answer<Payload>>) {
  const { verdict, paid } = await attempt(sn, async () => {
    const answer = await withLoading('加载中', quietly(pay({ sn })))
    const is = !answer ? 'unclear' : isOk(answer) ? 'accepted' : hasRefusalCode(answer) ? 'refused' : 'unclear'
    return { is, answer } as const
  })
  const { is, answer } = verdict
  if (paid) return is === 'accepted' ? answer! : ({} as Answer<Payload>)
  if (is === 'refused') succeeded(answer!)
  else if (paid === false && answer?.code !== undefined) void toast(reasonOf(answer))
  else void modal({ title: '支付结果未确认', text: IF_CHARGED, cancel: false })
}
