import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { decodeMarks, LinkMicRole, type LiveRoomMessage, type RoomAnchor } from '@/features/live/group/protocol'
import { cardOf } from '@/features/live/talk/anchorCard'
import type { Stage } from './stage'

/** What is known of a co-host when their slot is added. */
export type Slot = Partial<RoomAnchor> & Pick<RoomAnchor, 'userId'>

/** Includes the room's own anchor. */
export const MOST_ANCHORS = 4

/** The anchors of other rooms who have a slot in this one. */
export abstract class CoHosts<Events extends { [K in keyof Events]: unknown[] } = object> extends RoomPart<Events> {
  others: RoomAnchor[] = []

  constructor(
    group: RoomGroup,
    protected stage: Stage,
  ) {
    super(group)
  }

  /** The picture is shared out among the anchors. */
  abstract get sharesPicture(): boolean

  protected has(userId: string) {
    return this.others.some(other => other.userId === userId)
  }

  /** False where the anchor has a slot already, or none is left. A name that is missing is looked up. */
  protected addSlot({ userId, roomId = '', nickName = '', faceUrl = '' }: Slot) {
    if (!userId || userId === this.group.ownerId || this.has(userId) || this.others.length + 1 >= MOST_ANCHORS) return false
    this.others = [...this.others, { userId, roomId, nickName, faceUrl }]
    if (!nickName) void this.name(userId)
    return true
  }

  protected changeSlot(userId: string, facts: Partial<RoomAnchor>) {
    this.others = this.others.map(other => (other.userId === userId ? { ...other, ...facts } : other))
  }

  protected dropSlot(userId: string) {
    this.others = this.others.filter(other => other.userId !== userId)
    this.stage.silence(userId, false)
  }

  private async name(userId: string) {
    const { name: nickName = '', head_img: faceUrl = '' } = (await cardOf(this.group, userId)) ?? {}
    this.changeSlot(userId, { nickName, faceUrl })
  }
}

/** Co-hosting as a viewer follows it: by the owner's signals, and by the group's field where it began before they came. */
export class WatchedCoHosts extends CoHosts {
  constructor(group: RoomGroup, stage: Stage) {
    super(group, stage)
    group.hear('anchorSignal', signal => this.heard(signal))
    group.when('joined', ({ fields }) => {
      this.others = this.others.filter(({ userId }) => stage.seatOf(userId))
      for (const { userId, muted } of decodeMarks(fields.LianmaiAnchor)) {
        this.addSlot({ userId })
        stage.silence(userId, muted)
      }
    })
    // A signal is lost while the gate is shut, but whoever is heard must be seen.
    stage.on('came', ({ userId, roomId }) => roomId && this.addSlot({ userId }))
    stage.on('went', ({ userId }) => this.dropSlot(userId))
  }

  /** A slot is added with the invitation: the grid waits for the first who comes. */
  get sharesPicture() {
    return this.others.some(({ userId }) => this.stage.seatOf(userId))
  }

  private heard({ role, userId }: LiveRoomMessage<'anchorSignal'>) {
    if (role === LinkMicRole.coHostAdded) this.addSlot({ userId })
    if (role === LinkMicRole.coHostDropped) this.dropSlot(userId)
    if (role === LinkMicRole.coHostMuted || role === LinkMicRole.coHostUnmuted)
      this.stage.silence(userId, role === LinkMicRole.coHostMuted)
  }
}
