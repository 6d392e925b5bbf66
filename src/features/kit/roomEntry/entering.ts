import { succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { createRoom } from './api'

export const ROOM_PAGE = '/pages/trtcMeeting/trtcMeeting'

/**
 * The note with which a button opens a room or places a call. No address can carry it: opened by a link, after a
 * reload or under another login, those pages ask before they open the microphone.
 */
export const BY_TAP = { byTap: true }

async function newRoom(sn: string) {
  const answer = await withLoading('加载中', createRoom({ sn }))
  if (succeeded(answer)) return answer.number || void toast(UNREADABLE)
}

/** Opens an order's room, which is created first where `roomId` names none. `mic`: the voice room of a link-mic order. */
export const enterRoom = oneAtATime(async (order: { sn: string; roomId?: Numeric | null; mic?: boolean }) => {
  const { sn, mic } = order
  const opener = pages.stack().at(-1)
  const roomId = Number(order.roomId) > 0 ? order.roomId : await newRoom(sn)
  // A room opens the microphone: never for somebody who has left meanwhile.
  if (!roomId || opener !== pages.stack().at(-1)) return
  const query = { camera: false, sound: false, roomId, sn, mic: mic ? 1 : null }
  pages.open(ROOM_PAGE, query, { note: BY_TAP })
})
