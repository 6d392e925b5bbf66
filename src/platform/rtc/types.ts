import type { Off } from '../basics'
import type { Entry, Role } from './protocol'

/** live: only anchors send, enter and leave. meeting: everybody does. */
export type Scene = 'live' | 'meeting'

type Device = 'camera' | 'microphone'

export interface Rtc {
  room(scene: Scene): RtcRoom
  /** `encode` and `decode` are about pictures. */
  support(): Promise<{ ok: boolean; encode: boolean; decode: boolean }>
  /** A browser names them only once it has been allowed one; `ask` asks for that. */
  devices(kind: Device, ask?: boolean): Promise<{ deviceId: string; label: string; groupId: string }[]>
}

export interface RtcEvents {
  /** Also for each member who was there before. */
  entered: [{ userId: string }]
  /** After a real leave, or some seconds without a line. */
  left: [{ userId: string }]
  audio: [{ userId: string; on: boolean }]
  video: [{ userId: string; on: boolean }]
  /** The member's sound has begun to arrive. */
  firstAudio: [{ userId: string }]
  /** Twice a second: how loud each of the others is, from 0 to 100. */
  volume: [{ userId: string; level: number }[]]
  /** Every two seconds, of the worst connection: 1 is best, 4 and 5 are poor. */
  quality: [{ up: number; down: number }]
  /** The browser holds sound back until the next tap. */
  autoplayBlocked: []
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
  microphone(o: { deviceId?: string } | null): Promise<void>
  camera(o: { view?: HTMLElement | null; deviceId?: string; front?: boolean } | null): Promise<void>
  /** The others hear `on: false`. It holds through every change of device. */
  mute(device: Device, on: boolean): void
  /** Remembered until the member's picture exists. */
  show(userId: string, view: HTMLElement | null): void
  /** On this side only; it holds when the member comes again. */
  muteRemote(userId: string, on: boolean): void
  /** A browser can't choose the earpiece: it plays softly instead. */
  loudspeaker(on: boolean): void
}
