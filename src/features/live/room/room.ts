import { inject, type InjectionKey } from 'vue'
import type { Numeric } from '@/core/endpoints'
import type { Camera } from '@/features/live/camera/camera'
import { Coupons } from '@/features/live/commerce/coupons'
import { FanGroups } from '@/features/live/commerce/fanGroups'
import { Goods } from '@/features/live/commerce/goods'
import { LuckyBags } from '@/features/live/commerce/luckyBags'
import { Shelf } from '@/features/live/commerce/shelf'
import type { Entry } from '@/features/live/entry/entry'
import { Gifts } from '@/features/live/gifts/gifts'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { Courseware } from '@/features/live/show/courseware'
import type { Show } from '@/features/live/show/show'
import type { CoHosting } from '@/features/live/stage/coHosting'
import type { MicGuest } from '@/features/live/stage/micGuest'
import type { MicHost } from '@/features/live/stage/micHost'
import type { Stage } from '@/features/live/stage/stage'
import { AnchorCard } from '@/features/live/talk/anchorCard'
import { Announcements } from '@/features/live/talk/announcements'
import { Audience } from '@/features/live/talk/audience'
import { Chat } from '@/features/live/talk/chat'
import { Likes } from '@/features/live/talk/likes'
import { events, ROOM_ENDED } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { Ban } from './ban'
import type { Host } from './hosts'
import { Popups } from './popups'

const PRIZE_SHOWN_AFTER = 300
const GONE_TOLD_FOR = 300

/** A live room as one of its people has it: the parts that its host offers, tied to each other and to the popups. */
export abstract class LiveRoom extends RoomPart {
  declare readonly group: RoomGroup
  readonly role: Host['role']
  readonly webView: boolean
  readonly sharing: Host['sharing']
  readonly popups = new Popups()
  /** The screen shows the picture alone. */
  cleared = false
  /** Who shared the room, and who is credited for what is bought through it. */
  fromMemberId: Numeric = 0
  shareId: Numeric = 0
  /** The member's own id where they are a sponsor: they are paid for what is bought through their shares. */
  sponsorId: Numeric = 0

  readonly chat: Chat
  readonly likes: Likes
  readonly audience: Audience
  readonly anchor: AnchorCard
  readonly coupons: Coupons
  readonly goods: Goods
  readonly shelf: Shelf
  readonly ban: Ban
  readonly gifts?: Gifts
  readonly luckyBag?: LuckyBags
  readonly announcements?: Announcements
  readonly courseware?: Courseware
  readonly fanGroups?: FanGroups

  /** Only in a viewer's room. */
  declare readonly entry?: Entry
  /** Only in an anchor's room. */
  declare readonly show?: Show
  declare readonly camera?: Camera
  /** Only in rooms where sound and picture go both ways. */
  stage?: Stage
  micHost?: MicHost
  micGuest?: MicGuest
  coHosting?: CoHosting

  constructor(group: RoomGroup, host: Host) {
    super(group)
    this.role = host.role
    this.webView = !!host.webView
    this.sharing = host.sharing
    const chat = (this.chat = new Chat(group, host.chat))
    this.likes = new Likes(group, host.role, host.likes, chat)
    this.audience = new Audience(group, host.role, host.audience, chat)
    this.anchor = new AnchorCard(group, chat)
    this.coupons = new Coupons(group)
    this.goods = new Goods(group, host.goods)
    this.shelf = new Shelf(group, this)
    this.ban = new Ban(group)
    if (host.gifts) this.gifts = new Gifts(group, host.role, chat)
    if (host.luckyBag) this.luckyBag = new LuckyBags(group, host.luckyBag)
    if (host.announcements) this.announcements = new Announcements(group)
    if (host.courseware) this.courseware = new Courseware(group, host.role, host.courseware)
    if (host.fanGroups) this.fanGroups = new FanGroups(group, host.fanGroups)

    this.steerPopups()
    this.anchor.on('introduced', () => this.fanGroups?.load())
    this.goods.on('changed', () => this.shelf.reload())
    this.goods.on('showOpened', () => this.shelf.announceSale())
    this.ban.on('timeUp', () => this.leave())
    const { leavesAfterKickOut } = host
    if (leavesAfterKickOut !== undefined)
      group.when('signedInElsewhere', () => {
        void toast('你在别的地方已登录', { at: 'top' })
        this.timers.later('kick-out', leavesAfterKickOut, () => this.leave())
      })
    if (host.endsWhen === 'gone')
      group.when('gone', () => {
        void toast('直播已结束', { at: 'top' })
        this.timers.later('gone', GONE_TOLD_FOR, () => this.leaveEnded())
      })
  }

  get id() {
    return this.group.id
  }

  get kind() {
    return this.group.broadcast.kind
  }

  get ownerId() {
    return this.group.ownerId
  }

  get recordId() {
    return this.group.broadcast.recordId
  }

  /** This member is the anchor, and on air. */
  get isLive() {
    return !!this.show && this.show.state !== 'setup' && this.show.state !== 'starting'
  }

  /** Goes in, and loads what the room offers. */
  open() {
    void this.gifts?.load()
    void this.goods.load()
  }

  /** Out of the room and off the page. An anchor who is on air ends the show by it. */
  abstract leave(): unknown

  protected leaveEnded() {
    this.leave()
    this.leaveLists()
  }

  /** No list shows a room as live that this member has seen end. */
  protected leaveLists() {
    events.emit('room_update', { roomId: this.id, online_in: ROOM_ENDED })
  }

  private steerPopups() {
    const { popups, gifts, coupons, goods, luckyBag } = this
    gifts?.on('combo', () => popups.close('giftModal'))
    coupons.on('noneLeft', () => popups.close('Modal_Coupon'))
    goods.on('cartWanted', () => popups.open('shoppingCart_newModal'))
    luckyBag?.on('timeUp', () => popups.close('lucky-bag-box'))
    luckyBag?.on('won', coins => this.timers.later('prize', PRIZE_SHOWN_AFTER, () => popups.open('dd_lq', coins)))
    luckyBag?.on('winners', list => popups.open('chak_jiang', list))
  }
}

export const roomKey: InjectionKey<LiveRoom> = Symbol('live room')

/** The room of the page that a component stands in. */
export const useRoom = () => inject(roomKey)!

/** The same, for a component that stands only in rooms which have these parts. */
export const useRoomWith = <Part extends keyof LiveRoom>() => useRoom() as LiveRoom & { [P in Part]-?: NonNullable<LiveRoom[P]> }
