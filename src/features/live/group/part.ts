import { emitter, type Off } from '@/platform/basics'
import type { RoomGroup } from './group'
import { Observable } from './observable'
import { Timers } from './timers'

/** One capability of a room. Once the room has been left, its timers and its events are over. */
export class RoomPart<Events extends { [K in keyof Events]: unknown[] } = object> extends Observable {
  protected readonly timers: Timers
  private events = emitter<Events>()

  constructor(protected readonly group: RoomGroup) {
    super()
    this.timers = new Timers(group.clock)
    group.when('over', () => this.timers.end())
  }

  on<K extends keyof Events>(event: K, fn: (...args: Events[K]) => unknown): Off {
    return this.events.on(event, fn)
  }

  protected emit<K extends keyof Events>(event: K, ...args: Events[K]) {
    if (!this.group.isOver) this.events.emit(event, ...args)
  }
}
