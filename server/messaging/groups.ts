/** Groups, live rooms and consultation rooms. Each operation names who asks for it, and checks their right. */
import { randomBytes } from 'node:crypto'
import { LONGEST } from '@/features/chat/groups/profileFields'
import { tipText } from '@/features/chat/groups/tips'
import {
  type GroupChange,
  type GroupMember,
  type Groups,
  ImCode,
  type JoinRequest,
  MOST_ADMINS,
  type NewGroup,
  SYSTEM_CONVERSATION,
  SystemNote,
  type SystemNotice,
  Tip,
} from '@/platform/im/types'
import { routeText } from '@/platform/routes'
import { roomByNumber } from '../world/live/lives'
import { areApart } from '../world/account/blocks'
import { memberById } from '../world/account/members'
import { tellMember } from '../world/chat/notices'
import { state } from '../world/state'
import { exists, fail, invalid, isOnline, profileOf } from './accounts'
import { changePlace, gone, post, SYSTEM_ACCOUNT } from './chats'
import { checkedChange, checkedText } from './checks'
import { refreshScreensOf } from './pushes'
import { type Group, isNamedTo, isRoom, placeOf, records } from './records'
import { newGroup } from './seed'
import { groupFor } from './views'

/** Never given out again: a group's chains and check-ins are kept under its id. */
const dissolvedIds = state(() => new Set<string>())

export const groupById = (id: string) => records().groups.get(id) ?? fail(ImCode.noSuchGroup, '群不存在或已解散')

const owns = (me: string, group: Group) => [SYSTEM_ACCOUNT, group.ownerID].includes(me)
const leads = (me: string, group: Group) => owns(me, group) || group.members.get(me)?.role === 'Admin'
const leadersOf = (group: Group) => [...group.members.keys()].filter(userId => leads(userId, group))
const noRight = () => fail(ImCode.noRight, '没有操作权限')

function ownedBy(me: string, id: string) {
  const group = groupById(id)
  return owns(me, group) ? group : noRight()
}

export function ledBy(me: string, id: string) {
  const group = groupById(id)
  return leads(me, group) ? group : noRight()
}

export function enteredBy(me: string, id: string) {
  const group = groupById(id)
  return group.members.has(me) || leads(me, group) ? group : noRight()
}

/** Tips without words, and all tips in rooms, are delivered but not stored. */
function tip(group: Group, operatorID: string, operationType: number, userIds: string[], newGroupProfile: GroupChange = {}) {
  const operatorNick = profileOf(operatorID).nick
  const payload = { operationType, operatorID, operatorNick, memberList: userIds.map(profileOf), newGroupProfile }
  post(
    { kind: 'GROUP', from: operatorID, to: group.groupID, content: { type: 'TIMGroupTipElem', payload } },
    { kept: !isRoom(group) && !!tipText(payload) },
  )
}

function note(group: Group, operatorID: string, operationType: number, userIds: string[], more: Partial<SystemNotice> = {}) {
  for (const to of userIds) {
    const payload = { operationType, operatorID, groupProfile: groupFor(group, to), userDefinedField: '', ...more }
    const content = { type: 'TIMSystemElem', payload } as const
    post({ kind: SYSTEM_CONVERSATION, from: operatorID, to, content }, { kept: !isRoom(group) })
  }
}

/** The servers' word to everybody in a group. */
export function notify(id: string, userDefinedField: string) {
  const group = groupById(id)
  note(group, SYSTEM_ACCOUNT, SystemNote.notice, [...group.members.keys()], { userDefinedField })
}

function checkRoomFor(group: Group, newcomers: number) {
  if (group.members.size + newcomers > group.maxMemberCount) fail(ImCode.groupFull, '群成员数量已满')
}

/** Nobody is drawn into a group by somebody whom they have blocked, nor by whoever has blocked them. */
const invitableBy = (me: string, userIds: string[]) =>
  [...new Set(userIds.map(String))].filter(userId => exists(userId) && !areApart(userId, me))

/** Only in a consultation room does a newcomer see what was said before. */
function admit(group: Group, operator: string, userIds: string[]) {
  checkRoomFor(group, userIds.length)
  for (const userId of userIds) {
    group.members.set(userId, { role: userId === group.ownerID ? 'Owner' : 'Member', nameCard: '' })
    group.applicants.delete(userId)
    if (!group.admits) placeOf(userId, `GROUP${group.groupID}`).clearedUpTo = records().position
  }
  const newcomers = userIds.filter(userId => isRoom(group) || userId !== group.ownerID)
  if (newcomers.length) tip(group, operator, Tip.joined, newcomers)
}

function release(group: Group, userIds: string[]) {
  for (const userId of userIds) {
    group.members.delete(userId)
    if (!isRoom(group)) changePlace(userId, `GROUP${group.groupID}`, { listed: false, pinned: false, muted: false })
  }
}

/** Random, because whoever knows the id of a group can find it, even if it isn't public. */
const newGroupId = () => `@TGS#${randomBytes(5).toString('hex').toUpperCase()}`

export function create(me: string, { groupID, name = '', live = false, avatar, members = [], fields }: NewGroup) {
  const id = String(groupID || newGroupId())
  const taken = records().groups.get(id)
  if (taken || dissolvedIds().has(id)) fail(taken?.ownerID === me ? ImCode.groupIdYours : ImCode.groupIdTaken, '群号已被使用')
  const room = roomByNumber(id)
  if ((live || room) && !(live && String(room?.anchorId) === me)) fail(ImCode.noRight, '只有主播可以创建直播间')
  if (!live && !memberById(me)?.verify_types.length) fail(ImCode.noRight, '通过咨询师认证后才能创建群聊')
  const group = newGroup(id, name, me, { live, ...checkedChange({ name, avatar: avatar || undefined, fields }, live) })
  const founders = invitableBy(me, [me, ...members])
  checkRoomFor(group, founders.length)
  records().groups.set(group.groupID, group)
  if (!live) note(group, me, SystemNote.created, [me])
  admit(group, me, founders)
  return groupFor(group, me)
}

/** Empty until those whom it `admits` enter. A group that a member has made under its id gives way. */
export function openConsultationRoom(groupID: string, name: string, admits: (userId: string) => boolean) {
  const before = records().groups.get(groupID)
  if (before?.admits) return
  if (before) dismiss(SYSTEM_ACCOUNT, groupID)
  records().groups.set(groupID, newGroup(groupID, name, SYSTEM_ACCOUNT, { admits }))
}

/** A consultation room and the group of a card reading are only for their parties. A live room asks at its own door. */
const isOpenTo = (me: string, group: Group) =>
  group.admits?.(me) ?? (group.members.has(me) || (!group.client && (group.live || !areApart(me, group.ownerID))))

function tellOfRequest(group: Group, applicant: string) {
  const leaders = leadersOf(group).filter(leader => !areApart(leader, applicant))
  note(group, applicant, SystemNote.joinRequest, leaders)
  const text = `${profileOf(applicant).nick}申请加入群聊“${group.name}”。`
  const page = routeText('/TUIKit/GroupApplication/GroupApplication', { groupID: group.groupID })
  for (const leader of leaders) tellMember(Number(leader), { title: '进群申请', text }, page)
}

export function join(me: string, id: string) {
  const group = groupById(id)
  if (group.members.has(me)) return 'already'
  if (!isOpenTo(me, group)) noRight()
  if (group.joinOption !== 'NeedPermission') {
    admit(group, me, [me])
    return 'joined'
  }
  checkRoomFor(group, 1)
  if (!group.applicants.has(me)) tellOfRequest(group, me)
  group.applicants.add(me)
  return 'waiting'
}

/** The app leaves a group on the mirror and then here: the second time succeeds, and changes nothing. */
export function quit(me: string, id: string) {
  const group = groupById(id)
  if (!group.members.has(me)) return
  if (group.ownerID === me && !group.live) fail(ImCode.noRight, '群主不能退出群聊')
  release(group, [me])
  tip(group, me, Tip.left, [me])
  if (!isRoom(group)) note(group, me, SystemNote.quit, [me])
}

export function dismiss(me: string, id: string) {
  const group = ownedBy(me, id)
  const everybody = [...group.members.keys()]
  note(group, me, SystemNote.dismissed, everybody)
  release(group, everybody)
  records().groups.delete(id)
  if (!group.live) dissolvedIds().add(id)
  records().messages = records().messages.filter(({ kind, to }) => kind !== 'GROUP' || to !== id)
}

export function profile(me: string, id: string) {
  const group = groupById(id)
  return isOpenTo(me, group) ? groupFor(group, me) : noRight()
}

export const find = (me: string, id: string) => (records().groups.has(id) ? profile(me, id) : null)

/** Only the owner decides whether the group shows on their page (`person`). */
export function update(me: string, id: string, wished: GroupChange) {
  const group = wished.fields?.person === undefined ? ledBy(me, id) : ownedBy(me, id)
  const changed = Object.entries(checkedChange(wished, group.live)).filter(
    ([name, value]) => value !== group[name as keyof Group],
  )
  const change: GroupChange = Object.fromEntries(changed)
  Object.assign(group, change, { fields: { ...group.fields, ...change.fields } })
  if (changed.length) tip(group, me, Tip.groupChanged, [], change)
}

export function members(me: string, id: string, o: Parameters<Groups['members']>[1] = {}): GroupMember[] {
  const { offset = 0, count = 100 } = o
  if (!records().groups.has(id)) gone(id)
  const group = enteredBy(me, id)
  return [...group.members]
    .filter(([userId, { role }]) => (!o.role || role === o.role) && (o.userIds?.includes(userId) ?? true))
    .filter(([userId]) => isNamedTo(group, userId, me))
    .slice(offset, offset + count)
    .map(([userId, { role, nameCard }]) => ({ ...profileOf(userId), role, nameCard }))
}

const memberOf = (group: Group, userId: string) => group.members.get(userId) ?? invalid('该用户不在群中')

export function setRole(me: string, id: string, userId: string, role: 'Admin' | 'Member') {
  const group = ownedBy(me, id)
  const member = memberOf(group, userId)
  if (member.role === 'Owner') noRight()
  if (member.role === role) return
  const appointed = role === 'Admin'
  if (appointed && members(me, id, { role }).length >= MOST_ADMINS) invalid(`管理员最多${MOST_ADMINS}人`)
  member.role = role
  note(group, me, appointed ? SystemNote.adminSet : SystemNote.adminUnset, [userId])
  tip(group, me, appointed ? Tip.adminSet : Tip.adminUnset, [userId])
}

export function setNameCard(me: string, id: string, nameCard: string) {
  const group = groupById(id)
  memberOf(group, me).nameCard = checkedText(nameCard, LONGEST.gnickname)
  tip(group, me, Tip.memberChanged, [me])
}

/** Do-not-disturb. */
export function mute(me: string, id: string, muted: boolean) {
  const group = enteredBy(me, id)
  if (!!placeOf(me, `GROUP${id}`).muted === muted) return
  changePlace(me, `GROUP${id}`, { muted })
  note(group, me, SystemNote.remindChanged, [me], { messageRemindType: muted ? 'AcceptNotNotify' : 'AcceptAndNotify' })
}

export function add(me: string, id: string, userIds: string[]) {
  const group = groupById(id).fields.GroupInvitation === 'true' ? enteredBy(me, id) : ledBy(me, id)
  const existed = userIds.filter(userId => group.members.has(userId))
  const added = invitableBy(me, userIds).filter(userId => !group.members.has(userId))
  admit(group, me, added)
  note(group, me, SystemNote.invited, added)
  return { added, existed }
}

export function expel(me: string, id: string, userIds: string[]) {
  const group = ledBy(me, id)
  const leaving = userIds.filter(userId => group.members.has(userId))
  const beyondMe = (userId: string) => (owns(me, group) ? owns(userId, group) : leads(userId, group))
  if (leaving.some(beyondMe)) noRight()
  if (!leaving.length) return
  note(group, me, SystemNote.expelled, leaving)
  release(group, leaving)
  tip(group, me, Tip.expelled, leaving)
}

export const requests = (me: string): JoinRequest[] =>
  [...records().groups.values()]
    .filter(group => leads(me, group))
    .flatMap(({ groupID, name, applicants }) =>
      [...applicants]
        .filter(applicant => !areApart(me, applicant))
        .map(applicant => ({ groupID, groupName: name, applicant, applicantNick: profileOf(applicant).nick })),
    )

export function answer(me: string, { groupID, applicant }: JoinRequest, agree: boolean, userDefinedField: string) {
  const group = ledBy(me, groupID)
  if (group.members.has(applicant)) fail(ImCode.alreadyMember, '对方已经是群成员')
  if (!group.applicants.has(applicant)) fail(ImCode.requestHandled, '该申请已被处理')
  if (agree) admit(group, me, [applicant])
  group.applicants.delete(applicant)
  note(group, me, agree ? SystemNote.admitted : SystemNote.turnedDown, [applicant], { userDefinedField })
  const text = `您加入群聊“${group.name}”的申请${agree ? '已通过' : '未通过'}。`
  const page = agree ? routeText('/TUIKit/TUI-Chat/chat', { conversationID: `GROUP${groupID}` }) : undefined
  tellMember(Number(applicant), { title: '进群申请', text }, page)
  for (const leader of leadersOf(group)) if (leader !== me) refreshScreensOf(leader)
}

export const onlineCount = (id: string) => [...groupById(id).members.keys()].filter(isOnline).length

const roomsLeft = state(() => new Map<string, string[]>())

/** Takes a member out of all rooms when their last tab has lost its connection. */
export function leaveRooms(me: string) {
  const rooms = [...records().groups.values()].filter(group => isRoom(group) && group.members.has(me)).map(room => room.groupID)
  rooms.forEach(id => quit(me, id))
  roomsLeft().set(me, rooms)
}

/** Brings a member whose line was cut back into the rooms where they were. */
export function returnToRooms(me: string) {
  for (const id of roomsLeft().get(me) ?? []) {
    const room = records().groups.get(id)
    if (room && isOpenTo(me, room)) join(me, id)
  }
  roomsLeft().delete(me)
}
