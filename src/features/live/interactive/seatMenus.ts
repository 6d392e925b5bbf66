/** What a tap on a guest's seat offers. */
import type { MicGuest } from '@/features/live/stage/micGuest'
import type { MicHost } from '@/features/live/stage/micHost'
import type { Seat, Stage } from '@/features/live/stage/stage'
import { actionSheet } from '@/platform/feedback'

async function choose(menu: Record<string, () => unknown>) {
  const chosen = await actionSheet(Object.keys(menu))
  if (chosen !== null) await Object.values(menu)[chosen]!()
}

const muteWords = (muted: boolean) => (muted ? '取消静音' : '静音')

/** The anchor can lift only their own mute, so only that decides what is offered. */
export function anchorsMenu(host: MicHost, stage: Stage, { userId }: Seat) {
  const muted = stage.isSilenced(userId)
  return choose({
    [muteWords(muted)]: () => stage.seatOf(userId) && host.mute(userId, !muted),
    断开连线: () => host.remove(userId),
  })
}

export function ownMenu(guest: MicGuest, { camera }: Seat) {
  const { muted } = guest
  return choose({
    [muteWords(muted)]: () => guest.mute(!muted),
    [camera ? '关闭摄像头' : '打开摄像头']: () => guest.switchCamera(!camera),
    断开连线: () => guest.hangUp(),
  })
}
