/** The ten ways in which `TUIGroupMember` draws a row, and its two variants for sharing. */
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { type GroupRow, Qun } from '@/features/chat/groups/api'
import { openGroupChat } from '@/features/chat/groups/opening'
import type { PublicGroup } from '@/features/kit/people/api'
import { openProfile } from '@/features/kit/routes/openProfile'
import { openChat } from '@/features/kit/sending/openChat'
import { toMember } from '@/features/kit/sending/targets'
import { same } from '@/platform/basics'
import type { GroupMember, JoinRequest } from '@/platform/im'
import { pages } from '@/platform/pages'

export const Mode = {
  invite: 2,
  admins: 3,
  appoint: 4,
  asMember: 5,
  asAdmin: 6,
  asOwner: 7,
  publicGroups: 9,
  contacts: 22,
  search: 33,
  requests: 88,
} as const
export type Mode = (typeof Mode)[keyof typeof Mode]

/** The picker's `type` is the mode of its rows. */
export const openPicker = (groupID: string, type: Mode) =>
  pages.open('/TUIKit/TUI-Personal/users', { groupID, type }, { anim: 'slide-in-bottom' })

export const Variant = { share: 9, gift: 10 } as const

/** The kinds that `onType` reports. */
export const Action = {
  appoint: 2,
  unappoint: 3,
  remove: 4,
  joinPublic: 6,
  chatPublic: 7,
  invite: 9,
  refuse: 11,
  accept: 12,
  chat: 22,
  join: 23,
  follow: 33,
  gift: 98,
  share: 99,
} as const

/** Each mode reads the fields of its own kind of row. */
export type MemberRow = Partial<GroupMember & GroupRow & PublicGroup & JoinRequest>

export interface Button {
  text: string
  /** Without one, the button opens the chat with the row's member. */
  kind?: number
  look?: 'soft' | 'quiet'
  /** It only says how things stand, and takes no tap. */
  off?: boolean
}

interface Face {
  name?: string
  note?: string
  picture?: string
  isGroup?: boolean
  /** The row has no picture at all. */
  bare?: boolean
}

interface Drawing {
  face(row: MemberRow): Face
  buttons?(row: MemberRow): (Button | false)[]
  /** What a tap on the row does, where it does anything. */
  tap?(row: MemberRow): (() => unknown) | false
}

const isMe = (id: Numeric | undefined) => id !== undefined && same(id, currentMember()?.id)
export const isJoinedGroup = (row: MemberRow) => same(row.qun, Qun.joined)
const isOtherGroup = (row: MemberRow) => same(row.qun, Qun.notJoined)
const isGroup = (row: MemberRow) => isJoinedGroup(row) || isOtherGroup(row)
export const isInvitable = (row: MemberRow) => same(row.is_into, 0)

/** A group that one isn't in is reached through its owner. */
export const chatWith = (row: MemberRow) =>
  isJoinedGroup(row) ? openGroupChat(row.number!, row.member_id) : openChat(toMember(row.userID ?? row.member_id!))

const found = (row: MemberRow): Face => ({ name: row.nickname, picture: row.head_img, isGroup: isGroup(row) })
const toProfile = (row: MemberRow) => () => openProfile(row.userID ?? row.member_id)

const inGroup = (buttons?: Drawing['buttons']): Drawing => ({
  face: ({ nick, avatar }) => ({ name: nick, picture: avatar }),
  buttons,
  tap: toProfile,
})

const leading = (...removable: string[]) =>
  inGroup(({ role = '', userID }) => [
    removable.includes(role) && { text: '移出', kind: Action.remove, look: 'quiet' },
    !isMe(userID) && { text: '私聊', look: 'soft' },
  ])

const WAITING: Button = { text: '等待同意', off: true }
const CHAT: Button = { text: '发信息', kind: Action.chat, look: 'soft' }

const drawings: Record<Mode, Drawing> = {
  [Mode.invite]: {
    face: found,
    buttons: row => [
      isInvitable(row) && { text: '邀请', kind: Action.invite },
      Number(row.is_into) > 0 && { text: '已在群内', off: true },
    ],
    tap: toProfile,
  },
  [Mode.admins]: inGroup(),
  [Mode.appoint]: inGroup(({ role }) => [
    role === 'Member' && { text: '添加', kind: Action.appoint },
    role === 'Admin' && { text: '移出', kind: Action.unappoint, look: 'quiet' },
  ]),
  [Mode.asMember]: inGroup(),
  [Mode.asAdmin]: leading('Member'),
  [Mode.asOwner]: leading('Member', 'Admin'),
  [Mode.publicGroups]: {
    face: ({ Name, FaceUrl }) => ({ name: Name, picture: FaceUrl, isGroup: true }),
    buttons({ is_exist, waits }) {
      if (same(is_exist, 1)) return [{ ...CHAT, kind: Action.chatPublic }]
      return [same(waits, 1) ? WAITING : { text: '立即加入', kind: Action.joinPublic }]
    },
  },
  [Mode.contacts]: { face: found, buttons: () => [CHAT], tap: row => () => chatWith(row) },
  [Mode.search]: {
    face: found,
    buttons(row) {
      if (isOtherGroup(row)) return [same(row.waits, 1) ? WAITING : { text: '+ 加入', kind: Action.join }]
      return [!isGroup(row) && same(row.is_gzh, 0) ? { text: '+ 关注', kind: Action.follow } : CHAT]
    },
    tap: row => (isJoinedGroup(row) ? () => chatWith(row) : !isOtherGroup(row) && toProfile(row)),
  },
  [Mode.requests]: {
    face: ({ groupName, applicantNick }) => ({ name: `申请人：${applicantNick}`, note: `群组： ${groupName}`, bare: true }),
    buttons: () => [
      { text: '拒绝', kind: Action.refuse, look: 'quiet' },
      { text: '同意', kind: Action.accept },
    ],
  },
}

const sendButtons: Partial<Record<number, Button>> = {
  [Variant.share]: { text: '分享', kind: Action.share },
  [Variant.gift]: { text: '赠送', kind: Action.gift },
}

function markOf({ role, userID }: MemberRow, mode: Mode) {
  if (role === 'Owner') return '群主'
  if (isMe(userID)) return '我'
  return mode === Mode.asAdmin && role === 'Admin' ? '管理员 ' : ''
}

/** Nothing is sent to a group that one isn't in: it would go to its owner. */
export function drawRow(row: MemberRow, mode: Mode, variant: number) {
  const { face, buttons, tap } = drawings[mode]
  const send = sendButtons[variant]
  const offered = send ? [!isOtherGroup(row) && send] : (buttons?.(row) ?? [])
  return { ...face(row), mark: markOf(row, mode), buttons: offered.filter(button => !!button), tap: tap?.(row) }
}

/** Why a button of one's own user row does nothing; empty for any other row. */
export function ownRowRefusal(row: MemberRow, mode: Mode, variant: number) {
  if (!isMe(row.member_id) || isGroup(row)) return ''
  if (mode === Mode.contacts) return '不能分享给自己'
  return mode === Mode.search ? `不能${sendButtons[variant] ? `${sendButtons[variant].text}给` : '关注'}自己` : ''
}
