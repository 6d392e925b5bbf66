/** Where members can be together, without their apps. Each way in gives the way out. */
import localServer from '@server/index'
import { accountOf, signatureOf } from '@server/messaging/accounts'
import { enterPresence, leavePresence } from '@/features/chat/window/api'
import { presenceKey, toMember } from '@/features/kit/sending/targets'
import { ask } from './asking'

const LINE = { send() {}, close() {} }

export function entersMeeting(id: number, roomId: string) {
  const socket = localServer.connect('/socket/rtc', { ...LINE })!
  const [userId, pass] = [String(id), `of ${id}`]
  socket.heard(
    JSON.stringify({ say: 'enter', roomId, userId, signature: signatureOf(userId), pass, role: 'anchor', audio: true }),
  )
  return () => socket.closed()
}

export async function opensChat(id: number, peer: number) {
  const there = { position: presenceKey(id, toMember(peer)), tab: `of ${id}` }
  accountOf(String(id)).lines.add({ ...LINE, tab: there.tab })
  await ask(id, enterPresence, there)
  return () => ask(id, leavePresence, there)
}
