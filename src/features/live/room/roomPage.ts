import { onScopeDispose, provide } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { useTalkingPage } from '@/features/kit/roomEntry/talkingPage'
import { RoomGroup } from '@/features/live/group/group'
import { events } from '@/platform/events'
import { withdrawQuestion } from '@/platform/feedback'
import { type Im, im } from '@/platform/im'
import { usePage } from '@/platform/pages'
import type { Host } from './hosts'
import { type LiveRoom, roomKey } from './room'

/** Which room, as the page's address names it. */
export interface RoomAddress {
  roomId: Numeric | undefined
  anchorId?: Numeric
  appointmentId?: Numeric
  flowNumber?: string
  /** The page's own client, in place of the app's. */
  im?: Im
  /** Logs the client in, where the page does that itself. */
  login?: () => Promise<unknown>
  /** The page is more than the room, and outlives it. */
  staysWithoutRoom?: boolean
}

/** What every page with a live room does: the screen stays on, and the room ends with the page or with the login. */
export function useRoomPage(host: Host, address: RoomAddress) {
  const page = usePage()
  const { leave } = useTalkingPage()
  const { roomId = '', anchorId, appointmentId, flowNumber } = address
  const group = new RoomGroup({
    id: roomId,
    im: address.im ?? im,
    login: address.login ?? (address.im ? undefined : () => handleLogin(currentMember())),
    clock: page,
    rules: host.group,
    broadcast: { kind: host.kind, appointmentId, flowNumber },
    expectedOwner: anchorId,
  })

  return {
    page,
    group,
    /** At once, or when the page is in front again. */
    leavePage: leave,

    /** Hands the room to the page's components, and opens it. `end` leaves the room, but not the page. */
    host<Room extends LiveRoom>(room: Room, end: () => unknown) {
      provide(roomKey, room)
      onScopeDispose(end)
      group.when('over', () => page.isOnTop() && withdrawQuestion())
      // After an expired token the page is only hidden: it must not come back without its room.
      events.on('login_ended', () => {
        if (address.im || group.isOver) return
        group.leave()
        if (!address.staysWithoutRoom) page.onShow(() => leave())
      })
      room.open()
      return room
    },
  }
}
