import { quietly, saysLoggedOut, SILENT, signInAgain, succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { NO_CONNECTION } from '@/core/loading'
import { refreshMember } from '@/core/memberRecord'
import { oneAtATime } from '@/core/taps'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { leadToRecharge } from '@/features/money/payment/payCall'
import { hasPin, offerToSetPin, pinFor } from '@/features/money/payment/pin'
import { same } from '@/platform/basics'
import { hideKeyboard, toast } from '@/platform/feedback'
import { NO_PIN, redeemTicket } from './api'
import type { Admission, EntryRoad, Verdict, Visit } from './roads'

interface Events {
  /** The server has answered an entry, whatever its verdict. */
  answered: [admission: Admission]
  granted: []
  waiting: []
  /** The viewer has been told, and is to leave. */
  turnedAway: [verdict: 'refused' | 'over']
}

const REFUSAL_SHOWN = 600

const tellFault = (reason: string) => toast(`错误：${reason}`, { at: 'top' })

/** A viewer's way into a room: the server alone judges the password and the payment. */
export class Entry extends RoomPart<Events> {
  /** `waiting`: the live has yet to begin. `pay`: the price is asked. `pin`: it has been ordered. */
  state: Verdict | 'entering' | 'pin' = 'entering'
  /** Why there is no way in, for now. */
  failure = ''
  /** In coins. */
  price: Numeric = 0
  ticketId: Numeric = 0
  roomtype: Numeric = 0
  topic = ''
  /** Of the viewing that is being paid. */
  orderNumber = ''
  private visitorId: Numeric = 0
  private exitDue = true

  constructor(
    group: RoomGroup,
    private road: EntryRoad,
  ) {
    super(group)
    // `returning` counts too: without messaging nobody joins, and the next exit is to be reported all the same.
    for (const moment of ['returning', 'joined'] as const) group.when(moment, () => (this.exitDue = true))
  }

  /** Also whoever waits for the live to begin. */
  get isLetIn() {
    return this.state === 'granted' || this.state === 'waiting'
  }

  get owes() {
    return this.state === 'pay' || this.state === 'pin'
  }

  get isAtDoor() {
    return this.owes || this.state === 'password'
  }

  /** Asks the server to let the viewer in. Its verdict, if one comes, replaces the last one. */
  enter = oneAtATime(async (password: string = '') => {
    if (this.state === 'failed') this.state = 'entering'
    const admission = await quietly(this.road.enter(this.visit, password))
    if (this.group.isOver) return
    if (!admission) return this.fail(NO_CONNECTION)
    const { verdict, reason, answer } = admission
    if (verdict === 'failed') return this.fail(reason)
    if (password && verdict === 'password') return void toast('观看密码错误')
    if (password) hideKeyboard()
    if (saysLoggedOut(answer)) signInAgain(answer)

    const { terms } = this
    this.keep(admission)
    // Whoever has ordered goes on typing their PIN.
    const isOrdered = this.state === 'pin' && verdict === 'pay' && terms === this.terms
    Object.assign(this, { state: isOrdered ? 'pin' : verdict, failure: reason })
    if (verdict === 'granted' || verdict === 'waiting') this.emit(verdict)
    if (verdict === 'refused') {
      void toast(reason)
      this.timers.later('refusal', REFUSAL_SHOWN, () => this.emit('turnedAway', verdict))
    }
    if (verdict === 'over') {
      void tellFault(reason)
      this.emit('turnedAway', verdict)
    }
    return verdict
  })

  /** Enters again for a viewer who has lost the picture. Where no answer comes, another try is offered. */
  comeBack() {
    if (this.isLetIn) this.state = 'entering'
    void this.enter()
  }

  order = oneAtATime(async () => {
    if (this.state !== 'pay' || !(await hasPin())) return
    const { price } = this
    const answer = await this.road.order(this.visit)
    // The show may be over: outside the room, only a new entry tells the viewer that.
    if (!succeeded(answer, { refused: tellFault })) return void this.enter()
    const sn = answer.GroupInfo?.sn
    if (!sn) return void tellFault(UNREADABLE)
    this.orderNumber = sn
    // It is ordered at today's price. The viewer has read that of an earlier show, where the anchor has begun anew.
    if ((await this.enter()) !== 'pay') return
    if (same(this.price, price)) this.state = 'pin'
    else void toast('价格已更新，请再次确认')
  })

  /** Back to the price. */
  callOff() {
    if (this.state === 'pin') this.state = 'pay'
  }

  pay = oneAtATime(async (pin: string) => {
    if (this.state !== 'pin') return
    const { pay } = this.road
    const answer = await pay({ sn: this.orderNumber, pay_password: pinFor(pay, pin) })
    if (same(answer.ErrorCode, NO_PIN)) return void offerToSetPin()
    leadToRecharge(answer, (ms, open) => this.timers.later('recharge', ms, open))
    if (!succeeded(answer)) return
    void toast('支付成功')
    void quietly(refreshMember(SILENT))
    hideKeyboard()
    // The room may have begun a lucky bag while they paid.
    this.state = 'entering'
    await this.enter()
  })

  useTicket = oneAtATime(async () => {
    const answer = await redeemTicket({ ticket_id: this.ticketId, GroupId: this.group.id })
    if (succeeded(answer)) await this.enter()
  })

  /** Once for each time that the viewer has been there. */
  reportExit() {
    if (this.exitDue) void quietly(this.road.exit(this.visit))
    this.exitDue = false
  }

  private get visit(): Visit {
    const { recordId, appointmentId } = this.group.broadcast
    return { roomId: this.group.id, recordId, visitorId: this.visitorId, appointmentId }
  }

  /** What an order is for: the show and its price. */
  private get terms() {
    return `${this.group.broadcast.recordId} ${this.price}`
  }

  /** A prompt, or a picture that runs, stays for the next try. */
  private fail(reason: string) {
    void tellFault(reason)
    this.failure = reason
    if (this.state === 'entering' || this.state === 'waiting') this.state = 'failed'
  }

  private keep(admission: Admission) {
    const { broadcast } = this.group
    broadcast.recordId = admission.recordId ?? broadcast.recordId
    this.visitorId = admission.visitorId ?? this.visitorId
    this.roomtype = admission.roomtype ?? this.roomtype
    this.price = admission.price ?? this.price
    this.ticketId = Number(admission.ticketId) || this.ticketId
    this.topic = admission.topic || this.topic
    this.emit('answered', admission)
  }
}
