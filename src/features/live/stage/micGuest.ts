import { currentMember } from '@/core/session'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { encode, LinkMicRole, type LiveRoomMessage, type Person } from '@/features/live/group/protocol'
import { PlatformError } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { Invitation } from './invitation'
import { MOST_GUESTS, type Stage } from './stage'

export interface GuestRules {
  /** Else the guest begins with the microphone alone. */
  cameraAtFirst: boolean
}

const APPLICATION_STANDS = 15_000
const SECONDS_TO_ANSWER = 10
const BUSY = '主播忙线中'
const NO_CAMERA = '请打开摄像头权限'

/** A viewer's side of mic-linking. Nothing but the viewer's own wish turns their camera or microphone on. */
export class MicGuest extends RoomPart<{ waiting: [] }> {
  state: 'idle' | 'applied' | 'linked' = 'idle'
  /** The anchor takes applications. */
  allowed = true
  invitation?: Invitation = undefined
  mutedBySelf = false
  mutedByAnchor = false
  /** Counts the links: a device that opens late belongs to the one that asked for it. */
  private turn = 0

  constructor(
    group: RoomGroup,
    private stage: Stage,
    readonly rules: GuestRules,
  ) {
    super(group)
    group.when('joined', ({ fields }) => (this.allowed = fields.LianmaiChecked === 'true'))
    group.hear('fields', ({ fields }) => fields.LianmaiChecked && (this.allowed = fields.LianmaiChecked === 'true'))
    group.hear('LianmaiChecked', ({ on }) => (this.allowed = on))
    group.hear('anchorSignal', signal => (signal.userId === group.myId ? this.heard(signal) : this.overheard(signal)))
    group.when('away', () => this.stepBack())
    stage.on('putOut', () => this.reset())
  }

  get muted() {
    return this.mutedBySelf || this.mutedByAnchor
  }

  /** Why they can't apply now. */
  get obstacle() {
    if (this.state === 'linked') return '连麦中，点自己的画面可以断开连线'
    if (this.stage.isFull) return BUSY
    return this.stage.state === 'inside' ? undefined : '直播未开始'
  }

  apply() {
    if (this.obstacle) return void toast(this.obstacle)
    if (this.state === 'idle') {
      this.state = 'applied'
      this.signal(LinkMicRole.apply)
      this.timers.later('application', APPLICATION_STANDS, () => this.giveUp())
    }
    this.emit('waiting')
  }

  withdraw() {
    if (this.state !== 'applied') return
    this.state = 'idle'
    this.signal(LinkMicRole.withdraw)
  }

  async accept() {
    if (this.invitation && (await this.goOnStage())) this.signal(LinkMicRole.accept)
  }

  decline() {
    if (!this.invitation) return
    this.reset()
    this.signal(LinkMicRole.decline)
  }

  async mute(on: boolean) {
    if (this.state !== 'linked') return
    if (this.mutedByAnchor) return void toast('已被主播静音无法取消')
    const { turn } = this
    // It may have been lost.
    if (!on) await this.stage.media.microphone({})
    if (turn !== this.turn) return
    this.mutedBySelf = on
    this.applyMute()
    void toast(on ? '静音成功' : '取消静音成功')
  }

  async switchCamera(on: boolean) {
    if (this.state !== 'linked') return
    const { turn } = this
    await this.stage.media.camera(on ? { front: true, lost: reason => this.loseCamera(reason) } : null)
    if (turn === this.turn) this.stage.change(this.group.myId, { camera: on })
  }

  hangUp() {
    if (this.state !== 'linked') return
    this.leaveStage()
    this.group.tell(encode.signal(LinkMicRole.hangUp))
  }

  /** Who doesn't see the room would forget that they are on air, and wouldn't hear the anchor send them off. */
  private stepBack() {
    this.withdraw()
    this.decline()
    this.hangUp()
  }

  private giveUp() {
    if (this.state === 'applied') void toast('主播暂时没有回应')
    this.withdraw()
  }

  private signal(role: number) {
    this.group.tell(encode.signal(role, this.group.myId))
  }

  private heard({ role, from }: LiveRoomMessage<'anchorSignal'>) {
    if (role === LinkMicRole.invite) return this.invited(from)
    if (this.state === 'applied' && role === LinkMicRole.accept) {
      void toast('主播已接受')
      return this.goOnStage()
    }
    if (this.state === 'applied' && role === LinkMicRole.decline) {
      this.state = 'idle'
      return toast('主播拒绝了你的连麦')
    }
    if (this.state !== 'linked') return
    if (role === LinkMicRole.remove) return this.leaveStage()
    if (role !== LinkMicRole.mute && role !== LinkMicRole.unmute) return
    this.mutedByAnchor = role === LinkMicRole.mute
    this.applyMute()
  }

  /** What the anchor tells another guest. */
  private overheard({ role, userId }: LiveRoomMessage<'anchorSignal'>) {
    if (role === LinkMicRole.mute || role === LinkMicRole.unmute) this.stage.silence(userId, role === LinkMicRole.mute)
  }

  private invited(from: Person) {
    if (this.invitation || this.state === 'linked' || this.stage.state !== 'inside') return
    this.invitation = new Invitation(from, SECONDS_TO_ANSWER, this.timers, () => this.decline())
  }

  /** False when the devices were refused, or the link has ended or the seats were taken while they opened. */
  private async goOnStage() {
    const { media } = this.stage
    const turn = ++this.turn
    const isWanted = () => turn === this.turn && !this.group.isOver
    this.closeInvitation()
    this.state = 'linked'
    const { nickname = '', head_img = '' } = currentMember() ?? {}
    this.stage.seat({ userId: this.group.myId, nickName: nickname, faceUrl: head_img })
    try {
      if (this.rules.cameraAtFirst) await this.switchCamera(true)
      if (isWanted()) await media.microphone({ lost: reason => this.loseMicrophone(reason) })
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      if (isWanted()) this.backOut(NO_CAMERA)
    }
    if (isWanted() && this.stage.guests.length > MOST_GUESTS) this.backOut(BUSY)
    if (!isWanted()) return false
    media.setRole('anchor')
    this.applyMute()
    return true
  }

  private loseCamera({ message }: PlatformError) {
    this.stage.change(this.group.myId, { camera: false })
    void toast(message)
  }

  private loseMicrophone({ message }: PlatformError) {
    this.mutedBySelf = true
    this.applyMute()
    void toast(message)
  }

  private backOut(why: string) {
    this.reset()
    this.signal(LinkMicRole.decline)
    void toast(why)
  }

  private leaveStage() {
    this.reset()
    void toast('已断开连线')
  }

  private reset() {
    const { media } = this.stage
    this.turn++
    this.state = 'idle'
    this.closeInvitation()
    media.setRole('audience')
    void media.camera(null)
    void media.microphone(null)
    this.mutedBySelf = this.mutedByAnchor = false
    this.applyMute()
    this.stage.unseat(this.group.myId)
  }

  private closeInvitation() {
    this.invitation?.answered()
    this.invitation = undefined
  }

  private applyMute() {
    this.stage.media.mute('microphone', this.muted)
    this.stage.change(this.group.myId, { sound: !this.muted })
  }
}
