import { Observable } from '@/features/live/group/observable'
import type { Person } from '@/features/live/group/protocol'
import type { Timers } from '@/features/live/group/timers'

/** An invitation that waits for its answer. It lapses a second after it has counted down to 0. */
export class Invitation extends Observable {
  constructor(
    readonly from: Person,
    public secondsLeft: number,
    private timers: Timers,
    lapsed: () => unknown,
  ) {
    super()
    timers.countDown('invitation', secondsLeft + 1, left => (left ? (this.secondsLeft = left - 1) : lapsed()))
  }

  answered() {
    this.timers.stop('invitation')
  }
}
