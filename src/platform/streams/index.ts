import { createFramedPlayer } from './framedPlayer'
import { createPlayer } from './player'
import { createPusher } from './pusher'
import type { Streams } from './types'

export type * from './types'

/** The address says what carries a stream: a real-time room of the local server, or a media server. */
export const streams: Streams = { pusher: createPusher, player: createPlayer, framedPlayer: createFramedPlayer }
