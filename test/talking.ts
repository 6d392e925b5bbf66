import { signatureOf } from '@server/messaging/accounts'
import { onTestFinished } from 'vitest'
import { rtc, type Scene } from '@/platform/rtc'
import type { Role } from '@/platform/rtc/protocol'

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
