import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'

/** The platform has closed the room: everybody reads why, and has a few seconds left in it. */
export class Ban extends RoomPart<{ timeUp: [] }> {
  text?: string = undefined
  secondsLeft = 3

  constructor(group: RoomGroup) {
    super(group)
    group.hear('close', ({ text }) => {
      const told = this.text !== undefined
      this.text = text
      if (!told) this.timers.countDown('countdown', this.secondsLeft, left => (this.secondsLeft = left) || this.emit('timeUp'))
    })
  }
}
