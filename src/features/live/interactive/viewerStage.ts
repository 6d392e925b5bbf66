import { ref, watch, type WatchSource } from 'vue'
import { NO_CONNECTION } from '@/core/loading'
import type { PopupName } from '@/features/live/room/popups'
import type { LiveRoom } from '@/features/live/room/room'
import type { ViewerRoom } from '@/features/live/room/viewerRoom'
import { PUT_OUT } from '@/features/live/stage/media'
import { type GuestRules, MicGuest } from '@/features/live/stage/micGuest'
import { Stage } from '@/features/live/stage/stage'
import { PlatformError } from '@/platform/basics'
import { agrees, toast } from '@/platform/feedback'
import type { RtcRoom } from '@/platform/rtc'

/** The code of an entry that the viewer has called off. */
const LEFT = 'left'

export const showWhile = ({ popups }: LiveRoom, name: PopupName, holds: WatchSource<boolean>) =>
  watch(holds, open => popups.toggle(name, open))

interface StageRules extends GuestRules {
  /** True only when the server says so, and not when its reply is lost. */
  isOver(): Promise<boolean>
  ended(): unknown
}

/** A viewer before a room's stage: the pictures that they get, and the way to a seat of their own. */
export function useViewerStage(room: ViewerRoom, media: RtcRoom, rules: StageRules) {
  const stage = (room.stage = new Stage(room.group, media))
  const guest = (room.micGuest = new MicGuest(room.group, stage, rules))
  /** Why there is no picture. */
  const failure = ref('')

  async function watchShow() {
    // Entering would close the anchor's other page, which sends the show.
    if (room.ownerId === room.group.myId) return void (failure.value = '不能观看自己的直播')
    failure.value = ''
    try {
      await stage.enter('audience')
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      if (!room.group.isOver && error.code !== LEFT) void toast((failure.value = error.message))
    }
  }

  const lacksAnchor = () => stage.state === 'inside' && !stage.seatOf(room.ownerId)
  /** An anchor whose page loads anew, or whose line breaks, is awaited for a while. */
  async function missAnchor() {
    if (lacksAnchor() && (await rules.isOver()) && lacksAnchor()) rules.ended()
  }
  stage.on('went', missAnchor)
  room.group.when('poll', missAnchor)
  stage.on('putOut', how =>
    how === 'closed' ? rules.ended() : (failure.value = how === 'lost' ? NO_CONNECTION : PUT_OUT.kickedOut),
  )

  /** Asks first where the camera opens too, since the button shows only a microphone. */
  async function apply() {
    if (room.entry.state === 'granted' && stage.state !== 'inside') return void toast(failure.value || '正在进入直播，请稍候')
    const isAsked = rules.cameraAtFirst && guest.state === 'idle' && !guest.obstacle
    if (!isAsked || (await agrees('主播接受后，您的摄像头和麦克风会一起打开。确定申请连麦吗？'))) guest.apply()
  }

  guest.on('waiting', () => room.popups.open('Modal_use_wo_Lianmai'))
  watch(
    () => guest.state === 'applied' && !guest.invitation,
    waits => waits || room.popups.close('Modal_use_wo_Lianmai'),
  )
  showWhile(room, 'Modal_user_Lianmai', () => !!guest.invitation)

  return { stage, guest, apply, failure, watchShow }
}
