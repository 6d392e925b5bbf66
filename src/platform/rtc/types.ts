import type { Off } from '../basics'
import type { Entry, Role } from './protocol'

/** live: only anchors send, enter and leave. meeting: everybody does. */
export type Scene = 'live' | 'meeting'

export interface RtcEvents {
  /** Also for each member who was there before. */
  entered: [{ userId: string }]
  /** After a real leave, or some seconds without a line. */
  left: [{ userId: string }]
  audio: [{ userId: string; on: boolean }]
  video: [{ userId: string; on: boolean }]
  reconnecting: []
  /** With each of these three the room has been left. `kickedOut`: the same member has entered elsewhere. */
  lost: []
  kickedOut: []
  closed: []
}

export interface RtcRoom {
  on<K extends keyof RtcEvents>(event: K, fn: (...args: RtcEvents[K]) => unknown): Off
  /** Entering the room that one is in succeeds, and announces nobody again. */
  enter(entry: Entry): Promise<void>
  /** Frees camera and microphone. */
  leave(): void
  setRole(role: Role): void
  /** Both work before entering too, and reject with words for the person. Off, the device is free. */
  microphone(on: boolean): Promise<void>
  camera(o: { view?: HTMLElement | null; front?: boolean } | null): Promise<void>
  /** The others hear `on: false`. It holds through every change of device. */
  mute(device: 'camera' | 'microphone', on: boolean): void
  /** Remembered until the member's picture exists. */
  show(userId: string, view: HTMLElement | null): void
  /** A browser can't choose the earpiece: it plays softly instead. */
  loudspeaker(on: boolean): void
}
