/** The interactive room's two sides: a live room with a stage, and the popups that follow its linking. */
import { isOk, quietly } from '@/core/answers'
import { useCamera } from '@/features/live/camera/camera'
import { interactiveRoomOf, MemberLiveState } from '@/features/live/entry/api'
import { useGivingWay } from '@/features/live/player/givingWay'
import { useAnchorRoom } from '@/features/live/room/anchorRoom'
import { INTERACTIVE_ANCHOR, INTERACTIVE_VIEWER } from '@/features/live/room/hosts'
import { useViewerRoom } from '@/features/live/room/viewerRoom'
import { CoHosting } from '@/features/live/stage/coHosting'
import { WatchedCoHosts } from '@/features/live/stage/coHosts'
import { PUT_OUT, useMedia } from '@/features/live/stage/media'
import { MicHost } from '@/features/live/stage/micHost'
import { Stage } from '@/features/live/stage/stage'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { readJson } from '@/platform/routes'
import { showWhile, useViewerStage } from './viewerStage'

/** Behind the pictures. */
export const GROUND = 'linear-gradient(90deg, #231838, #191e3b)'

const AUDIENCE_AFTER_CARD = 100

export function useInteractiveViewer() {
  const page = usePage()
  const { roomId, member_id } = page.query
  const room = useViewerRoom(INTERACTIVE_VIEWER, { roomId, anchorId: member_id })
  const viewing = useViewerStage(room, useMedia(), {
    cameraAtFirst: true,
    async isOver() {
      const answer = await quietly(interactiveRoomOf({ member_id: room.ownerId }))
      return !!answer && isOk(answer) && !same(answer.data?.is_live, MemberLiveState.onAir)
    },
    ended: () => room.showEnded(),
  })
  room.entry.on('granted', async () => {
    await room.arrival
    await viewing.watchShow()
  })
  useGivingWay(
    () => viewing.stage.stepDown(),
    () => room.entry.comeBack(),
  )
  // Whoever was watching reads that it is over, whichever service says so first.
  room.group.when('gone', () => viewing.stage.state === 'inside' && room.showEnded())
  room.anchor.on('introduced', () => page.later(AUDIENCE_AFTER_CARD, () => room.audience.refresh()))
  return { room, ...viewing, coHosts: new WatchedCoHosts(room.group, viewing.stage) }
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
  const stage: Stage = (room.stage = new Stage(room.group, media))
  const host = (room.micHost = new MicHost(room.group, stage))
  const coHosting = (room.coHosting = new CoHosting(room.group, stage))
  const { popups } = room

  stage.on('putOut', how => {
    void toast(PUT_OUT[how])
    if (how === 'closed') return room.leave()
    // Where the anchor has come in on another page, the show goes on there.
    return how === 'lost' ? room.interrupted() : room.exit()
  })

  host.on('invited', () => popups.close('AudienceLianMai'))
  coHosting.on('invited', () => popups.close('AnchorLianMai', 'AnchorClone'))
  coHosting.on('ended', () => popups.close('AnchorClone', 'Anchor_Modal'))
  showWhile(room, 'Modal_Anchor_Lianmai', () => !!coHosting.invitation)

  return { room, stage, host, coHosting }
}
