/** Other people in a live room, each with the room's own classes over a client and a connection of their own. */
import { signatureOf } from '@server/messaging/accounts'
import { beginShow, letIn, type Room, roomOf, type ShowKind } from '@server/world/live/lives'
import { sayInRoom } from '@server/world/live/talk'
import { onTestFinished } from 'vitest'
import { RoomGroup } from '@/features/live/group/group'
import type { Clock } from '@/features/live/group/timers'
import { type Host, INTERACTIVE_ANCHOR, INTERACTIVE_VIEWER, PLAYER, PUSHER, type ViewerHost } from '@/features/live/room/hosts'
import { useViewerRoom, type ViewerRoom } from '@/features/live/room/viewerRoom'
import { CoHosting } from '@/features/live/stage/coHosting'
import { WatchedCoHosts } from '@/features/live/stage/coHosts'
import { MicGuest } from '@/features/live/stage/micGuest'
import { MicHost } from '@/features/live/stage/micHost'
import { Stage } from '@/features/live/stage/stage'
import { addScreens } from '@/platform/pages'
import { rtc } from '@/platform/rtc'
import { CLIENT, showPart, type Start } from './app'
import { peer } from './peers'

/** After so long every gate of a room is open. */
export const GATES_OPEN = 9500

const PLAYER_PAGE = '/pages/live_broadcast/livePlayer/livePlayer'

export const clock: Clock = {
  later(ms, fn) {
    const timer = setTimeout(fn, ms)
    return () => clearTimeout(timer)
  },
  every(ms, fn) {
    const timer = setInterval(fn, ms)
    return () => clearInterval(timer)
  },
}

/** A member's end of an anchor's group, not yet in it. Their requests go out under the app's login. */
export async function groupOf(
  memberId: number,
  anchorId: number,
  { group: rules, kind }: Pick<Host, 'group' | 'kind'>,
  room = roomOf(anchorId)!,
) {
  const im = await peer(String(memberId))
  const group = new RoomGroup({ id: room.number, im, clock, rules, broadcast: { kind } })
  onTestFinished(() => group.leave())
  return group
}

/** The group of an anchor whose show runs. */
export async function showOf(anchorId: number, kind: ShowKind = 'pushed', fields = {}, room = roomOf(anchorId)!) {
  const group = await groupOf(anchorId, anchorId, kind === 'pushed' ? PUSHER : INTERACTIVE_ANCHOR, room)
  group.broadcast.recordId = beginShow(room, kind).id
  await group.create(room.title)
  await group.open({ fields })
  return group
}

const stageOf = (group: RoomGroup) => new Stage(group, rtc.room('live'), async () => signatureOf(group.myId))

/** The anchor of an interactive room, sending sound and picture. */
export async function anchorOnAir(anchorId: number, room?: Room) {
  const group = await showOf(anchorId, 'interactive', INTERACTIVE_ANCHOR.show.fields, room)
  const stage = stageOf(group)
  const parts = { group, stage, host: new MicHost(group, stage), coHosting: new CoHosting(group, stage) }
  await Promise.all([stage.media.camera({}), stage.media.microphone({})])
  await stage.enter('anchor')
  return { ...parts, asCandidate: { userId: group.myId, roomId: group.id, nickName: `主播${anchorId}`, faceUrl: '' } }
}

/** A viewer who has been let into an anchor's interactive room. */
export async function viewerOf(anchorId: number, memberId: number, rules = { cameraAtFirst: true }) {
  const group = await groupOf(memberId, anchorId, INTERACTIVE_VIEWER)
  const stage = stageOf(group)
  const parts = { group, stage, guest: new MicGuest(group, stage, rules), coHosts: new WatchedCoHosts(group, stage) }
  letIn(roomOf(anchorId)!, memberId)
  group.listen()
  await group.join()
  await stage.enter('audience')
  return parts
}

/** The app's member as a viewer of member 3's pushed show, in a room without a screen, and the anchor's end of the group. */
export async function watchingShow(o: Start & { host?: ViewerHost; gateOpen?: boolean } = {}) {
  const app = await showPart(() => null, { as: CLIENT, ...o })
  const anchor = await showOf(3)
  let room!: ViewerRoom
  const page = { setup: () => ((room = useViewerRoom(o.host ?? PLAYER, { roomId: anchor.id })), () => null) }
  addScreens({ [PLAYER_PAGE]: async () => ({ default: page }) })
  await app.open(PLAYER_PAGE)
  await app.wait(o.gateOpen === false ? 0 : GATES_OPEN)
  const act = async (deed: () => unknown) => (await deed(), app.wait())
  /** Speaks into the room as the system account. */
  const announce = (what: Parameters<typeof sayInRoom>[1]) => act(() => sayInRoom(roomOf(3)!, what))
  return { app, act, announce, anchor, room }
}
