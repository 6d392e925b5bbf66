import type { Off, PlatformError } from '../basics'
import type { Filter } from './filters'
import type { Entry, Role } from './protocol'

/** live: only anchors send, enter and leave. meeting: everybody does. */
export type Scene = 'live' | 'meeting'

type Device = 'camera' | 'microphone'
export type Stream = 'camera' | 'screen'

export interface Rtc {
  room(scene: Scene): RtcRoom
  /** `encode` and `decode`: whether this browser can send and show moving pictures. */
  support(): Promise<{ ok: boolean; encode: boolean; decode: boolean }>
  /** A browser names them only once it has been allowed one; `ask` asks for that. */
  devices(kind: Device, ask?: boolean): Promise<{ deviceId: string; label: string; groupId: string }[]>
}

export interface RtcEvents {
  /** Also for each member who was there before. Only the anchor of a linked room has a `roomId`: their own. */
  entered: [{ userId: string; roomId?: string }]
  /** After a real leave, or some seconds without a line. */
  left: [{ userId: string }]
  audio: [{ userId: string; on: boolean }]
  /** Somebody's picture came or went: the camera's, unless `stream` says otherwise. */
  video: [{ userId: string; on: boolean; stream?: Stream }]
  /** The member's sound has begun to arrive. */
  firstAudio: [{ userId: string }]
  /** Twice a second: how loud each of the others is, from 0 to 100. */
  volume: [{ userId: string; level: number }[]]
  /** Every two seconds, of the worst connection: 1 is best, 4 and 5 are poor. */
  quality: [{ up: number; down: number }]
  /** The browser holds sound back until the next tap. */
  autoplayBlocked: []
  /** Nobody sends in this room: the service names a video to loop instead. */
  recording: [address: string]
  reconnecting: []
  /** In a live, once for each spell: nothing gets through from this member, though the own line is fine. */
  unreachable: [{ userId: string }]
  /** Another track goes out, or one has gone on or off. */
  sending: []
  /** With each of these three the room has been left. `kickedOut`: the same member has entered elsewhere. */
  lost: []
  kickedOut: []
  closed: []
}

/** How the picture and the voice are changed before they are sent. Without any settings, nothing is changed. */
export interface Look {
  /** How it is smoothed: 0 evenly, 1 naturally, 2 strongly. */
  style: number
  /** How much the skin is smoothed, whitened and reddened, each from 0 to 9. */
  smooth: number
  white: number
  ruddy: number
  sharp: boolean
  filter: Filter | null
  /** How strong the filter is, from 0 to 1. */
  strength: number
  /** The kind of echo: 0 is none, 1 to 7 are rooms. */
  reverb: number
  /** The voice that the others hear: 0 is one's own, 1 to 11 are disguises. */
  voice: number
}

export interface CameraOptions {
  view?: HTMLElement | null
  deviceId?: string
  front?: boolean
  /** Whether the others see the picture mirrored. The own picture of a front camera always is. */
  mirror?: boolean
  /** The camera's light. Every change of camera turns it off. */
  torch?: boolean
  /** From 0 to `largestZoom()`. */
  zoom?: number
  /** The size of the picture that is sent: 0 is standard, 3 the largest. */
  clarity?: number
  /** False: the camera's picture shows on this phone and goes to nobody. */
  publish?: boolean
  /** The phone has taken the device away, and gives no other. The reason has words for the person. */
  lost?(reason: PlatformError): unknown
}

export interface MicrophoneOptions {
  deviceId?: string
  /** In per cent: 100 sends the sound as loud as it is. */
  volume?: number
  publish?: boolean
  lost?(reason: PlatformError): unknown
}

export interface MusicOptions {
  /** A file that this browser can play. */
  url: string
  loop?: boolean
  /** From 0 to 1. */
  volume?: number
  /** It has come to its end; never with `loop`. */
  ended?(): unknown
}

/** A piece that runs under the microphone's sound. The anchor hears it too. */
export interface Music {
  pause(): void
  /** Rejects when the browser can't go on. */
  resume(): Promise<void>
  seek(seconds: number): void
  volume(volume: number): void
  loop(on: boolean): void
  stop(): void
  seconds(): number
  /** Its length; NaN while it isn't known. */
  duration(): number
}

export interface Sender {
  /**
   * Both work before anything is sent, and reject with words for the person. An option that is left out stays
   * as it was. `null` frees the device.
   */
  camera(o: CameraOptions | null): Promise<void>
  microphone(o: MicrophoneOptions | null): Promise<void>
  /** Moves the own picture, whether or not the camera is on. */
  preview(view: HTMLElement | null): void
  /** How loud the own microphone is at this moment, from 0 to 100, muted or not. 0 while it is off. */
  level(): number
  /** 0 while the camera is off. */
  largestZoom(): number
  /** The others hear `on: false`. It holds through every change of device. */
  mute(device: Device, on: boolean): void
  /** What is left out stays as it was. */
  look(o: Partial<Look>): void
  /** Ends the stay or the push; the devices and the own picture stay. */
  stopSending(): void
}

export interface RtcRoom extends Sender {
  on<K extends keyof RtcEvents>(event: K, fn: (...args: RtcEvents[K]) => unknown): Off
  /** Entering the room that one is in succeeds, and announces nobody again. */
  enter(entry: Entry): Promise<void>
  /** Frees camera and microphone. */
  leave(): void
  setRole(role: Role): void
  /** Puts a member's picture into an element, or there as soon as it comes. */
  show(userId: string, view: HTMLElement | null, stream?: Stream): void
  /** Sends what an element of the page plays as a second picture, its sound with the microphone's. `null` ends it. */
  shareScreen(element: HTMLVideoElement | null): Promise<void>
  /** Rejects where the file can't be played. */
  music(o: MusicOptions): Promise<Music>
  /** The track that is to be sent, for a stream that doesn't go through this room. */
  outgoing(kind: 'audio' | 'video'): MediaStreamTrack | null
  /** On this side only; it holds when the member comes again. */
  muteRemote(userId: string, on: boolean): void
  /** A browser can't choose the earpiece: it plays softly instead. */
  loudspeaker(on: boolean): void
  /** One of two anchors asks, and each enters the other's room. Rejects with words for the person. */
  link(roomId: string, userId: string): Promise<void>
  /** Ends this anchor's link with one other, or all: in each of those rooms the other is seen to leave. */
  unlink(userId?: string): void
}
