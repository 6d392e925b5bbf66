import { shallowReactive } from 'vue'
import { quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { emitter, type Off, PlatformError } from '@/platform/basics'
import { type Fields, type GroupChange, type GroupProfile, type Im, ImCode, type RoomEvent } from '@/platform/im/types'
import { settings } from '@/platform/settings'
import { Observable } from './observable'
import { decode, decodeInvite, type LiveRoomMessage, type MessageKind, type Outgoing, type Person } from './protocol'
import { type Clock, Timers } from './timers'

/** The two kinds of room, as most requests name them. */
export const PUSHED = 1
export const INTERACTIVE = 2

/** The show that a room carries, as the server knows it. */
export interface Broadcast {
  kind: typeof PUSHED | typeof INTERACTIVE
  /** 0 until the entry or the begin has been answered. */
  recordId: Numeric
  appointmentId?: Numeric
  flowNumber?: string
}

/** In milliseconds from a viewer's join, or from an anchor's going on air. */
export interface Timetable {
  /** The first look at who is there. */
  firstLook: number
  pollFrom: number
  pollEvery: number
  ready: number
}

export interface GroupRules {
  timetable: Timetable
  /** These wait until the group is `ready`. */
  gated: readonly MessageKind[] | 'all'
  /** Everything waits until `listen`. */
  deafAtFirst?: boolean
  /** An anchor's page doesn't go on in a group that belongs to somebody else. */
  ownOnly?: boolean
  /** What means nothing to this page. */
  ignores?: readonly MessageKind[]
  /** While away, the member is out of the group. */
  quitsWhenAway?: boolean
}

export interface GroupSetting {
  id: Numeric
  im: Im
  clock: Clock
  rules: GroupRules
  broadcast: Omit<Broadcast, 'recordId'>
  /** The owner's id until the profile has been read. It gives nobody's messages the weight of the owner's. */
  expectedOwner?: Numeric
  /** Sees to it that `im` is logged in. */
  login?: () => Promise<unknown>
}

interface Moments {
  /** A viewer's page is back: what it showed is stale. */
  returning: []
  /** A viewer has joined, or an anchor is on air. */
  joined: [profile: GroupProfile]
  firstLook: []
  poll: []
  away: []
  /** The line was gone for a moment, and whatever was said meanwhile. */
  reconnected: []
  signedInElsewhere: []
  /** The service knows the room no longer. */
  gone: []
  /** Any answer of the server's about the room may bring more than was asked for. */
  answered: [answer: object]
  over: []
}

/** Changes of the group itself, which a page that is out of sight doesn't hear. */
const ABOUT_THE_GROUP: MessageKind[] = ['entered', 'left', 'fields', 'dismissed']

/** A member's stay in a room's group, from creating or joining it to leaving it. */
export class RoomGroup extends Observable {
  readonly id: string
  readonly clock: Clock
  readonly broadcast: Broadcast
  state: 'outside' | 'joining' | 'inside' | 'away' | 'left' = 'outside'
  /** The gate for room-wide notices is open. */
  ready = false
  online = 0
  profile?: GroupProfile = undefined

  private im: Im
  private rules: GroupRules
  private listening: boolean
  private timers: Timers
  private stopHearing: Off[]
  private moments = emitter<Moments>()
  private messages = emitter<Record<MessageKind, [LiveRoomMessage]>>()
  /** Counts the joins: the answer to an earlier one is dropped. */
  private turn = 0
  private isMember = false
  /** What came before the page could use it, in its order. */
  private early: RoomEvent[] = []

  constructor(private setting: GroupSetting) {
    super()
    const { id, im, clock, rules, broadcast } = setting
    this.id = String(id)
    this.im = im
    this.clock = clock
    this.rules = rules
    this.broadcast = shallowReactive({ recordId: 0, ...broadcast })
    this.listening = !rules.deafAtFirst
    this.timers = new Timers(clock)
    this.stopHearing = [
      im.groups.watch(this.id, event => this.receive(event)),
      im.on('ready', () => this.isPresent && this.moments.emit('reconnected')),
      // Nobody keeps an invitation until the page listens: it is for an anchor who is on air now.
      im.on('received', batch => batch.forEach(message => this.listening && this.deliver(decodeInvite(message)))),
    ]
  }

  /** Known before messaging has logged in. */
  get myId() {
    return this.im.userId || String(currentMember()?.id ?? '')
  }

  get ownerId() {
    return this.profile?.ownerID ?? String(this.setting.expectedOwner ?? '')
  }

  get isOver() {
    return this.state === 'left'
  }

  get isPresent() {
    return this.state === 'inside' && this.isMember
  }

  when<Moment extends keyof Moments>(moment: Moment, fn: (...args: Moments[Moment]) => unknown) {
    return this.moments.on(moment, fn)
  }

  hear<Kind extends MessageKind>(kind: Kind, fn: (message: LiveRoomMessage<Kind>) => unknown) {
    return this.messages.on(kind, message => fn(message as LiveRoomMessage<Kind>))
  }

  heed(answer: object | undefined) {
    if (answer && !this.isOver) this.moments.emit('answered', answer)
  }

  listen() {
    this.listening = true
    this.catchUp()
  }

  openGate() {
    this.ready = this.state === 'inside'
    this.catchUp()
  }

  /** A viewer carries on whatever comes of it: a join that failed is tried again with each poll. */
  async join() {
    if (this.isOver) return
    if (this.state === 'away') this.moments.emit('returning')
    this.state = 'joining'
    const turn = ++this.turn
    await this.becomeMember()
    if (turn === this.turn) this.settleIn()
  }

  /** The anchor's way in. It tells whether the group was there before, and rejects with words for the person. */
  async create(name: string, more: Partial<Pick<GroupChange, 'avatar' | 'fields'>> = {}) {
    await this.setting.login?.()
    let existed = false
    try {
      this.profile = await this.im.groups.create({ groupID: this.id, name, live: true, ...more })
    } catch (error) {
      const { code } = error as PlatformError
      if (code !== ImCode.groupIdYours && (code !== ImCode.groupIdTaken || this.rules.ownOnly)) throw error
      existed = true
      await this.im.groups.join(this.id)
      this.profile = await this.im.groups.profile(this.id)
    }
    this.admitted()
    return { existed, profile: this.profile }
  }

  /** The anchor goes on air under this profile. Rejects when it can't be written. */
  async open(change: GroupChange) {
    await this.im.groups.update(this.id, change)
    const profile = await this.im.groups.profile(this.id)
    if (this.isOver) return
    this.profile = profile
    if (this.state !== 'inside') this.moveIn(profile)
  }

  /** From here on the anchor is in the room and hears it. `open` sees to that at the latest. */
  moveIn(profile: GroupProfile) {
    if (this.isOver) return
    this.settleIn()
    this.moments.emit('joined', profile)
    this.listen()
  }

  /** A viewer's page is out of sight until the next `join`; an anchor is off the air until the next `open`. */
  stepOut() {
    if (this.state !== 'joining' && this.state !== 'inside') return
    this.pause('away')
    if (this.rules.quitsWhenAway) this.quit()
    this.moments.emit('away')
  }

  /** Once, however often it is asked for. With `dismiss` the group ends for everybody. */
  leave({ dismiss = false } = {}) {
    if (this.isOver) return
    this.pause('left')
    this.timers.end()
    this.stopHearing.forEach(off => off())
    if (dismiss) void quietly(this.im.groups.dismiss(this.id))
    else this.quit()
    this.moments.emit('over')
  }

  /** Gives the line's id. Rejects when it hasn't gone out. */
  async say(text: string) {
    return (await this.im.send(this.im.text({ type: 'GROUP', id: this.id }, text))).ID
  }

  /** To the room, or to one member alone. Nobody waits for it: a lost signal is made up for by the timers of its sender. */
  tell({ data, high, extension }: Outgoing, to?: Pick<Person, 'userId'>) {
    const target = to ? ({ type: 'C2C', id: to.userId } as const) : ({ type: 'GROUP', id: this.id } as const)
    void quietly(this.im.send(this.im.custom(target, { data, extension }, { high, fleeting: true })))
  }

  write(fields: Fields) {
    void quietly(this.im.groups.update(this.id, { fields }))
  }

  /** Whether the group exists, also for somebody who isn't in it. Without a connection it counts as existing. */
  async exists() {
    try {
      await this.setting.login?.()
      await this.im.groups.profile(this.id)
      return true
    } catch (error) {
      const { code } = error as PlatformError
      return code !== ImCode.noSuchGroup && code !== ImCode.roomGone
    }
  }

  /** Asks for the members only to notice a room that is gone: the way in which this request fails tells it. */
  checkMembers() {
    return this.ask(() => this.im.groups.members(this.id))
  }

  private async becomeMember() {
    const { turn } = this
    await this.setting.login?.()
    if (turn !== this.turn || !(await quietly(this.im.groups.join(this.id)))) return
    this.admitted()
    const profile = await quietly(this.im.groups.profile(this.id))
    if (!profile || turn !== this.turn) return
    this.profile = profile
    this.moments.emit('joined', profile)
  }

  /** The page may have gone while the service was asked. */
  private admitted() {
    this.isMember = true
    if (this.isOver || (this.state === 'away' && this.rules.quitsWhenAway)) this.quit()
  }

  /** The owner stays: their show may be running on another page. */
  private quit() {
    if (this.isMember && this.profile?.ownerID !== this.myId) void quietly(this.im.groups.quit(this.id))
    this.isMember = false
  }

  private settleIn() {
    const { firstLook, pollFrom, pollEvery, ready } = this.rules.timetable
    this.state = 'inside'
    this.timers.later('first look', firstLook, () => {
      void this.count()
      this.moments.emit('firstLook')
    })
    this.timers.later('poll', pollFrom, () => this.timers.every('poll', pollEvery, () => this.poll()))
    this.timers.later('gate', ready, () => this.openGate())
    this.catchUp()
  }

  private pause(state: 'away' | 'left') {
    this.state = state
    this.ready = false
    this.turn++
    this.timers.stopAll()
  }

  private poll() {
    this.moments.emit('poll')
    return this.isMember ? this.count() : this.becomeMember()
  }

  private async count() {
    this.online = (await this.ask(() => this.im.groups.onlineCount(this.id))) ?? this.online
  }

  private async ask<T>(question: () => Promise<T>) {
    try {
      return await question()
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      if (this.isOver) return
      // Who never got in has no login that another device could have taken.
      if (error.code === ImCode.loginInvalid && this.isMember) this.moments.emit('signedInElsewhere')
      if (error.code === ImCode.roomGone) this.moments.emit('gone')
    }
  }

  private receive(event: RoomEvent) {
    const message = decode(event, { systemAccount: settings.SYSTEM_ACCOUNT, ownerId: this.profile?.ownerID })
    // Until the profile has been read, nobody knows whose word counts.
    const isUnjudged = this.state === 'joining' && !this.profile
    const isEarly = !this.listening || (this.state !== 'away' && message && this.isGated(message))
    if (isUnjudged || isEarly) this.early.push(event)
    else this.deliver(message)
  }

  private catchUp() {
    for (const event of this.early.splice(0)) this.receive(event)
  }

  private isGated({ kind }: LiveRoomMessage) {
    const { gated } = this.rules
    return !this.ready && (gated === 'all' || gated.includes(kind))
  }

  private deliver(message: LiveRoomMessage | undefined) {
    if (!message || this.isOver || this.rules.ignores?.includes(message.kind) || this.isGated(message)) return
    if (this.state === 'away' && ABOUT_THE_GROUP.includes(message.kind)) return
    this.messages.emit(message.kind, message)
  }
}
