import { getUserSig } from '@/core/messaging'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import type { Person } from '@/features/live/group/protocol'
import { cardOf } from '@/features/live/talk/anchorCard'
import { toast } from '@/platform/feedback'
import type { RtcRoom } from '@/platform/rtc'

/** Somebody who sends, and what arrives of them. */
export interface Seat extends Person {
  camera: boolean
  /** A second picture: the screen that they share. */
  screen: boolean
  sound: boolean
  /** Only the anchor of a linked room has one: their own. */
  roomId?: string
}

interface Events {
  came: [seat: Seat]
  went: [seat: Seat]
  /** The real-time room has put this member out, and their devices are off. */
  putOut: [how: 'lost' | 'kickedOut' | 'closed']
}

export const MOST_GUESTS = 3

const seatFor = (person: Partial<Seat> & Pick<Seat, 'userId'>): Seat => ({
  nickName: '',
  faceUrl: '',
  camera: false,
  screen: false,
  sound: false,
  ...person,
})

/** Who sends into a room, in the order of their coming. Where each is drawn is the screen's matter. */
export class Stage extends RoomPart<Events> {
  state: 'outside' | 'entering' | 'inside' = 'outside'
  /** The member's own is among them only while they are a guest. */
  seats: Seat[] = []
  /** Those who aren't heard at this end, whether or not they are there yet. */
  private silenced: string[] = []

  constructor(
    group: RoomGroup,
    readonly media: RtcRoom,
    private signature = getUserSig,
  ) {
    super(group)
    media.on('entered', ({ userId, roomId }) => this.seatOther(userId, roomId))
    media.on('left', ({ userId }) => this.unseat(userId))
    media.on('audio', ({ userId, on }) => this.change(userId, { sound: on }))
    media.on('video', ({ userId, on, stream = 'camera' }) => this.change(userId, { [stream]: on }))
    media.on('unreachable', ({ userId }) => toast(`${this.nameOf(userId)}当前网络不佳`))
    for (const how of ['lost', 'kickedOut', 'closed'] as const)
      media.on(how, () => {
        this.stepDown()
        this.emit('putOut', how)
      })
    group.when('over', () => media.leave())
  }

  /** The viewers who are on the microphone. */
  get guests() {
    return this.seats.filter(({ userId, roomId }) => userId !== this.group.ownerId && !roomId)
  }

  get isFull() {
    return this.guests.length >= MOST_GUESTS
  }

  /** Rejects with words for the person. */
  async enter(role: 'anchor' | 'audience') {
    if (this.state !== 'outside') return
    this.state = 'entering'
    try {
      const signature = await this.signature()
      if (this.group.isOver || this.state !== 'entering') return
      await this.media.enter({ roomId: this.group.id, userId: this.group.myId, signature, role })
      this.state = 'inside'
    } finally {
      if (this.state === 'entering') this.state = 'outside'
    }
  }

  /** Out of the real-time room; the own picture stays. */
  stepDown() {
    this.media.stopSending()
    this.state = 'outside'
    this.seats = []
  }

  seatOf(userId: string) {
    return this.seats.find(seat => seat.userId === userId)
  }

  private nameOf(userId: string) {
    return userId === this.group.ownerId ? '主播' : this.seatOf(userId)?.nickName || '连线方'
  }

  /** Lays a member's picture into an element, the own one too. */
  show(userId: string, view: HTMLElement | null, stream?: 'camera' | 'screen') {
    if (userId === this.group.myId) this.media.preview(view)
    else this.media.show(userId, view, stream)
  }

  isSilenced(userId: string) {
    return this.silenced.includes(userId)
  }

  /** Nothing is heard of them here, at whichever end the sound is off. */
  isSilent(userId: string) {
    return this.isSilenced(userId) || !this.seatOf(userId)?.sound
  }

  silence(userId: string, on: boolean) {
    this.silenced = [...this.silenced.filter(other => other !== userId), ...(on ? [userId] : [])]
    this.media.muteRemote(userId, on)
  }

  seat(person: Partial<Seat> & Pick<Seat, 'userId'>) {
    if (this.seatOf(person.userId)) return
    const seat = seatFor(person)
    this.seats = [...this.seats, seat]
    this.emit('came', seat)
  }

  change(userId: string, facts: Partial<Seat>) {
    this.seats = this.seats.map(seat => (seat.userId === userId ? { ...seat, ...facts } : seat))
  }

  unseat(userId: string) {
    const seat = this.seatOf(userId)
    if (!seat) return
    this.seats = this.seats.filter(other => other !== seat)
    this.silence(userId, false)
    this.emit('went', seat)
  }

  /** The seat comes before the name, and stays without one: nobody is heard who can't be seen and sent away. */
  private async seatOther(userId: string, roomId?: string) {
    this.seat({ userId, roomId })
    const card = userId !== this.group.ownerId && !roomId && (await cardOf(this.group, userId))
    if (card) this.change(userId, { nickName: card.name ?? '', faceUrl: card.head_img ?? '' })
  }
}
