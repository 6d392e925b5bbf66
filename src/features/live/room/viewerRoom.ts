import { watch } from 'vue'
import { quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { BY_APPOINTMENT } from '@/features/kit/liveEntry/liveEntry'
import { NO_SHOW_YET, SHOW_OVER } from '@/features/live/entry/api'
import { Entry } from '@/features/live/entry/entry'
import type { Admission } from '@/features/live/entry/roads'
import type { RoomGroup } from '@/features/live/group/group'
import { reportVisit, type RoomUserCard } from '@/features/live/talk/api'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { pages } from '@/platform/pages'
import type { ViewerHost } from './hosts'
import { LiveRoom } from './room'
import { type RoomAddress, useRoomPage } from './roomPage'

const END = '/pages/live_broadcast/End-of-live/End-of-live'
const NO_SHOW = [SHOW_OVER, NO_SHOW_YET]
const AT_DOOR_EVERY = 6000

/** How a viewer's page is left. */
export interface ViewerExits {
  back(o: { hasEnded: boolean }): unknown
  toEndOfLive(anchor?: RoomUserCard): unknown
}

export class ViewerRoom extends LiveRoom {
  override readonly entry: Entry
  isInFront = true
  /** Settled once the group has said whose room it is, or can't be reached. */
  arrival?: Promise<void> = undefined
  private anchorHasLeft = false

  constructor(
    group: RoomGroup,
    private host: ViewerHost,
    private exits: ViewerExits,
  ) {
    super(group, host)
    const entry = (this.entry = new Entry(group, host.entry))
    entry.on('answered', admission => this.admitted(admission))
    // A member hears each new line. What was said before, perhaps while they paid, comes from the history.
    group.when('joined', () => this.chat.loadHistory())
    entry.on('granted', () => this.joinGroup())
    entry.on('waiting', () => this.joinGroup())
    entry.on('turnedAway', verdict => {
      // A viewer who is in the room may hear of the show's end from the entry first.
      if (group.isPresent && NO_SHOW.includes(entry.failure)) return this.showEnded()
      return verdict === 'over' ? this.leaveEnded() : this.leave()
    })
    // Who stands at the door isn't in the group, and would hear of its end from nobody.
    watch(
      () => entry.isAtDoor,
      stands => {
        if (!stands) return this.timers.stop('door')
        this.timers.every('door', AT_DOOR_EVERY, async () => (await group.exists()) || entry.enter())
      },
    )
    watch(
      () => entry.state === 'password' && device.platform === 'ios',
      asked => this.popups.toggle('pass_mess_Modal', asked),
    )
    // The record of a visitor who has signed in may come after the page is in front again.
    watch(
      () => currentMember()?.id,
      id => id && (host.visitors || entry.state === 'signIn') && !group.isOver && entry.enter(),
    )
    if (host.endsWhen === 'dismissed') group.hear('dismissed', () => this.showEnded())
  }

  override open() {
    super.open()
    void this.entry.enter()
  }

  /** Only for a viewer who is let in and has the page in front, since the room is told of everybody who joins. */
  private joinGroup() {
    const { entry, group } = this
    if (this.isInFront && entry.isLetIn && !group.isPresent) this.arrival = group.join()
  }

  cameToFront() {
    const { group, entry } = this
    this.isInFront = true
    if (group.isOver || group.ready) return
    if (this.host.entersAnew) return void (group.isPresent || entry.comeBack())
    void quietly(reportVisit({ GroupId: this.id, type: this.kind }))
    this.joinGroup()
  }

  /** Where going out of sight means quitting the group, a viewer who is only just arriving stays in it. */
  wentOutOfSight() {
    this.isInFront = false
    if (this.group.isOver || (this.host.group.quitsWhenAway && !this.audience.greeted)) return
    this.group.stepOut()
    this.entry.reportExit()
  }

  leave() {
    const hasEnded = this.anchorHasLeft || this.ban.text !== undefined || this.entry.state === 'over'
    if (this.close({ online: this.group.online || undefined })) this.exits.back({ hasEnded })
  }

  /** The page has gone by itself. */
  abandon() {
    this.close({ online: this.group.online })
  }

  /** The anchor has ended the show before the viewer's eyes. */
  showEnded() {
    this.anchorHasLeft = true
    if (this.host.endsByGoingBack) return this.leaveEnded()
    const reports = this.host.endsWhen === 'dismissed'
    if (!this.close({ reports })) return
    this.exits.toEndOfLive(this.anchor.card)
    this.leaveLists()
  }

  /** False when the room has been left before. */
  private close({ online, reports = true }: { online?: number; reports?: boolean }) {
    if (this.group.isOver) return false
    if (reports) this.entry.reportExit()
    this.group.leave()
    if (this.host.tellsOnline && online !== undefined) events.emit('room_update', { roomId: this.id, online_in: online })
    return true
  }

  private admitted({ certification, coupons, courseware, luckyBag }: Admission) {
    this.goods.certification = certification ?? this.goods.certification
    if (coupons) this.coupons.cards = coupons
    if (courseware && this.courseware) this.courseware.pages = courseware
    if (luckyBag && Number(luckyBag.countdown) > 0) this.luckyBag?.start(luckyBag)
    // Members learn from the group whose room it is.
    if (!currentMember()) void this.anchor.load()
    void this.announcements?.load()
    if (this.group.isPresent) void this.chat.loadHistory()
  }
}

/** The room of a viewer's page. */
export function useViewerRoom(host: ViewerHost, address: RoomAddress & { fromMemberId?: Numeric; shareId?: Numeric }) {
  const roomPage = useRoomPage(host, address)
  const { page, group, leavePage } = roomPage
  const room = new ViewerRoom(group, host, {
    back({ hasEnded }) {
      const staysAlone = host.endsByGoingBack && hasEnded && pages.stack().length === 1
      // The live's own page tells of its recording, and whether it begins again.
      const toLive = () => pages.replace('/pages/live/liveDetail/index', { open_id: address.appointmentId, ...BY_APPOINTMENT })
      return leavePage(staysAlone ? toLive : undefined)
    },
    toEndOfLive: info => leavePage(() => pages.replace(END, {}, { note: { info } }) || page.close()),
  })
  room.fromMemberId = address.fromMemberId || 0
  room.shareId = address.shareId || 0
  page.onShow(() => room.cameToFront())
  page.onHide(() => room.wentOutOfSight())
  return roomPage.host(room, () => room.abandon())
}
