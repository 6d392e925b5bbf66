/**
 * Every anchor has one live room for the phone, and one more for each live that they run from a browser. A room runs one
 * show at a time.
 */
import { toFen } from '@/core/money'
import { same } from '@/platform/basics'
import { refreshScreensOf } from '../../messaging/pushes'
import { video } from '../../samples/addresses'
import { areApart } from '../account/blocks'
import { whenGone } from '../account/departures'
import { memberById } from '../account/members'
import { seededPast } from './pastSeeds'
import { seededProducts } from './productSeeds'
import { browserRoomFor, seededRooms } from './seeds'
import { daysAgo, drop, nextId, state } from '../state'

export type ShowKind = 'pushed' | 'interactive'

/** What the entry asks of a viewer. */
export interface Access {
  /** The price. That of an announced live may have decimals. */
  coins: number
  password: string
  /** Codes of `ENTRY_GROUPS`. None: everybody. */
  groups: string[]
}

/** One member's reservation of a live. */
export interface Booking {
  id: number
  memberId: number
  /** The app's account in their calendar. */
  calendarId: string
}

export interface Appointment {
  id: number
  kind: ShowKind
  title: string
  /** Unix seconds. */
  at: number
  roomtype: number
  roomtypegroup: number
  cover?: string
  introduction?: string
  /** Codes of `ENTRY_GROUPS`. With any, it is a meeting. */
  groups?: string[]
  /** In fen. A pushed live that a phone has announced has none. */
  price?: number
  password?: string
  /** Pictures, one for each page. */
  courseware?: string[]
  /** Where it is anchored from a browser, which has a room of its own. */
  roomNumber?: string
  /** The app's account in the anchor's calendar. */
  calendarId?: string
  bookedBy?: Booking[]
  /** The show as which it takes place, once it has begun. */
  show?: Show
}

/** One member's stay in a show, from the first knock on. */
export interface Visit {
  id: number
  /** Unix seconds. */
  cameAt: number
  /** While they are away. */
  leftAt?: number
  letIn?: boolean
  /** When they first got in. Unix seconds. */
  signedInAt?: number
  paid?: boolean
  /** What they paid, in fen; nothing for a ticket. */
  fen?: number
  shared?: boolean
}

/** What is left of a show. No picture is kept: sample videos stand in for it. */
export interface Recording {
  /** Not that of its show. */
  id: number
  /** Only the anchor sees that there is one. */
  hidden?: boolean
  /** What it costs, in fen. */
  fen: number
  password: string
  /** Codes of `ENTRY_GROUPS`. None: everybody. */
  groups: string[]
  videos: string[]
  /** Who has watched it since. */
  viewings: { id: number; memberId: number; cameAt: number; leftAt?: number }[]
}

/** What was said in a room. `id` is the message's. */
export interface KeptLine {
  id: string
  memberId: number
  text: string
  at: number
  /** A notice about the room itself. */
  system?: boolean
}

/** A document whose pages are the slides of a live. */
export interface SlideDocument {
  id: number
  title: string
  inUse?: boolean
  /** Pictures. */
  slides: string[]
}

export interface Show {
  /** Its `record_id`. */
  id: number
  roomNumber: string
  kind: ShowKind
  title: string
  roomtype: number
  /** Unix seconds. */
  begunAt: number
  endedAt?: number
  /** A video that plays in place of a pushed stream. */
  loop?: string
  /** As the anchor's page reports them. */
  figures: { likes: number; visitors: number; mostOnline: number }
  /** By member. */
  visits: Map<number, Visit>
  /** Whoever has paid for it, there or before. */
  ticketHolders: Set<number>
  /** The chat, oldest first. */
  lines: KeptLine[]
  /** From its lucky bags. */
  wins: { memberId: number; coins: number; at: number }[]
  coursewareOpened?: boolean
  /** While its anchor is gone without having closed it: the timer that will, and when. Unix seconds. */
  deserted?: { timer: ReturnType<typeof setTimeout>; until: number }
  /** It ended because its anchor didn't come back in time. */
  cutOff?: boolean
  /** It was announced: whoever pays for it gets a ticket, which holds until the announced live has taken place. */
  isAnnounced?: boolean
  /** It continues a live that had run long enough: however early it ends, nobody waits for more. */
  isSequel?: boolean
  /** From its end on. */
  recording?: Recording
}

export interface Room {
  /** Also the name of its stream, and the id of its group and its real-time room. */
  number: string
  /** Of the stream that its anchor pushes. */
  flowNumber: string
  anchorId: number
  title: string
  cover: string
  introduction: string
  topic: string
  access: Access
  /** Why nobody is let in. */
  barred?: string
  announcements: string[]
  /** Pictures, one for each page. */
  courseware: string[]
  admins: Set<number>
  /** By member: until when, in Unix seconds. A mute outlasts their stay, and the show. */
  mutes: Map<number, number>
  appointments: Appointment[]
  /** The one that runs. */
  show?: Show
  /** The scheduled live for which alone this room exists; only rooms that are anchored from a browser have one. */
  liveId?: number
  documents?: SlideDocument[]
  /** The slide that the anchor shows, out of `documents`. */
  shown?: { document: number; slide: number }
  /** What people write while they wait for the room's live to begin. */
  before?: KeptLine[]
}

/** Each anchor's room for the phone; `allRooms` also holds those that are anchored from a browser. */
export const rooms = state<Room[]>(seededRooms)
export const roomOf = (anchorId: unknown) => rooms().find(room => same(room.anchorId, anchorId))

const browserRooms = state<Room[]>(() =>
  rooms().flatMap(home =>
    home.appointments.flatMap(live => (live.roomNumber ? browserRoomFor(home, live, live.roomNumber) : [])),
  ),
)
export const allRooms = () => [...rooms(), ...browserRooms()]
export const roomOfLive = (appointmentId: unknown) => browserRooms().find(({ liveId }) => same(liveId, appointmentId))

/** A live that may begin on a phone too has a room of its own only once its anchor looks for it at a computer. */
export function roomAtComputer(home: Room, live: Appointment) {
  const known = roomOfLive(live.id)
  if (known) return known
  const room = browserRoomFor(home, live, String(61_000_000 + live.id))
  browserRooms().push(room)
  return room
}
/** What was recorded there moves to its anchor's own room. */
export function closeRoomOf({ id }: Appointment) {
  const room = roomOfLive(id)
  if (!room) return
  for (const show of endedShows()) if (show.roomNumber === room.number) show.roomNumber = roomOf(room.anchorId)!.number
  drop(browserRooms(), one => one === room)
}

export const roomByNumber = (number: string) => allRooms().find(room => room.number === number)
export const roomOfFlow = (flowNumber: string) => rooms().find(room => room.flowNumber === flowNumber)
/** The room in which that show runs. */
export const roomOfRecord = (recordId: unknown) => allRooms().find(room => room.show && same(room.show.id, recordId))
/** The room from which the anchor sends, if they do. */
export const roomOnAir = (anchorId: unknown) => allRooms().find(room => room.show && same(room.anchorId, anchorId))

/** The newest first. */
export const endedShows = state<Show[]>(seededPast)

/** Whoever had to pay or give a password for the show has to for its recording too, until its anchor changes that. */
const newRecording = ({ anchorId, access }: Room): Recording => ({
  id: nextId(),
  fen: toFen(access.coins),
  password: access.password,
  groups: access.groups,
  videos: [video(anchorId)],
  viewings: [],
})

/** The app suggests "…正在直播" as a live's title, which no longer holds of its recording. */
const pastTitle = ({ title }: Show, announced: Appointment | undefined) =>
  title.endsWith('正在直播') ? (announced?.title ?? title.replace(/正在直播$/, '直播')) : title

/** Its anchor may still go on with it, and whoever has paid for it needn't pay again. */
export const isToBeContinued = ({ cutOff, endedAt = 0 }: Show) => !!cutOff && endedAt > daysAgo(1)

const LEAST_SECONDS = 600
/** It ended in its first minutes, or before its time had come: whoever has paid for it still waits. */
export const hasBrokenOff = ({ begunAt, endedAt = Infinity, isSequel }: Show, { at } = { at: 0 }) =>
  !isSequel && endedAt < Math.max(at, begunAt + LEAST_SECONDS)

/** What the show was announced as. */
export const announcementOf = (show: Show) =>
  rooms()
    .flatMap(({ appointments }) => appointments)
    .find(one => one.show === show)

/** Gives the live as which it was announced. */
function end(room: Room, show: Show) {
  const announced = announcementOf(show)
  const endedAt = daysAgo(0)
  for (const visit of show.visits.values()) visit.leftAt ??= endedAt
  endedShows().unshift(Object.assign(show, { endedAt, title: pastTitle(show, announced), recording: newRecording(room) }))
  room.show = undefined
  if (announced && hasBrokenOff(show, announced)) announced.show = undefined
  // Pages that still offer this live are read again.
  const booked = announced?.bookedBy ?? []
  const awaited = [...show.visits.keys(), ...show.ticketHolders, ...booked.map(({ memberId }) => memberId)]
  new Set(awaited).forEach(refreshScreensOf)
  return announced
}

/** The anchor's own room also loses the name and the terms of the show: the next one has its own. */
export function closeShow(room: Room) {
  if (!room.show) return
  const announced = end(room, room.show)
  if (room.liveId) return
  room.access = { coins: 0, password: '', groups: [] }
  if (announced) room.title = `${memberById(room.anchorId)!.nickname}的直播间`
}

export function beginShow(room: Room, kind: ShowKind, roomtype = 0): Show {
  if (room.show) end(room, room.show)
  // Viewers of the last show may still have its end on their screens.
  const last = endedShows().find(({ roomNumber }) => roomNumber === room.number)
  last?.visits.forEach((_, memberId) => refreshScreensOf(memberId))
  return (room.show = {
    id: nextId(),
    roomNumber: room.number,
    kind,
    title: room.title,
    roomtype,
    begunAt: daysAgo(0),
    figures: { likes: 0, visitors: 0, mostOnline: 1 },
    visits: new Map(),
    ticketHolders: new Set(),
    lines: room.before?.splice(0) ?? [],
    wins: [],
  })
}

export function visitOf({ visits }: Show, memberId: number) {
  if (!visits.has(memberId)) visits.set(memberId, { id: nextId(), cameAt: daysAgo(0) })
  return visits.get(memberId)!
}

/** Into the running show. */
export function letIn(room: Room, memberId: number) {
  const visit = visitOf(room.show!, memberId)
  visit.signedInAt ??= daysAgo(0)
  visit.paid ||= room.show!.ticketHolders.has(memberId)
  return Object.assign(visit, { letIn: true, leftAt: undefined })
}

/** Somebody who watches without a login. No member's id begins so. */
const VISITOR = 'visitor'
export const newVisitor = () => `${VISITOR}${nextId()}`

/** Its stream may be watched by anybody. */
export const isOpenToVisitors = ({ show, barred, access }: Room) =>
  show?.kind === 'pushed' && !barred && !access.coins && !access.password && !access.groups.length

/** One of them has blocked the other. Who has paid for the show keeps it. */
export const isUnwelcome = ({ anchorId, show }: Room, memberId: number) =>
  areApart(anchorId, memberId) && !show?.visits.get(memberId)?.paid && !show?.ticketHolders.has(memberId)

/** The anchor always is. */
export const isLetIn = (room: Room, userId: unknown) =>
  same(room.anchorId, userId) ||
  (!!room.show?.visits.get(Number(userId))?.letIn && !isUnwelcome(room, Number(userId))) ||
  (String(userId).startsWith(VISITOR) && isOpenToVisitors(room))

export const isMuted = (room: Room | undefined, userId: unknown) => (room?.mutes.get(Number(userId)) ?? 0) > daysAgo(0)

/** A live class that is sold by the seat. */
export interface LiveProduct {
  id: number
  anchorId: number
  title: string
  /** In fen. */
  price: number
  thumb: string
  introduction?: string
  running: boolean
  /** When one that isn't running begins. Unix seconds. */
  at?: number
  /** Until when everybody may watch. Unix seconds. */
  freeUntil?: number
  /** The members who needn't pay. */
  guests?: number[]
  /** The words of an offer to watch without paying, once. */
  offer?: string
  bookedBy?: Booking[]
  /** Whoever has bought it may later attend an offline class without paying. */
  retrains?: boolean
}

export const liveProducts = state(seededProducts)
whenGone(({ id }) => drop(liveProducts(), ({ anchorId }) => anchorId === id))
