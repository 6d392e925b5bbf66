/** The addresses of pushed streams. Each is good for one member, one stream and one direction. */
import { createHmac, randomBytes } from 'node:crypto'
import { type Entry, streamRoom } from '@/platform/rtc/protocol'
import { signatureOf } from '../../messaging/accounts'

const SECRET = randomBytes(32)

/** It ends with the member's logins, as their signature does. */
export const streamKey = ({ roomId, userId, role }: Omit<Entry, 'signature'>) =>
  createHmac('sha256', SECRET)
    .update(`${roomId} ${role} ${signatureOf(userId)}`)
    .digest('hex')

export function streamAddresses(roomNumber: string, memberId: number | string, to: 'push' | 'play') {
  const user = String(memberId)
  const key = streamKey({ roomId: streamRoom(roomNumber), userId: user, role: to === 'push' ? 'anchor' : 'audience' })
  const at = (scheme: string, ending = '') =>
    `${scheme}://local/live/${roomNumber}${ending}?${new URLSearchParams({ user, key })}`
  return { flv: at('http', '.flv'), rtmp: at('rtmp'), webrtc: at('webrtc') }
}
