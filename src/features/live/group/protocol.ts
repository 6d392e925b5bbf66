/** What the people of a live room tell each other through its group, and how it is written on the wire. */
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import type { Fields, ImMessage, ImProfile, RoomEvent } from '@/platform/im/types'
import { readJson } from '@/platform/routes'

export interface Person {
  userId: string
  nickName: string
  faceUrl: string
}

/** An anchor together with the number of their own room. */
export interface RoomAnchor extends Person {
  roomId: string
}

export const LinkMicRole = {
  invite: 0,
  apply: 1,
  accept: 2,
  hangUp: 5,
  decline: 9,
  withdraw: 11,
  remove: 18,
  mute: 19,
  unmute: 20,
  coHostDropped: 88,
  coHostUnmuted: 97,
  coHostMuted: 98,
  coHostAdded: 99,
} as const

/** Of an `AnchorInvite`. With `joining`, its `roomId` is the user id of the anchor who is about to join. */
export const CallType = { invite: 1, refuse: 2, accept: 3, ended: 4, busy: 5, joining: 6 } as const

/** The anchor's switches, each with its role for on and for off. */
const SWITCHES = { LianmaiChecked: [50, 51], AudienceEffectsChecked: [508, 509] } as const

const CONTROL_BEGINS = '{"type"'
const WHITEBOARD = 'TXWhiteBoardExt'

interface Contents {
  line: { id: string; text: string }
  /** A text of the system account's, or a notice of the server's. */
  official: { id: string; text: string }

  close: { text: string }
  comment_del: { id: string }
  barrage: object
  luckybag: { bag: { lucky_id: Numeric; countdown?: Numeric } }
  luckybag_draw: { winners: { member_id?: Numeric; win_price?: Numeric }[] }
  coupons: { card: { id: Numeric } }
  MuteAllMember: { id: string; on: boolean }

  praise: object
  gift: { gift_id: Numeric; count: number }
  /** This coupon is gone. */
  coupon: { id: Numeric }
  seckill: { type: Numeric; id: Numeric; shelves: Numeric }
  Preview: object
  /** `files`: the ids of those in use, by which a viewer knows that their own list is old. */
  Previewppt: { courseware: number; slide: number; files?: string }
  /** The anchor explains a thing; with the id 0 no longer. */
  Prexain: { type: Numeric; id: Numeric }
  whiteboard: { data: string }
  LianmaiChecked: { on: boolean }
  AudienceEffectsChecked: { on: boolean }
  /** The owner's, about `userId`. */
  anchorSignal: { role: number; userId: string }
  /** Anybody else's: it is about its sender, whomever it names. */
  viewerSignal: { role: number }

  entered: { members: Person[] }
  left: { members: Person[] }
  fields: { fields: Fields }
  dismissed: object

  /** The one message that travels from one anchor to another, outside the group. */
  AnchorInvite: { callType: number; roomId: string; anchors: RoomAnchor[] }
}

export type MessageKind = keyof Contents
type Content = { [Kind in MessageKind]: { kind: Kind } & Contents[Kind] }[MessageKind]
export type LiveRoomMessage<Kind extends MessageKind = MessageKind> = Extract<Content, { kind: Kind }> & { from: Person }

/** Whose word counts. The owner is unknown until the group's profile has been read. */
export interface Authorities {
  systemAccount: string
  ownerId?: string
}

type Written = Record<string, unknown>

const isId = (value: unknown): value is Numeric => typeof value === 'number' || (typeof value === 'string' && value !== '')
const isRecord = (value: unknown): value is Written => !!value && typeof value === 'object'
const recordsIn = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : [])
const textOf = (value: unknown) => (isId(value) ? String(value) : '')
const countOf = (value: unknown) => Math.max(0, Math.trunc(Number(textOf(value))) || 0)

const personOf = ({ userID, nick, avatar }: ImProfile): Person => ({ userId: userID, nickName: nick, faceUrl: avatar })

function readControl({ type, news, data, win_list }: Written, id: string, systemAccount: string): Content | undefined {
  switch (type) {
    case systemAccount:
      return textOf(news) ? { kind: 'official', id, text: textOf(news) } : undefined
    case 'close':
      return { kind: type, text: textOf(news) }
    case 'comment_del':
      return { kind: type, id: textOf(news) }
    case 'barrage':
      return { kind: type }
    case 'luckybag':
      return isRecord(news) && isId(news.lucky_id) ? { kind: type, bag: { ...news, lucky_id: news.lucky_id } } : undefined
    case 'luckybag_draw':
      return { kind: type, winners: recordsIn(win_list) }
    case 'coupons':
      return isRecord(data) && isId(data.id) ? { kind: type, card: { ...data, id: data.id } } : undefined
    case 'MuteAllMember':
      return { kind: type, id, on: same(data, 1) }
  }
}

function readCustom(said: Written, by: { owner: boolean; system: boolean }): Content | undefined {
  const { type, id } = said
  const role = isId(said.role) ? Number(said.role) : NaN
  switch (type) {
    case 'praise':
    case 'Preview':
      return { kind: type }
    case 'gift':
      return isId(said.gift_id) ? { kind: type, gift_id: said.gift_id, count: countOf(said.gift_num) || 1 } : undefined
    case 'coupon':
      return isId(said.name) ? { kind: type, id: said.name } : undefined
    case 'UserLianmai':
      return by.owner ? { kind: 'anchorSignal', role, userId: textOf(said.userId) } : { kind: 'viewerSignal', role }
    case 'LianmaiChecked':
    case 'AudienceEffectsChecked': {
      const [on, off] = SWITCHES[type]
      return by.owner && (role === on || role === off) ? { kind: type, on: role === on } : undefined
    }
    case 'seckill':
      return by.owner && isId(id) ? { kind: type, type: textOf(said.item_type), id, shelves: textOf(said.shelves) } : undefined
    case 'Previewppt':
      if (!by.owner && !by.system) return
      return {
        kind: type,
        courseware: countOf(said.more_lex),
        slide: countOf(said.currentSlide),
        files: typeof said.files === 'string' ? said.files : undefined,
      }
    case 'Prexain':
      return (by.owner || by.system) && isId(id) ? { kind: type, type: textOf(said.istype), id } : undefined
  }
}

function contentOf(event: RoomEvent, { systemAccount, ownerId }: Authorities): Content | undefined {
  const by = { owner: same(event.from.userID, ownerId), system: same(event.from.userID, systemAccount) }
  switch (event.kind) {
    case 'text':
      if (typeof event.text !== 'string') return
      if (by.system && event.text.startsWith(CONTROL_BEGINS))
        return readControl(readJson<Written>(event.text) ?? {}, event.id, systemAccount)
      return { kind: by.system ? 'official' : 'line', id: event.id, text: event.text }
    case 'notice':
      return { kind: 'official', id: event.id, text: event.data }
    case 'custom':
      if (event.extension === WHITEBOARD) return by.owner ? { kind: 'whiteboard', data: event.data } : undefined
      return readCustom(readJson<Written>(event.data) ?? {}, by)
    case 'entered':
    case 'left':
      return { kind: event.kind, members: event.members.map(personOf) }
    case 'changed':
      return event.profile.fields && { kind: 'fields', fields: event.profile.fields }
    case 'dismissed':
      return { kind: event.kind }
  }
}

/** Nothing for what can't be read, is of no known kind, or comes from somebody who may not say it. */
export function decode(event: RoomEvent, authorities: Authorities): LiveRoomMessage | undefined {
  const content = contentOf(event, authorities)
  return content && { ...content, from: personOf(event.from) }
}

export function decodeInvite(message: ImMessage): LiveRoomMessage<'AnchorInvite'> | undefined {
  if (message.conversationType !== 'C2C' || message.flow !== 'in' || message.type !== 'TIMCustomElem') return
  const said = readJson<Written>(message.payload.data)
  if (said?.type !== 'AnchorInvite') return
  return {
    kind: said.type,
    from: { userId: message.from, nickName: message.nick, faceUrl: message.avatar },
    callType: countOf(said.callType),
    roomId: textOf(said.roomId),
    anchors: recordsIn(said.arr_An).map(seat => ({
      userId: textOf(seat.userId),
      nickName: textOf(seat.nickName),
      faceUrl: textOf(seat.faceUrl),
      roomId: textOf(seat.roomId),
    })),
  }
}

/** A custom message. `high`: it must arrive even in a crowded room. */
export interface Outgoing {
  data: string
  high: boolean
  extension?: string
}

const outgoing = (said: object, high = true): Outgoing => ({ data: JSON.stringify(said), high })

/** A co-host as the inviter's room has them. */
export interface CoHostSeat extends RoomAnchor {
  hasPicture: boolean
  silenced: boolean
}

export const encode = {
  praise: () => outgoing({ type: 'praise' }, false),
  gift: (gift_id: Numeric, gift_num: number) => outgoing({ type: 'gift', gift_id, gift_num }),
  couponGone: (name: Numeric) => outgoing({ type: 'coupon', name }),
  seckill: (item_type: Numeric, id: Numeric, shelves: Numeric) => outgoing({ type: 'seckill', item_type, id, shelves }),
  signal: (role: number, userId?: string) => outgoing({ type: 'UserLianmai', role, userId }),
  whiteboard: (data: string): Outgoing => ({ data, high: true, extension: WHITEBOARD }),
  switched: (type: keyof typeof SWITCHES, on: boolean) => outgoing({ type, role: SWITCHES[type][on ? 0 : 1] }),

  /** These two the server puts into the room. `e` tells the way that the anchor has turned. */
  slide: (e: 'prevppt' | 'nextppt', courseware: number, slide: number) =>
    JSON.stringify({ type: 'Previewppt', e, more_lex: courseware, currentSlide: slide }),
  presented: (istype: Numeric = 0, id: Numeric = 0) => JSON.stringify({ type: 'Prexain', id, istype }),

  /** The first of the `seats` is the sender's own. On the wire, `isVoiceAvailable` is true while the sound is off. */
  invite: (callType: number, roomId: string, seats: CoHostSeat[] = []) =>
    outgoing({
      type: 'AnchorInvite',
      callType,
      roomId,
      arr_An: seats.map(({ hasPicture, silenced, ...anchor }, place) => ({
        ...anchor,
        isVideoAvailable: hasPicture,
        isVoiceAvailable: silenced,
        isMuted: false,
        HouseOwner: place === 0,
      })),
    }),
}

/** What the group's field `LianmaiAnchor` tells a viewer who comes late. */
export interface CoHostMark {
  userId: string
  muted: boolean
}

export const encodeMarks = (marks: CoHostMark[]) =>
  JSON.stringify(marks.map(({ userId, muted }) => ({ userId, A: muted, V: true, IsMute: false })))

export const decodeMarks = (field: string | undefined): CoHostMark[] =>
  recordsIn(readJson(field)).flatMap(({ userId, A }) => (isId(userId) ? { userId: String(userId), muted: A === true } : []))
