/** What a room's members and the signalling service say to each other over the socket, as JSON. */

export type Role = 'anchor' | 'audience'

export interface Entry {
  roomId: string
  userId: string
  /** The same as for messaging; for a stream, the key in its address. */
  signature: string
  role: Role
}

export interface Presence {
  role: Role
  audio: boolean
  video: boolean
  /** A second picture. */
  screen: boolean
}

export interface Seat extends Presence {
  /** Rises with every entry: of two members, the later one makes the offer. */
  number: number
  userId: string
  /** Only of an anchor who has come over a link: their own room. */
  roomId?: string
  /** Such an anchor takes sound and picture from this room's anchor alone. */
  onlySends?: boolean
}

export interface Signal {
  description?: RTCSessionDescriptionInit
  candidate?: RTCIceCandidateInit
}

export type FromMember =
  /** After a cut line, the same `pass` takes the same seat again. */
  | ({ say: 'enter'; pass: string } & Entry & Presence)
  | ({ say: 'change' } & Presence)
  | { say: 'signal'; to: number; signal: Signal }
  | { say: 'link'; roomId: string; userId: string }
  | { say: 'unlink'; userId?: string }
  | { say: 'leave' }

export type FromService =
  /** Everybody in the room, after every change. */
  | { say: 'seats'; yours: number; seats: Seat[] }
  | { say: 'signal'; from: number; signal: Signal }
  /** The answer to "link". With a reason, it was refused. */
  | { say: 'linked'; userId: string; reason?: string }
  | { say: 'recording'; address: string }
  | { say: 'refused'; reason: string }
  | { say: 'kickedOut' | 'closed' }

/** A stream is a room of its own, beside the real-time room of the same number. */
export const streamRoom = (name: string) => `stream:${name}`

/** How long a seat waits for its member's line to come back, in ms. */
export const SEAT_KEPT = 8000
