import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'

/** The platform has closed the room: everybody reads why, and has a few seconds left in it. */
export class Ban extends RoomPart<{ timeUp: [] }> {
  text?: string = undefined
  secondsLeft = 3

  constructor(group: RoomGroup) {
    super(group)
    group.hear('close', ({ text }) => {
      if (this.text === undefined) this.timers.every('countdown', 1000, () => --this.secondsLeft || this.emit('timeUp'))
      this.text = text
    })
  }
}
