import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { encode, LinkMicRole, type Person } from '@/features/live/group/protocol'
import { toast } from '@/platform/feedback'
import type { Stage } from './stage'

const INVITED_FOR = 15_000

/** What the anchor reads after a viewer's name. */
const ANSWERS: Partial<Record<number, string>> = {
  [LinkMicRole.accept]: '接收邀请成功',
  [LinkMicRole.decline]: '拒绝了连麦邀请',
  [LinkMicRole.hangUp]: '已挂断',
}

/** The anchor's side of mic-linking. A guest's seat comes and goes with what the guest really sends. */
export class MicHost extends RoomPart<{ invited: [] }> {
  /** Viewers may apply. */
  allowed = true
  applicants: Person[] = []
  private invited: string[] = []
  /** The viewers who are invited, accepted or seated: an answer or a hang-up from anybody else is ignored. */
  private called = new Set<string>()

  constructor(
    group: RoomGroup,
    private stage: Stage,
  ) {
    super(group)
    group.hear('viewerSignal', ({ role, from }) => this.heard(role, from))
    group.hear('left', ({ members }) => members.forEach(({ userId }) => this.dropApplicant(userId)))
    stage.on('came', ({ userId }) => this.called.add(userId))
    // Until the anchor is back, nobody waits any more.
    stage.on('putOut', () => (this.applicants = []))
  }

  get full() {
    return this.stage.isFull
  }

  canInvite(userId: string) {
    return !this.invited.includes(userId) && !this.stage.seatOf(userId)
  }

  allow(on: boolean) {
    this.allowed = on
    this.group.tell(encode.switched('LianmaiChecked', on))
    this.group.write({ LianmaiChecked: String(on) })
  }

  /** True when the invitation has gone out. */
  invite(userId: string) {
    const obstacle = this.full ? '忙线中' : this.stage.seatOf(userId) && '连麦中'
    void toast(obstacle || '邀请成功')
    if (obstacle) return false
    this.call(LinkMicRole.invite, userId)
    this.invited = [...this.invited, userId]
    this.timers.later(`invited ${userId}`, INVITED_FOR, () => this.forgetInvitation(userId))
    this.emit('invited')
    return true
  }

  accept(userId: string) {
    if (this.full) void toast('人数已达上限')
    else this.call(LinkMicRole.accept, userId)
  }

  refuse(userId: string) {
    this.signal(LinkMicRole.decline, userId)
    this.dropApplicant(userId)
  }

  mute(userId: string, on: boolean) {
    this.stage.silence(userId, on)
    this.signal(on ? LinkMicRole.mute : LinkMicRole.unmute, userId)
    void toast(on ? '静音成功' : '取消静音成功')
  }

  remove(userId: string) {
    this.signal(LinkMicRole.remove, userId)
    this.forgetInvitation(userId)
  }

  private call(role: number, userId: string) {
    this.signal(role, userId)
    this.called.add(userId)
    this.dropApplicant(userId)
  }

  private signal(role: number, userId: string) {
    this.group.tell(encode.signal(role, userId))
  }

  private heard(role: number, viewer: Person) {
    const { userId, nickName } = viewer
    const waits = this.applicants.some(waiting => waiting.userId === userId)
    if (role === LinkMicRole.apply && !waits) this.applicants = [...this.applicants, viewer]
    if (role === LinkMicRole.withdraw) this.dropApplicant(userId)

    const answer = this.called.has(userId) && ANSWERS[role]
    if (!answer) return
    void toast(nickName + answer)
    if (role === LinkMicRole.accept) return
    this.called.delete(userId)
    this.forgetInvitation(userId)
  }

  private dropApplicant(userId: string) {
    this.applicants = this.applicants.filter(waiting => waiting.userId !== userId)
  }

  private forgetInvitation(userId: string) {
    this.invited = this.invited.filter(other => other !== userId)
  }
}
