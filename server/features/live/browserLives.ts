/** Lives that an anchor runs from a browser: whether one has begun, its documents, and what its anchor shows to the room. */
import * as api from '@/features/live/entry/api'
import * as slides from '@/features/live/show/api'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { answer, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { custom, sayInGroup, SYSTEM_ACCOUNT } from '@server/messaging/chats'
import type { Member } from '@server/world/account/members'
import { scheduledLive } from '@server/world/live/appointments'
import { verdictOn } from '@server/world/live/admission'
import { allRooms, type Room, roomByNumber, roomOfLive, type SlideDocument } from '@server/world/live/lives'
import { forAnchor, NO_ROOM, ONLY_THE_ANCHOR } from '@server/world/live/talk'
import { holdsTicket } from '@server/world/orders/seats'

// The consoles ask for a login of their own.
examples({
  '/pages/live_broadcast/pc_livePlayer/pc_beginshow': { as: '13800000003', visitors: true },
  '/pages/live_broadcast/pc_livePlayer/pc_beginshow2': { as: '13800000003', visitors: true },
})

const OVER = 3
const { BrowserLiveState } = api
const { FileStatus } = slides
const MOST_IN_USE = 5

answer(api.browserLiveState, ({ group_id }) => {
  const room = roomByNumber(group_id)
  if (!room?.liveId) return NO_ROOM
  if (room.show) return { data: BrowserLiveState.onAir }
  return { data: scheduledLive(room.liveId)?.appointment.show ? OVER : BrowserLiveState.waiting }
})

const rowOf = ({ id, title, inUse, slides: imagelist }: SlideDocument) => ({
  id,
  title,
  status: inUse ? FileStatus.inUse : FileStatus.ready,
  imagelist,
})

/** Of a live that hasn't begun, whoever needn't pay for it any more. */
function mayWatch(room: Room, member: Member) {
  if (room.anchorId === member.id) return true
  if (room.show) return verdictOn(room, 'interactive', member).is === 'granted'
  return !room.access.price || holdsTicket(member, scheduledLive(room.liveId)!.appointment)
}

forMembers(slides.slideFiles, ({ status, appointment_id }, member) => {
  const room = roomOfLive(appointment_id)
  if (!room) return NO_ROOM
  if (!mayWatch(room, member)) return refuse('请先购买该直播')
  const wanted = room.documents!.filter(({ inUse }) => status !== String(FileStatus.inUse) || inUse)
  return { data: wanted.map(rowOf), count: wanted.length }
})

forMembers(slides.changeSlideFile, ({ id, status }, member) => {
  const room = allRooms().find(({ documents }) => documents?.some(one => same(one.id, id)))
  if (!room) return refuse('课件不存在')
  if (room.anchorId !== member.id) return ONLY_THE_ANCHOR
  const documents = room.documents!
  const chosen = documents.find(one => same(one.id, id))!
  if (status === '9') return void documents.splice(documents.indexOf(chosen), 1)
  const inUse = status === String(FileStatus.inUse)
  if (inUse && !chosen.inUse && documents.filter(one => one.inUse).length >= MOST_IN_USE) return refuse('最多只能添加5个课件')
  chosen.inUse = inUse
})

/** What an anchor may have put into the room. */
const SHOWN = ['Previewppt', 'Prexain']

forAnchor(slides.pageTurningnew, 'roomnumber', ({ data }, room) => {
  const said = readJson<{ type?: string }>(data)
  if (!said || !SHOWN.includes(said.type ?? '')) return refuse('消息格式不正确')
  sayInGroup(SYSTEM_ACCOUNT, room.number, custom(said))
})
