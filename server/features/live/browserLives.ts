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
import { drop } from '@server/world/state'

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

const inUseIn = (room: Room) => room.documents!.filter(({ inUse }) => inUse)

/** Where the anchor is among the documents in use: at the start if the shown one is out of use. */
function placeIn(room: Room) {
  const { document, slide = 0 } = room.shown ?? {}
  const place = inUseIn(room).findIndex(({ id }) => id === document)
  return place < 0 ? { more_lex: 0, currentSlide: 0 } : { more_lex: place, currentSlide: slide }
}

/** Whether the member may see the documents. Before the live begins, everybody may who has nothing left to pay. */
function mayWatch(room: Room, member: Member) {
  if (room.anchorId === member.id) return true
  if (room.show) return verdictOn(room, 'interactive', member).is === 'granted'
  return !room.access.coins || holdsTicket(member, scheduledLive(room.liveId)!.appointment)
}

forMembers(slides.slideFiles, ({ status, appointment_id }, member) => {
  const room = roomOfLive(appointment_id)
  if (!room) return NO_ROOM
  if (!mayWatch(room, member)) return refuse('请先购买该直播')
  const wanted = status === String(FileStatus.inUse) ? inUseIn(room) : room.documents!
  return { data: wanted.map(rowOf), count: wanted.length, ...placeIn(room) }
})

forMembers(slides.changeSlideFile, ({ id, status }, member) => {
  const room = allRooms().find(({ documents }) => documents?.some(one => same(one.id, id)))
  if (!room) return refuse('课件不存在')
  if (room.anchorId !== member.id) return ONLY_THE_ANCHOR
  const documents = room.documents!
  const chosen = documents.find(one => same(one.id, id))!
  if (status === '9') return void drop(documents, one => one === chosen)
  const inUse = status === String(FileStatus.inUse)
  if (inUse && !chosen.inUse && inUseIn(room).length >= MOST_IN_USE) return refuse('最多只能添加5个课件')
  chosen.inUse = inUse
})

interface Shown {
  type?: string
  more_lex?: number
  currentSlide?: number
}

/** Keeps the slide for those who come later, and adds the ids in use, by which the others notice that their list is old. */
function turnTo(room: Room, said: Shown) {
  const documents = inUseIn(room)
  const document = documents[Number(said.more_lex)]?.id
  room.shown = document ? { document, slide: Number(said.currentSlide) || 0 } : undefined
  return { ...said, files: documents.map(({ id }) => id).join() }
}

/** What an anchor may have put into the room. */
const SHOWN = ['Previewppt', 'Prexain']

forAnchor(slides.sendToRoom, 'roomnumber', ({ data }, room) => {
  const said = readJson<Shown>(data)
  if (!said || !SHOWN.includes(said.type ?? '')) return refuse('消息格式不正确')
  const isSlide = said.type === 'Previewppt' && room.documents
  sayInGroup(SYSTEM_ACCOUNT, room.number, custom(isSlide ? turnTo(room, said) : said))
})
