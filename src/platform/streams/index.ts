import { createFramedPlayer } from './framedPlayer'
import { createPlayer } from './player'
import { createPusher } from './pusher'
import type { Streams } from './types'

export type * from './types'

/** The one place that chooses what carries a stream. A browser speaks no RTMP: here it is a real-time room with one anchor. */
export const streams: Streams = { pusher: createPusher, player: createPlayer, framedPlayer: createFramedPlayer }
