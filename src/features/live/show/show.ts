import { listOf, quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { PUSHED, type RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { MORNING_MEETINGS } from '@/features/live/meetings/api'
import { LiveSource } from '@/features/live/roomNews/api'
import { roomIdOf, runningShow } from '@/features/live/roomNews/shows'
import type { Audience } from '@/features/live/talk/audience'
import type { Likes } from '@/features/live/talk/likes'
import { PlatformError, same } from '@/platform/basics'
import { report } from '@/platform/faults'
import { agrees, modal, toast, withLoading } from '@/platform/feedback'
import { type Fields, ImCode } from '@/platform/im/types'
import { momentIn, serverNow } from '@/platform/serverClock'
import { appointmentsToBegin, type LiveAppointment } from './api'
import type { Begun, Schedule, ShowFacts, ShowRoad, ShowSettings } from './roads'

export interface ShowRules {
  road: ShowRoad
  /** From going on air to the begin request. */
  beginAfter: number
  /** The group's fields that a show starts with. */
  fields?: Fields
  /** Nothing goes out before the server has begun the show, and the room is left only once the server has ended it. */
  asksFirst?: boolean
  /** A new show has no introduction before its anchor writes one. */
  introducedByHand?: boolean
}

/** What carries the show's sound and picture. */
export interface Transmitter {
  /** Camera and microphone are on; else the anchor has been told. */
  isReady(): Promise<boolean>
  /** Goes into the room unseen and unheard, for a show that begins only once the server agrees. */
  enter?(): Promise<unknown>
  /** Rejects with words for the person. */
  send(): Promise<unknown>
  /** The own picture stays. */
  stopSending(): void
}

export interface ShowSetup extends Partial<Omit<ShowSettings, 'roomtype' | 'roomtypegroup'>> {
  /** Only where the anchor has chosen a kind of show. */
  roomtype?: Numeric
  roomtypegroup?: Numeric
  /** Which of the announced lives it is, where the anchor has said so before. */
  announced?: Numeric
  running?: Running
}

/** A show runs already, without this page. */
export interface Running {
  /** When the server ends it, in ms; 0 while another page sends it. Unknown until the server is heard. */
  until?: number
}

interface Events {
  starting: []
  sendingFailed: []
  /** The server knows of the show. */
  begun: [begun: Begun]
}

/** The anchor's answer where a show is none of those that are announced. */
const NONE_OF_THEM = { appointment_title: '都不是' }
type Choice = LiveAppointment | typeof NONE_OF_THEM

const HOUR = 3_600_000
const isDue = ({ timing_his = '' }: LiveAppointment) => Math.abs(momentIn(timing_his) - serverNow()) < HOUR

/** Whoever waits for an announced live is called when it begins: long before its hour, or after it, the anchor is asked. */
export const mayBegin = async (live: LiveAppointment) =>
  isDue(live) || agrees(`“${live.appointment_title}”定于${live.timing_his}开播。确定现在开始吗？`)

const NOTIFICATION = '公告公告公告公告公告'
const COUNTS_WRITTEN_EVERY = 3500
const AUDIENCE_READ_AFTER = 100
const BETWEEN_TRIES = 2000

const tellOnTop = (text: string) => void toast(text, { at: 'top' })

/** An anchor's road from the set-up to a running show, and to its end. */
export class Show extends RoomPart<Events> implements ShowSettings {
  state: 'setup' | 'starting' | 'live' | 'ending' | 'over' = 'setup'
  title = ''
  /** The anchor has typed a title: it also replaces that of an announced live. */
  hasOwnTitle = false
  cover = ''
  introduction = ''
  topic = ''
  price = ''
  password = ''
  identity = ''
  time = ''
  roomtype: Numeric = 0
  roomtypegroup: Numeric = 0
  announced?: Numeric = undefined
  /** A kind of show was chosen beforehand. */
  readonly ofKind: boolean
  running?: Running = undefined
  /** What the anchor chooses from at the start: which of the announced lives this show is. */
  choices: Choice[] = []

  constructor(
    group: RoomGroup,
    private rules: ShowRules,
    private parts: { transmitter: Transmitter; likes: Likes; audience: Audience },
    setup: ShowSetup = {},
  ) {
    super(group)
    Object.assign(this, Object.fromEntries(Object.entries(setup).filter(([, value]) => value != null)))
    this.ofKind = !!setup.roomtype
    group.when('poll', () => quietly(Promise.resolve(rules.road.report?.(this.facts))))
  }

  /** Creates the room's group, unless it is there. A failure is made up for at the start. */
  async prepare() {
    const { introduction } = this
    const created = await quietly(this.group.create(this.title))
    if (this.rules.introducedByHand && this.introduction === introduction) this.introduction = ''
    await this.findRunning()
    if (!created || this.state !== 'setup' || this.running) return
    const answer = this.announced && (await quietly(this.askAnnounced()))
    const [live] = answer ? this.announcedIn(answer) : []
    if (!live || this.state !== 'setup') return
    this.adopt(live)
    if (Number(live.price) && !this.password) this.price ||= String(live.price)
  }

  private askAnnounced() {
    const { roomtype, roomtypegroup, announced: appointment_id, group } = this
    const { id: roomnumber, broadcast } = group
    return appointmentsToBegin({ livetype: broadcast.kind, roomnumber, roomtype, roomtypegroup, appointment_id })
  }

  /** The announced lives that this show may be: only one where the anchor has named it before. */
  private announcedIn({ data }: Awaited<ReturnType<typeof appointmentsToBegin>>) {
    return listOf(data).filter(({ appointment_id }) => !this.announced || same(appointment_id, this.announced))
  }

  private async readRunning() {
    const { id, myId, broadcast } = this.group
    const live = await runningShow(myId)
    if (this.state !== 'setup' || this.group.isOver) return
    const isThis = live && same(roomIdOf(live), id) && same(live.type, LiveSource.pushed) === (broadcast.kind === PUSHED)
    // It stays until it is read: whoever wants to go on must not begin a free show by mistake.
    if (this.running && !isThis) void modal({ text: '直播已结束。再次开播是新的一场，请重新设置。', cancel: false })
    // Its texts stand in the group, which a page that has just opened may not have read yet.
    if (isThis && !this.group.profile) await quietly(this.group.create(this.title))
    this.running = isThis ? { until: live.waits === undefined ? 0 : serverNow() + Number(live.waits) * 1000 } : undefined
    const { profile } = this.group
    if (!isThis || !profile) return
    // A running show keeps its texts. Without one, the group may still have the texts of the last show.
    const { name: title, avatar, introduction } = profile
    Object.assign(this, { title, cover: avatar || this.cover, introduction })
  }

  /** Looks for a running show after a reload or a lost connection, and tries again until the server answers. */
  async findRunning() {
    try {
      await this.readRunning()
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      this.timers.later('running', BETWEEN_TRIES, () => this.findRunning())
    }
  }

  /** Goes on with what runs at this moment. True also where it is over by now, which the anchor is told. */
  async goOn() {
    const shown = this.running
    await withLoading('请稍后', this.readRunning())
    const { running } = this
    if (running) await this.goLive()
    return !!(running ?? shown)
  }

  /** The only announced live is taken at its hour; else the anchor says which one this is, if any. */
  start = oneAtATime(async () => {
    if (this.state !== 'setup' || (await this.goOn())) return
    const answer = await withLoading('请稍后', this.askAnnounced())
    if (!succeeded(answer)) return
    const [first, ...more] = this.announcedIn(answer)
    if (this.announced) return this.startAnnounced(first)
    if (!first) return this.startWith()
    // The first of the choices is preselected.
    if (!isDue(first)) return void (this.choices = [NONE_OF_THEM, first, ...more])
    if (more.length) return void (this.choices = [first, ...more, NONE_OF_THEM])
    await this.startWith(first)
  })

  private async startAnnounced(live: LiveAppointment | undefined) {
    if (!live) return tellOnTop('该直播已开播或已取消')
    if (await mayBegin(live)) await this.startWith(live)
  }

  async startWith(choice?: Choice) {
    const appointment = choice && 'appointment_id' in choice ? choice : undefined
    this.choices = []
    this.group.broadcast.appointmentId = appointment?.appointment_id ?? 0
    if (appointment) this.adopt(appointment)
    if (!this.cover) return tellOnTop('请上传封面图')
    if (!this.title.trim()) return tellOnTop('请输入直播标题')
    await this.goLive()
  }

  async goLive() {
    if (this.state !== 'setup' || this.group.isOver) return
    this.state = 'starting'
    this.emit('starting')
    const onAir = (await this.parts.transmitter.isReady()) && (await withLoading('加载中', this.getOnAir()))
    if (this.group.isOver) return
    this.state = onAir ? 'live' : 'setup'
    if (onAir) await this.run(onAir.begun)
  }

  async schedule(schedule: Schedule) {
    return !!(await this.rules.road.schedule?.(this.facts, schedule))
  }

  /** Leaves the room at once, or with `asksFirst` when the server has agreed. Settles when the page may go. */
  async end() {
    if (this.state !== 'live') return
    this.state = 'ending'
    if (this.rules.asksFirst) {
      const ended = await withLoading('关闭中', Promise.resolve(this.rules.road.close(this.facts))).catch(report)
      if (ended) this.group.leave()
      if (this.group.isOver) this.state = 'over'
      // Where the connection is lost meanwhile, `interrupted` brings the set-up back.
      else if (this.state === 'ending') this.state = 'live'
      return
    }
    const closing = this.rules.road.close(this.facts)
    this.group.leave({ dismiss: true })
    if (closing) await withLoading('关闭中', closing).catch(report)
    this.state = 'over'
  }

  private get facts(): ShowFacts {
    const { title, cover, introduction, topic, price, password, identity, time, group, parts } = this
    const { roomtype, roomtypegroup } = this
    const settings = { title, cover, introduction, topic, price, password, identity, time, roomtype, roomtypegroup }
    const figures = { likes: parts.likes.count, visits: parts.audience.visits, online: group.online || 1 }
    const { flowNumber = '', appointmentId = 0, recordId } = group.broadcast
    return { ...settings, ...figures, roomId: group.id, flowNumber, appointmentId, recordId }
  }

  private adopt({ appointment_title, roomtype, roomtypegroup, identify, thumb, is_thumb }: LiveAppointment) {
    // Whoever has bought a meeting looks for it by its name.
    const keepsTitle = this.hasOwnTitle && !same(roomtypegroup ?? 0, MORNING_MEETINGS)
    if (!keepsTitle) this.title = appointment_title || this.title
    this.roomtype = roomtype ?? 0
    this.roomtypegroup = roomtypegroup ?? 0
    // An appointment without groups doesn't open a show that the anchor has just restricted.
    this.identity = identify || this.identity
    if (thumb && same(is_thumb, 1)) this.cover = thumb
  }

  /** Gives nothing where the show can't go on air. With `asksFirst`, `begun` is what the server has answered. */
  private async getOnAir(): Promise<{ begun?: Begun } | undefined> {
    const { group, rules, title: name, cover: avatar, introduction } = this
    const { transmitter } = this.parts
    let sending = false
    try {
      await (rules.asksFirst ? transmitter.enter?.() : transmitter.send())
      sending = true
      if (group.isOver) return
      if (!group.profile) await group.create(name)
      await group.open({ name, avatar, introduction, notification: NOTIFICATION, fields: rules.fields })
      if (!rules.asksFirst) return {}
      const begun = await this.begin()
      if (!begun) return void transmitter.stopSending()
      await transmitter.send()
      return { begun }
    } catch (error) {
      transmitter.stopSending()
      if (!(error instanceof PlatformError)) throw error
      if (!group.isOver) tellOnTop(error.code === ImCode.noRight ? '你没有权限' : error.message)
      if (!sending) this.emit('sendingFailed')
    }
  }

  private async run(alreadyBegun?: Begun) {
    const { likes, audience } = this.parts
    tellOnTop('开始直播')
    audience.greet()
    this.timers.every('counts', COUNTS_WRITTEN_EVERY, () =>
      this.group.write({ LiveRoomLikes: String(likes.count), personTime: String(audience.visits) }),
    )
    const begun = alreadyBegun ?? (await this.begin().catch(report))
    if (this.group.isOver) return
    if (!begun) return this.backToSetup()
    this.running = undefined
    this.group.broadcast.recordId = begun.recordId ?? this.group.broadcast.recordId
    // The group knows the counts of a show that its anchor comes back to.
    const kept: Fields = begun.resumed ? (this.group.profile?.fields ?? {}) : {}
    likes.count = Number(begun.likes ?? kept.LiveRoomLikes ?? likes.count) || 0
    audience.countFrom(Number(begun.visits ?? kept.personTime) || 0)
    this.timers.later('audience', AUDIENCE_READ_AFTER, () => audience.refresh())
    this.emit('begun', begun)
  }

  /**
   * Waits until the server has the settings: else a show could be open to all before its password or its price is known.
   * A show that goes on keeps its settings.
   */
  private async begin() {
    const { road, beginAfter } = this.rules
    const prepared = this.running ? true : (road.prepare?.(this.facts) ?? true)
    if (beginAfter) await new Promise<void>(due => this.timers.later('begin', beginAfter, due))
    if ((await prepared) && !this.group.isOver) return road.begin(this.facts)
  }

  /** The anchor's line is lost: the show waits for them a while, and the start resumes it. */
  interrupted() {
    if (this.state !== 'live' && this.state !== 'ending') return
    this.timers.stopAll()
    this.state = 'setup'
    this.running = {}
    void this.findRunning()
  }

  /**
   * For a show that the server hasn't begun, as the anchor has been told: they mustn't speak to a room that nobody can
   * enter. Where only the answer was lost, `findRunning` finds the show.
   */
  private backToSetup() {
    this.timers.stopAll()
    this.group.stepOut()
    this.parts.transmitter.stopSending()
    this.state = 'setup'
    void this.findRunning()
  }
}
