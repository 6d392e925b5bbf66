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

/** An anchor's pusher with camera and microphone on, and all that it has heard. */
export async function pusherWithDevices() {
  const pusher = streams.pusher()
  const heard: string[] = []
  for (const event of ['connected', 'busy', 'disconnected', 'replaced', 'closed'] as const)
    pusher.on(event, () => heard.push(event))
  onTestFinished(pusher.stop)
  await Promise.all([pusher.camera({}), pusher.microphone({})])
  return Object.assign(pusher, { heard })
}

/** The same, on air in that room. */
export async function pushing(roomNumber: string, anchorId: number | string) {
  const pusher = await pusherWithDevices()
  await pusher.push(streamAddresses(roomNumber, anchorId, 'push').rtmp)
  return pusher
}

/** A player, all that it has heard, and the element that it draws into. */
export function playerWithView() {
  const player = streams.player()
  const view = document.createElement('div')
  const heard: string[] = []
  for (const event of ['playing', 'lag', 'noData', 'disconnected', 'closed'] as const) player.on(event, () => heard.push(event))
  onTestFinished(player.stop)
  player.show(view)
  return Object.assign(player, { heard, view })
}

/** The player of a viewer who has been let in. */
export async function watching(roomNumber: string, memberId: number | string) {
  const player = playerWithView()
  await player.play(streamAddresses(roomNumber, memberId, 'play').flv)
  return player
}
