import { shallowReactive } from 'vue'
import { succeeded } from '@/core/answers'
import { type Numeric, type Outcome, UNREADABLE } from '@/core/endpoints'
import { inCny } from '@/core/money'
import { currentMember } from '@/core/session'
import { storeCouponChoice } from '@/features/money/coupons/choice'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { agrees, hideKeyboard, toast, withLoading } from '@/platform/feedback'
import { ORDER_PAY } from './api'
import { isPaid, mayOrder } from './doubts'

const KEPT = '订单已保留\n可在“我的订单”中继续支付'

/** The mode of an opening that goes straight to the PIN. */
export const BALANCE_ONLY = 2

interface Terms {
  /** The path that pays the order; by default that of a course. */
  payapi?: string
  /** The codes besides 1 with which that path says "paid". */
  paidCodes?: Numeric[]
  /** The payment app failed or was left. After a refusal the box stays open, and the host hears nothing. */
  failed?(): unknown
}

/** What is due, as a server has named it: the amount never comes from a route. */
interface Due {
  sn: Numeric | null | undefined
  fen: Numeric | null | undefined
  mode?: number
}

/** The body of the pay reply; there is none where a look-up or a bank confirmed the payment. */
export type Reply = Record<string, unknown> | undefined

export interface Purchase<Answer> extends Terms {
  order(): Promise<Answer>
  /** In place of `succeeded`, for an order request with codes of its own. False: the host has dealt with it. */
  accepts?(answer: Answer): boolean
  toPay(answer: Answer): Due
  paid(bought: { sn: Numeric; answer: Answer; reply: Reply }): unknown
  loading?: string
}

interface PlacedOrder extends Terms, Due {
  paid(reply: Reply): unknown
}

/** Whether the order stands in the order lists. Only the ends of the paths are compared: those of live rooms begin otherwise. */
const isListed = ({ payapi = ORDER_PAY.course }: Terms) => Object.values(ORDER_PAY).some(path => payapi.endsWith(path))

export type OrderToPay = PlacedOrder & { sn: Numeric; fen: number }

/** What money is doing. Whatever it is, nothing else starts until it is "idle" again. */
type Stage = 'idle' | 'ordering' | 'paying from balance' | 'paying in app' | 'topping up'

/** The whole road from an order request to its outcome. The host places `<PayTypeBox :payment />` or `PayTypeNew`. */
export function usePayment() {
  const state = shallowReactive({ order: undefined as OrderToPay | undefined, shown: false, stage: 'idle' as Stage })

  /** The ending of an order that was paid during a stage. It waits for the stage's end, as it may start the next purchase. */
  let ending: (() => unknown) | undefined
  let buyer: Numeric | undefined

  async function during(stage: Stage, work: () => Promise<unknown>) {
    if (state.stage !== 'idle') return
    state.stage = stage
    try {
      await work()
    } finally {
      state.stage = 'idle'
    }
    const due = ending
    ending = undefined
    await due?.()
  }

  const close = () => void (state.shown = false)

  /** The person has closed the box. What is being paid goes on. */
  function leave() {
    close()
    if (state.stage === 'idle' && state.order && isListed(state.order)) void toast(KEPT, { ms: 2500 })
  }

  /** The order is paid: if it is the one held here, its ending runs, once, and never for the next member. */
  function conclude(sn: Numeric, reply?: Reply) {
    const { order } = state
    if (!order || !same(order.sn, sn) || buyer !== currentMember()?.id) return
    close()
    state.order = undefined
    if (state.stage === 'idle') return order.paid(reply)
    ending = () => order.paid(reply)
  }

  async function open({ sn, fen, ...terms }: PlacedOrder) {
    const amount = Math.round(Number.parseFloat(String(fen)))
    if (!sn || !(amount >= 0)) return void toast(UNREADABLE)
    hideKeyboard()
    buyer = currentMember()?.id
    state.order = { ...terms, sn, fen: amount }
    // What costs nothing may be settled with its order.
    if (amount || !(await isPaid(sn, '加载中'))) return void (state.shown = true)
    void toast('下单成功', { icon: 'success' })
    conclude(sn)
  }

  const unlessInDoubt = (work: () => unknown) => during('ordering', async () => (await mayOrder(conclude)) && work())

  /** The price in fen that the buyer has just read, and what shows it again. */
  let quoted: { fen?: number; showAgain?: () => void } = {}

  /** A seller may have raised it meanwhile: nobody types a PIN for a price that they haven't agreed to. */
  async function acceptsPrice({ fen }: Due, read = Infinity) {
    if (!(Number(fen) > read)) return true
    events.emit('own_records_stale')
    return agrees({ title: '价格有变动', text: `本单现在应付 ${inCny(fen)}，要继续支付吗？`, ok: '继续支付' })
  }

  function buy<Answer extends Outcome>({ order, accepts = succeeded, toPay, paid, loading, ...terms }: Purchase<Answer>) {
    const { fen: read, showAgain } = quoted
    quoted = {}
    return unlessInDoubt(async () => {
      const answer = await withLoading(loading ?? '加载中', order()).catch((error: unknown) => {
        // What is free is settled with its order, also where the reply was lost.
        events.emit('own_records_stale')
        showAgain?.()
        throw error
      })
      if (!accepts(answer)) return events.emit('own_records_stale')
      const due = toPay(answer)
      // The order has taken the coupon that was chosen for it.
      storeCouponChoice(0, 0)
      if (await acceptsPrice(due, read)) return open({ ...terms, ...due, paid: reply => paid({ sn: due.sn!, answer, reply }) })
    })
  }

  /** For an order that exists already. */
  const pay = (order: PlacedOrder) => unlessInDoubt(() => open(order))

  return Object.assign(state, {
    quote: (fen?: number, showAgain?: () => void) => void (quoted = { fen, showAgain }),
    buy,
    pay,
    close,
    leave,
    during,
    conclude,
  })
}

export type Payment = ReturnType<typeof usePayment>
