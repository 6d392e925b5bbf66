import { createMeshRoom } from './meshRoom'
import type { RtcRoom, Scene } from './types'

export type * from './types'

/** The one place that chooses what carries sound and picture between people. */
export const rtc: { room(scene: Scene): RtcRoom } = { room: createMeshRoom }
