import { signatureOf } from '@server/messaging/accounts'
import { streamAddresses } from '@server/world/calls/streams'
import { onTestFinished } from 'vitest'
import { rtc, type Scene } from '@/platform/rtc'
import type { Role } from '@/platform/rtc/protocol'
import { streams } from '@/platform/streams'

/** Another person's end of a room or a call, with an open microphone, and all that it has heard. */
export function participant(userId: string, scene: Scene = 'meeting') {
  const room = rtc.room(scene)
  const heard: string[] = []
  for (const event of ['entered', 'left'] as const) room.on(event, other => heard.push(`${other.userId} ${event}`))
  for (const event of ['lost', 'kickedOut', 'closed'] as const) room.on(event, () => heard.push(event))
  onTestFinished(room.leave)

  async function join(roomId: string, role: Role = 'anchor') {
    await room.microphone({})
    await room.enter({ roomId, userId, signature: signatureOf(userId), role })
  }
  return Object.assign(room, { heard, join })
}

/** An anchor's pusher on air, with camera and microphone. */
export async function pushing(roomNumber: string, anchorId: number | string) {
  const pusher = streams.pusher()
  const heard: string[] = []
  for (const event of ['connected', 'busy', 'disconnected'] as const) pusher.on(event, () => heard.push(event))
  onTestFinished(pusher.stop)
  await Promise.all([pusher.camera({}), pusher.microphone({})])
  await pusher.push(streamAddresses(roomNumber, anchorId, 'push').rtmp)
  return Object.assign(pusher, { heard })
}

/** The player of a viewer who has been let in, and the element that it draws into. */
export async function watching(roomNumber: string, memberId: number | string) {
  const player = streams.player()
  const view = document.createElement('div')
  const heard: string[] = []
  for (const event of ['playing', 'lag', 'noData', 'disconnected'] as const) player.on(event, () => heard.push(event))
  onTestFinished(player.stop)
  await player.play(streamAddresses(roomNumber, memberId, 'play').flv, view)
  return Object.assign(player, { heard, view })
}
