/** The interactive room's two sides: a live room with a stage, and the popups that follow its linking. */
import { ref, watch, type WatchSource } from 'vue'
import { NO_CONNECTION } from '@/core/loading'
import { TAP_FOR_SOUND } from '@/features/kit/roomEntry/talkingPage'
import { useCamera } from '@/features/live/camera/camera'
import { useAnchorRoom } from '@/features/live/room/anchorRoom'
import { INTERACTIVE_ANCHOR, INTERACTIVE_VIEWER } from '@/features/live/room/hosts'
import type { PopupName } from '@/features/live/room/popups'
import type { LiveRoom } from '@/features/live/room/room'
import { useViewerRoom } from '@/features/live/room/viewerRoom'
import { CoHosting } from '@/features/live/stage/coHosting'
import { WatchedCoHosts } from '@/features/live/stage/coHosts'
import { MicGuest } from '@/features/live/stage/micGuest'
import { MicHost } from '@/features/live/stage/micHost'
import { Stage } from '@/features/live/stage/stage'
import { PlatformError } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { readJson } from '@/platform/routes'
import { rtc, type RtcRoom } from '@/platform/rtc'

/** Behind the pictures. */
export const GROUND = 'linear-gradient(90deg, #231838, #191e3b)'

const AUDIENCE_AFTER_CARD = 100
const ELSEWHERE = '你在别的地方已登录'

function useMedia() {
  const media = rtc.room('live')
  media.on('reconnecting', () => toast('请检查网络连接是否正常'))
  media.on('autoplayBlocked', () => toast(TAP_FOR_SOUND, { ms: 4000 }))
  return media
}

const setStage = (room: LiveRoom, media: RtcRoom) => (room.stage = new Stage(room.group, media))

const showWhile = ({ popups }: LiveRoom, name: PopupName, holds: WatchSource<boolean>) =>
  watch(holds, open => popups.toggle(name, open))

export function useInteractiveViewer() {
  const page = usePage()
  const { roomId, member_id } = page.query
  const room = useViewerRoom(INTERACTIVE_VIEWER, { roomId, anchorId: member_id })
  const stage = setStage(room, useMedia())
  const guest = (room.micGuest = new MicGuest(room.group, stage, { cameraAtFirst: true }))
  /** Why there is no picture. */
  const failure = ref('')

  async function watchShow() {
    // Entering would take the place of the page that sends the show.
    if (room.ownerId === room.group.myId) return void (failure.value = '不能观看自己的直播')
    failure.value = ''
    try {
      await stage.enter('audience')
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      if (!room.group.isOver) void toast((failure.value = error.message))
    }
  }

  room.entry.on('granted', watchShow)
  room.anchor.on('introduced', () => page.later(AUDIENCE_AFTER_CARD, () => room.audience.refresh()))
  stage.on('went', ({ userId }) => userId === room.ownerId && room.showEnded())
  stage.on('putOut', how => (how === 'closed' ? room.showEnded() : (failure.value = how === 'lost' ? NO_CONNECTION : ELSEWHERE)))

  guest.on('waiting', () => room.popups.open('Modal_use_wo_Lianmai'))
  watch(
    () => guest.state === 'applied' && !guest.invitation,
    waits => waits || room.popups.close('Modal_use_wo_Lianmai'),
  )
  showWhile(room, 'Modal_user_Lianmai', () => !!guest.invitation)

  return { room, stage, guest, coHosts: new WatchedCoHosts(room.group, stage), failure, watchShow }
}

export function useInteractiveAnchor() {
  const { roomId, data, roomtype, roomtypegroup } = usePage().query
  const record = readJson<Record<string, unknown>>(data) ?? {}
  const textOf = (field: string) => (typeof record[field] === 'string' ? record[field] : undefined)
  const media = useMedia()
  const room = useAnchorRoom(INTERACTIVE_ANCHOR, {
    roomId,
    camera: useCamera(media, 'room'),
    sender: { stopSending: () => stage.stepDown() },
    send: () => stage.enter('anchor'),
    setup: {
      title: textOf('title') ?? '正在直播',
      cover: textOf('backcloth'),
      introduction: textOf('description'),
      roomtype,
      roomtypegroup,
    },
  })
  const stage: Stage = setStage(room, media)
  const host = (room.micHost = new MicHost(room.group, stage))
  const coHosting = (room.coHosting = new CoHosting(room.group, stage))
  const { popups } = room

  stage.on('putOut', how => {
    void toast(how === 'kickedOut' ? ELSEWHERE : '当前无法连接网络')
    // Where the anchor has come in on another page, the show goes on there.
    return how === 'kickedOut' ? room.exit() : room.leave()
  })

  host.on('invited', () => popups.close('AudienceLianMai'))
  coHosting.on('invited', () => popups.close('AnchorLianMai', 'AnchorClone'))
  coHosting.on('ended', () => popups.close('AnchorClone', 'Anchor_Modal'))
  showWhile(room, 'Modal_Anchor_Lianmai', () => !!coHosting.invitation)

  return { room, stage, host, coHosting }
}
