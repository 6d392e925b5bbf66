import { listOf, quietly } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { currentMember } from '@/core/session'
import { type LiveEntry, liveList } from '@/features/kit/liveEntry/api'
import { interactiveRoomOf, MemberLiveState } from '@/features/live/entry/api'
import type { RoomGroup } from '@/features/live/group/group'
import {
  CallType,
  encode,
  encodeMarks,
  LinkMicRole,
  type LiveRoomMessage,
  type Person,
  type RoomAnchor,
} from '@/features/live/group/protocol'
import { same } from '@/platform/basics'
import { report } from '@/platform/faults'
import { toast } from '@/platform/feedback'
import { CoHosts, MOST_ANCHORS, type Slot } from './coHosts'
import { Invitation } from './invitation'
import type { Seat, Stage } from './stage'

export const ANSWER_AWAITED = ' 连线等待中，不可重复操作 '

const SECONDS_TO_ANSWER = 15
/** How long the inviter waits for an answer, and then for the other's picture. */
const PATIENCE = 20_000
const CANDIDATES = 50

const isInteractiveOnAir = ({ jumptype, islive }: LiveEntry) => same(jumptype, 3) && same(islive, 1)

const candidateOf = ({ member_id, groupid = '', nickname = '', head_img = '' }: LiveEntry): RoomAnchor => ({
  userId: String(member_id),
  roomId: groupid,
  nickName: nickname,
  faceUrl: head_img,
})

/** An anchor's side of co-hosting: two to four anchors, each in their own room, link their rooms pair by pair. */
export class CoHosting extends CoHosts<{ invited: []; ended: [] }> {
  invitation?: Invitation = undefined
  /** It only hides the list: invitations come all the same. */
  listsCandidates = true
  /** The interactive rooms that are on air; `again` reads them. */
  readonly candidates = useLoading(
    () =>
      liveList({
        type: 1,
        keywords: '',
        page: 1,
        PageNum: 1,
        limit: CANDIDATES,
        PageSize: CANDIDATES,
        load: true,
        dataList: '',
        dataCount: 0,
      }),
    ({ data }) => listOf(data).filter(isInteractiveOnAir).map(candidateOf),
  )

  /** Whom this anchor has invited, until they answer. */
  private invitee?: Person = undefined
  /** The anchors whose answer counts: the invitee, and those whom a co-host has invited. */
  private expected = new Set<string>()
  /** The anchors of the link that this one is invited into, the inviter included; empty where the inviter has none yet. */
  private offered: RoomAnchor[] = []
  /** Those whom the viewers aren't to hear either. */
  private mutedForRoom: string[] = []

  constructor(group: RoomGroup, stage: Stage) {
    super(group, stage)
    group.hear('AnchorInvite', message => this.heard(message))
    stage.on('came', seat => seat.roomId && this.arrived(seat))
    stage.on('went', ({ userId }) => {
      const gone = this.others.find(other => other.userId === userId)
      if (gone) void toast(`${gone.nickName}结束了连线`)
      this.part(userId)
    })
  }

  get state() {
    if (this.invitee || this.invitation) return 'pending'
    return this.others.length ? 'linked' : 'idle'
  }

  get sharesPicture() {
    return this.others.length > 0
  }

  /** All anchors of the link, this one first; empty without a link. */
  get anchors(): RoomAnchor[] {
    const { nickname = '', head_img = '' } = currentMember() ?? {}
    const own = { userId: this.group.myId, roomId: this.group.id, nickName: nickname, faceUrl: head_img }
    return this.others.length ? [own, ...this.others] : []
  }

  get allMuted() {
    return this.others.length > 0 && this.others.every(({ userId }) => this.mutedForRoom.includes(userId))
  }

  isInvited(userId: string) {
    return this.expected.has(userId) || this.has(userId)
  }

  /** One at a time in the whole link: two newcomers at once wouldn't know of each other. */
  invite(candidate: RoomAnchor) {
    const { userId, roomId } = candidate
    if (this.invitation || this.expected.size) return void toast(ANSWER_AWAITED)
    if (this.anchors.length >= MOST_ANCHORS) return void toast('人数已达上限')
    if (this.has(userId) || userId === this.group.myId) return
    void toast('邀请成功')
    this.invitee = candidate
    this.expect(userId, () => this.turnedDown(candidate, '拒绝了你的邀请'))
    this.signal(LinkMicRole.coHostAdded, userId)
    for (const other of this.others) this.group.tell(encode.invite(CallType.joining, userId), other)
    const seats = this.anchors.map(anchor => ({ ...anchor, hasPicture: true, silenced: this.stage.isSilenced(anchor.userId) }))
    this.group.tell(encode.invite(CallType.invite, roomId, seats), candidate)
    this.emit('invited')
  }

  /** A newcomer to an existing link connects to each of its anchors; between the first two, the inviter connects. */
  accept() {
    const inviter = this.closeInvitation()
    if (!inviter) return
    void toast('正在接入')
    for (const anchor of this.offered.length ? this.offered : [{ ...inviter, roomId: '' }]) {
      // Of a third anchor the inviter's word gives only the id and the room; the name is the server's.
      const known = anchor.userId === inviter.userId ? inviter : { userId: anchor.userId }
      if (!this.join({ ...known, roomId: anchor.roomId })) continue
      this.call(CallType.accept, anchor)
      if (this.offered.length) this.connect(anchor)
    }
  }

  decline() {
    const inviter = this.closeInvitation()
    if (!inviter) return
    this.call(CallType.refuse, inviter)
    this.signal(LinkMicRole.coHostDropped, inviter.userId)
  }

  /** Mutes a co-host for everybody in this room, or lifts that. */
  toggleMute(userId: string) {
    this.mute([userId], !this.stage.isSilenced(userId))
  }

  toggleMuteAll() {
    this.mute(
      this.others.map(({ userId }) => userId),
      !this.allMuted,
    )
  }

  /** The others see this anchor leave; only slots that nobody has taken yet need a word to the viewers. */
  end() {
    const slots = [...this.others.map(({ userId }) => userId), ...(this.invitee ? [this.invitee.userId] : [])]
    for (const userId of slots) {
      if (!this.stage.seatOf(userId)) this.signal(LinkMicRole.coHostDropped, userId)
      this.dropSlot(userId)
    }
    for (const userId of this.expected) this.settle(userId)
    this.mutedForRoom = []
    this.stage.media.unlink()
    this.writeMarks()
    this.emit('ended')
  }

  private heard({ callType, from, roomId, anchors }: LiveRoomMessage<'AnchorInvite'>) {
    const { userId, nickName } = from
    if (callType === CallType.invite) return void this.invitedBy(from, anchors)
    if (this.has(userId)) {
      if (callType === CallType.joining) this.expect(roomId)
      if (callType === CallType.ended) void toast(`${nickName}结束了连线`)
    } else if (this.expected.has(userId)) {
      if (callType === CallType.accept) this.acceptedBy({ ...from, roomId })
      if (callType === CallType.refuse) this.turnedDown(from, '拒绝了你的邀请')
      if (callType === CallType.busy) this.turnedDown(from, '忙线中')
    }
  }

  /** Any member can write an invitation: only that of an anchor on air interrupts the show. */
  private async invitedBy(inviter: Person, anchors: RoomAnchor[]) {
    const theirs = await quietly(interactiveRoomOf({ member_id: inviter.userId }))
    if (!same(theirs?.data?.is_live, MemberLiveState.onAir) || this.group.isOver) return
    if (this.invitation?.from.userId === inviter.userId) return
    if (this.state !== 'idle') return this.call(CallType.busy, inviter)
    this.offered = anchors.length > 1 && anchors.some(({ userId }) => userId === inviter.userId) ? anchors : []
    this.invitation = new Invitation(inviter, SECONDS_TO_ANSWER, this.timers, () => this.decline())
    this.signal(LinkMicRole.coHostAdded, inviter.userId)
  }

  private acceptedBy(anchor: Slot & { roomId: string }) {
    const isFirst = !this.others.length && !this.stage.seatOf(anchor.userId)
    this.settle(anchor.userId)
    if (this.join(anchor) && isFirst) this.connect(anchor)
  }

  private turnedDown({ userId, nickName }: Person, how: string) {
    this.settle(userId)
    this.signal(LinkMicRole.coHostDropped, userId)
    void toast(nickName + how)
  }

  /** One side alone can link two rooms: a link that nobody here has agreed to is cut. */
  private arrived({ userId, roomId = '' }: Seat) {
    this.timers.stop(`arrival ${userId}`)
    if (this.has(userId)) this.changeSlot(userId, { roomId })
    else if (this.expected.has(userId)) this.acceptedBy({ userId, roomId })
    else this.stage.media.unlink(userId)
  }

  private join(anchor: Slot) {
    const { userId } = anchor
    if (!this.addSlot(anchor)) return false
    this.signal(LinkMicRole.coHostAdded, userId)
    this.writeMarks()
    if (!this.stage.seatOf(userId)) this.timers.later(`arrival ${userId}`, PATIENCE, () => this.giveUp(userId))
    return true
  }

  private connect({ roomId, userId }: Pick<RoomAnchor, 'roomId' | 'userId'>) {
    this.stage.media.link(roomId, userId).catch((error: unknown) => {
      if (this.group.isOver) return
      report(error)
      this.giveUp(userId)
    })
  }

  private giveUp(userId: string) {
    if (this.has(userId)) this.signal(LinkMicRole.coHostDropped, userId)
    this.part(userId)
  }

  private part(userId: string) {
    if (!this.has(userId)) return
    this.dropSlot(userId)
    this.mutedForRoom = this.mutedForRoom.filter(other => other !== userId)
    if (this.others.length) this.writeMarks()
    else this.end()
  }

  private mute(userIds: string[], on: boolean) {
    for (const userId of userIds) {
      this.stage.silence(userId, on)
      this.signal(on ? LinkMicRole.coHostMuted : LinkMicRole.coHostUnmuted, userId)
    }
    this.mutedForRoom = [...this.mutedForRoom.filter(other => !userIds.includes(other)), ...(on ? userIds : [])]
    this.writeMarks()
  }

  private expect(userId: string, unanswered = () => this.settle(userId)) {
    this.expected = new Set(this.expected).add(userId)
    this.timers.later(`answer ${userId}`, PATIENCE, unanswered)
  }

  private settle(userId: string) {
    this.expected = new Set([...this.expected].filter(other => other !== userId))
    this.timers.stop(`answer ${userId}`)
    if (this.invitee?.userId === userId) this.invitee = undefined
  }

  private closeInvitation() {
    const { invitation } = this
    invitation?.answered()
    this.invitation = undefined
    return invitation?.from
  }

  private call(callType: number, anchor: Person) {
    this.group.tell(encode.invite(callType, this.group.id), anchor)
  }

  private signal(role: number, userId: string) {
    this.group.tell(encode.signal(role, userId))
  }

  private writeMarks() {
    const marks = this.others.map(({ userId }) => ({ userId, muted: this.mutedForRoom.includes(userId) }))
    this.group.write({ LianmaiAnchor: encodeMarks(marks) })
  }
}
