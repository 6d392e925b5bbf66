/** What a room's members and the signalling service say to each other over the socket, as JSON. */

export type Role = 'anchor' | 'audience'

export interface Entry {
  roomId: string
  userId: string
  /** The same as for messaging. */
  signature: string
  role: Role
}

export interface Presence {
  role: Role
  audio: boolean
  video: boolean
}

export interface Seat extends Presence {
  /** Rises with every entry: of two members, the later one makes the offer. */
  number: number
  userId: string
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
  | { say: 'leave' }

export type FromService =
  /** Everybody in the room, after every change. */
  | { say: 'seats'; yours: number; seats: Seat[] }
  | { say: 'signal'; from: number; signal: Signal }
  | { say: 'refused'; reason: string }
  | { say: 'kickedOut' | 'closed' }

/** How long a seat waits for its member's line to come back, in ms. */
export const SEAT_KEPT = 8000
