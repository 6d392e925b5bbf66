import { currentMember } from '@/core/session'
import type { Camera } from '@/features/live/camera/camera'
import type { RoomGroup } from '@/features/live/group/group'
import type { Begun } from '@/features/live/show/roads'
import { type Running, Show, type ShowSetup } from '@/features/live/show/show'
import { device } from '@/platform/device'
import { pages } from '@/platform/pages'
import type { Sender } from '@/platform/rtc'
import type { AnchorHost } from './hosts'
import { LiveRoom } from './room'
import { type RoomAddress, useRoomPage } from './roomPage'

export interface Studio {
  camera: Camera
  sender: Pick<Sender, 'stopSending'>
  /** Goes into the room unseen and unheard, for a show that begins only once the server agrees. */
  enter?(): Promise<unknown>
  /** Begins to send; rejects with words for the person. */
  send(): Promise<unknown>
  setup?: ShowSetup & {
    /** For a show of a chosen kind: the cover that takes the place of `cover`, unless the room has one of its own. */
    kindCover?: string
  }
}

export class AnchorRoom extends LiveRoom {
  override readonly show: Show
  override readonly camera: Camera

  constructor(
    group: RoomGroup,
    private host: AnchorHost,
    { camera, sender, enter, send, setup: { kindCover, ...setup } = {} }: Studio,
    protected leavePage: (how?: () => unknown) => unknown,
    private startAnew?: () => unknown,
  ) {
    super(group, host)
    this.camera = camera
    const transmitter = { isReady: camera.open, enter, send, stopSending: () => sender.stopSending() }
    const { likes, audience } = this
    const cover = (setup.roomtype && kindCover) || setup.cover
    const show = (this.show = new Show(group, host.show, { likes, audience, transmitter }, { ...setup, cover }))

    show.on('starting', () => device.platform === 'ios' && this.gifts && (this.gifts.effectsOn = false))
    show.on('begun', begun => this.begun(begun))
    const { leavesAfterFailure } = host
    if (leavesAfterFailure) show.on('sendingFailed', () => this.timers.later('failure', leavesAfterFailure, () => this.exit()))
    group.when('over', () => {
      sender.stopSending()
      camera.close()
    })
  }

  override open() {
    super.open()
    void this.camera.preview()
    void this.show.prepare()
    void this.announcements?.load()
  }

  cameToFront() {
    void this.camera.rest(false)
  }

  /** Before the show the camera serves only the preview. Out of sight it rests, or the phone would show that it is on. */
  wentOutOfSight() {
    if (!this.isLive) void this.camera.rest(true)
  }

  async leave() {
    if (this.show.state !== 'live') return this.exit()
    await this.show.end()
    this.leavePage()
  }

  /** Off the page without ending the show on the server. */
  exit(how?: () => unknown) {
    if (this.group.isOver) return
    this.group.leave()
    this.leavePage(how)
  }

  /** The line is lost. The show waits for its anchor, and the set-up of a new page leads back to it. */
  interrupted() {
    this.exit(this.isLive ? this.startAnew : undefined)
  }

  /** The page has gone by itself: no show is left running without its anchor. */
  abandon() {
    if (currentMember() && !this.group.isOver) void this.show.end()
    this.group.leave()
  }

  private begun({ vouchers = [], courseware }: Begun) {
    const { vouchersAfter } = this.host
    this.coupons.vouchers = vouchers
    if (courseware && this.courseware) this.courseware.pages = courseware
    // A show that goes on has lines from before.
    void this.chat.loadHistory()
    if (!vouchersAfter) return
    this.timers.later('vouchers', vouchersAfter, () => {
      this.group.openGate()
      this.coupons.giveOpeningVouchers()
    })
  }
}

/** The room of an anchor's page. The back key is no way out of it. */
export function useAnchorRoom(host: AnchorHost, studio: Studio & RoomAddress) {
  const roomPage = useRoomPage(host, { anchorId: currentMember()?.id, ...studio })
  const { page, group, leavePage } = roomPage
  const setup = { ...studio.setup, running: page.handed<Running>('running') }
  function openAnew() {
    const { muted, front, mirror, look } = studio.camera
    return pages.replace(page.route, page.query, { note: { running: {}, muted, view: { front, mirror }, look } })
  }
  // The new page turns the camera on.
  const startAnew = () => page.whenOnTop(openAnew, { seen: true })
  const room = new AnchorRoom(group, host, { ...studio, setup }, leavePage, startAnew)
  // Picture and voice stay as the anchor has set them.
  Object.assign(room.camera, page.note.view)
  if (page.note.look) room.camera.restyle(page.note.look)
  if (page.note.muted) {
    void room.camera.setMuted(true)
    room.show.on('starting', () => room.show.running || room.camera.setMuted(false))
  }
  // A page that has opened without a line lacks what the room offers.
  if (setup.running)
    group.when('joined', () => {
      void room.gifts?.load()
      void room.goods.load()
      void room.announcements?.load()
    })
  // Of a show that goes on, what was said comes before anything more is heard.
  group.when('joined', () => void (room.show.running && room.chat.loadHistory()))
  page.onBack(() => true)
  page.onShow(() => room.cameToFront())
  page.onHide(() => room.wentOutOfSight())
  return roomPage.host(room, () => room.abandon())
}
