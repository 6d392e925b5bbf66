/** The kinds of room let a viewer in over different endpoints, with different codes. */
import { isOk, listOf, reasonOf, saysLoggedOut } from '@/core/answers'
import type { Answer, Numeric, Outcome } from '@/core/endpoints'
import type { LiveCouponCard, LuckyBag } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'
import { hasToken } from '@/platform/storage'
import {
  BrowserLiveState,
  browserLiveState,
  enterInteractiveRoom,
  enterPushedRoom,
  InteractiveEntryCode,
  leaveInteractiveRoom,
  leavePushedRoom,
  LiveEntryCode,
  orderInteractiveViewing,
  orderPushedViewing,
  payInteractiveViewing,
  payPushedViewing,
  type RoomOffers,
  SHOW_CLOSED,
} from './api'

/** `waiting`: the live has yet to begin. `ticket`: it is sold on its own page, and not at the door. */
export type Verdict = 'granted' | 'waiting' | 'password' | 'pay' | 'ticket' | 'refused' | 'over' | 'signIn' | 'failed'

/** An entry's answer, whichever road it came by. What it leaves out stays as it was. */
export interface Admission {
  answer: Outcome
  /** A pushed room's own code for its verdict. */
  code?: Numeric
  verdict: Verdict
  reason: string
  recordId?: Numeric
  visitorId?: Numeric
  certification?: Numeric
  roomtype?: Numeric
  price?: Numeric
  ticketId?: Numeric
  topic?: string
  courseware?: string[]
  coupons?: LiveCouponCard[]
  luckyBag?: LuckyBag
}

export interface Visit {
  roomId: string
  recordId: Numeric
  visitorId: Numeric
  appointmentId?: Numeric
}

export interface EntryRoad {
  enter(visit: Visit, cipher: string): Promise<Admission>
  order(visit: Visit): ReturnType<typeof orderPushedViewing>
  pay: typeof payPushedViewing
  exit(visit: Visit): Promise<unknown>
}

type Verdicts = Partial<Record<string, Verdict>>

const offersIn = ({ coupon, luckybag }: Answer<RoomOffers>) => ({
  coupons: coupon === undefined ? undefined : listOf(coupon),
  luckyBag: luckybag,
})

export const PUSHED_CODES: Verdicts = {
  [LiveEntryCode.pay]: 'pay',
  [LiveEntryCode.password]: 'password',
  [LiveEntryCode.refused]: 'refused',
  [LiveEntryCode.signIn]: 'signIn',
}

const FOR_MEMBERS: Verdict[] = ['password', 'pay']

/**
 * An `ErrorCode` that `codes` doesn't name lets the viewer in; an answer without one doesn't. Without a login nobody pays or
 * gives a password, and only `visitors` may watch.
 */
export const pushedRoad = (codes = PUSHED_CODES, { visitors = false } = {}): EntryRoad => ({
  async enter({ roomId: GroupId }, cipher) {
    const answer = await enterPushedRoom({ GroupId, cipher })
    const { ErrorCode, GroupInfo: room, imagelist } = answer
    const unjudged = saysLoggedOut(answer) ? 'signIn' : 'failed'
    const judged = ErrorCode == null ? unjudged : (codes[ErrorCode] ?? 'granted')
    const isForMembers = FOR_MEMBERS.includes(judged) || (judged === 'granted' && !visitors)
    return {
      answer,
      code: ErrorCode,
      verdict: isForMembers && !hasToken() ? 'signIn' : judged,
      reason: answer.ErrorInfo || reasonOf(answer),
      recordId: room?.record_id,
      visitorId: room?.visitor_id,
      certification: room?.certification,
      roomtype: room?.roomtype,
      price: room?.roomprice,
      topic: room?.room?.roomnotice1,
      ticketId: answer.ticket_id,
      courseware: imagelist === undefined ? undefined : listOf(imagelist),
      ...offersIn(answer),
    }
  },
  order: ({ recordId }) => orderPushedViewing({ record_id: recordId }),
  pay: payPushedViewing,
  exit: ({ roomId, visitorId }) => leavePushedRoom({ roomnumber: roomId, visitor_id: visitorId }),
})

const INTERACTIVE_CODES: Verdicts = {
  [InteractiveEntryCode.granted]: 'granted',
  [InteractiveEntryCode.pay]: 'pay',
  [InteractiveEntryCode.password]: 'password',
  [InteractiveEntryCode.refused]: 'refused',
}

export const interactiveRoad: EntryRoad = {
  async enter({ roomId: groupid }, cipher) {
    const answer = await enterInteractiveRoom({ groupid, cipher })
    const otherwise = saysLoggedOut(answer) ? 'signIn' : answer.msg === SHOW_CLOSED ? 'over' : 'failed'
    return {
      answer,
      verdict: INTERACTIVE_CODES[answer.code ?? ''] ?? otherwise,
      reason: reasonOf(answer),
      recordId: answer.record_id,
      certification: answer.certification,
      price: answer.price,
      ...offersIn(answer),
    }
  },
  order: ({ roomId }) => orderInteractiveViewing({ groupid: roomId }),
  pay: payInteractiveViewing,
  exit: ({ roomId }) => leaveInteractiveRoom({ groupid: roomId }),
}

/** Into a room that is anchored from a browser. Its password and its price are dealt with before: here they are refusals. */
export const browserRoad: EntryRoad = {
  ...interactiveRoad,
  async enter({ roomId, appointmentId }, cipher) {
    const [state, answer] = await Promise.all([
      browserLiveState({ type: 2, group_id: roomId }),
      enterInteractiveRoom({ groupid: 0, cipher, appointment_id: appointmentId }),
    ])
    const verdictOf = (): Verdict => {
      if (saysLoggedOut(answer)) return 'signIn'
      if (same(answer.code, InteractiveEntryCode.pay)) return 'ticket'
      if (!isOk(state) || !isOk(answer)) return 'failed'
      if (same(state.data, BrowserLiveState.onAir)) return 'granted'
      return same(state.data, BrowserLiveState.waiting) ? 'waiting' : 'over'
    }
    const verdict = verdictOf()
    return {
      answer,
      verdict,
      reason: verdict === 'over' ? SHOW_CLOSED : reasonOf(isOk(state) ? answer : state),
      recordId: answer.record_id,
      certification: answer.certification,
      ...offersIn(answer),
    }
  },
  exit: ({ roomId, appointmentId }) => leaveInteractiveRoom({ groupid: roomId, appointment_id: appointmentId }),
}
