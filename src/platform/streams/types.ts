import type { Off } from '../basics'
import type { Sender } from '../rtc'

/** One sends, many watch. Made in a page's setup, either end stops with the page. */
export interface Streams {
  pusher(): StreamPusher
  player(): StreamPlayer
  /** For a page in a browser: it plays on the local player page, in a frame. */
  framedPlayer(): StreamPlayer
}

/**
 * `busy`: the line is poor, or being mended. `disconnected`: for good. `replaced`: another page has begun to push this
 * stream. `closed`: the service takes it no longer. With these three the devices are free.
 */
export type PusherEvent = 'connected' | 'busy' | 'disconnected' | 'replaced' | 'closed'

export interface StreamPusher extends Sender {
  on(event: PusherEvent, fn: () => unknown): Off
  /** Rejects with words for the person. */
  push(address: string): Promise<void>
  /** Meanwhile the viewers read that the anchor is away. */
  pause(): void
  resume(): void
  pushing(): boolean
  /** Frees camera and microphone. */
  stop(): void
}

/**
 * `lag`: the own line is poor, or being mended. `noData`: nothing has been pushed for some seconds. `disconnected`: for good.
 * `closed`: the service shows it to this viewer no longer. `autoplayBlocked`: the picture runs without its sound until the
 * next tap.
 */
export type PlayerEvent = 'playing' | 'lag' | 'noData' | 'disconnected' | 'closed' | 'autoplayBlocked'

export interface StreamPlayer {
  on(event: PlayerEvent, fn: () => unknown): Off
  /** Takes the place of what was playing. Rejects with words for the person. */
  play(address: string, view?: HTMLElement | null): Promise<void>
  /** Moves the picture; remembered until there is one. */
  show(view: HTMLElement | null): void
  stop(): void
}
