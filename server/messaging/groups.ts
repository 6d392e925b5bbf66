/** Groups and live rooms. Each operation names who asks for it, and checks their right. */
import {
  type GroupChange,
  type GroupMember,
  type Groups,
  ImCode,
  type JoinRequest,
  type NewGroup,
  SYSTEM_CONVERSATION,
  SystemNote,
  Tip,
} from '@/platform/im/types'
import { nextId, state } from '../world/state'
import { exists, fail, isOnline, profileOf } from './accounts'
import { changePlace, post, sayInGroup, SYSTEM_ACCOUNT } from './chats'
import { type Group, placeOf, records } from './records'
import { newGroup } from './seed'
import { groupFor } from './views'

const CHANGEABLE = ['name', 'avatar', 'introduction', 'notification', 'fields', 'muteAllMembers']

export const groupById = (id: string) => records().groups.get(id) ?? fail(ImCode.noSuchGroup, '群不存在或已解散')

const leads = (me: string, group: Group) =>
  [SYSTEM_ACCOUNT, group.ownerID].includes(me) || group.members.get(me)?.role === 'Admin'
const noRight = () => fail(ImCode.noRight, '没有操作权限')

function ledBy(me: string, id: string) {
  const group = groupById(id)
  return leads(me, group) ? group : noRight()
}

function enteredBy(me: string, id: string) {
  const group = groupById(id)
  return group.members.has(me) || leads(me, group) ? group : noRight()
}

function tip(group: Group, operatorID: string, operationType: number, userIds: string[], newGroupProfile: GroupChange = {}) {
  const payload = { operationType, operatorID, memberList: userIds.map(profileOf), newGroupProfile }
  sayInGroup(operatorID, group.groupID, { type: 'TIMGroupTipElem', payload })
}

function note(group: Group, operatorID: string, operationType: number, userIds: string[], userDefinedField = '') {
  for (const to of userIds) {
    const payload = { operationType, operatorID, groupProfile: groupFor(group, to), userDefinedField }
    post({ kind: SYSTEM_CONVERSATION, from: operatorID, to, content: { type: 'TIMSystemElem', payload } }, { kept: !group.live })
  }
}

/** The servers' word to everybody in a group. */
export function notify(id: string, data: string) {
  const group = groupById(id)
  note(group, SYSTEM_ACCOUNT, SystemNote.notice, [...group.members.keys()], data)
}

function admit(group: Group, operator: string, userIds: string[]) {
  if (group.members.size + userIds.length > group.maxMemberCount) fail(ImCode.groupFull, '群成员数量已满')
  for (const userId of userIds) {
    group.members.set(userId, { role: userId === group.ownerID ? 'Owner' : 'Member', nameCard: '' })
    group.applicants.delete(userId)
    placeOf(userId, `GROUP${group.groupID}`).clearedUpTo = records().position
  }
  if (userIds.length) tip(group, operator, Tip.joined, userIds)
}

function release(group: Group, userIds: string[]) {
  for (const userId of userIds) {
    group.members.delete(userId)
    if (!group.live) changePlace(userId, `GROUP${group.groupID}`, { listed: false, pinned: false })
  }
}

export function create(me: string, { groupID, name, live = false, avatar = '', members = [], fields = {} }: NewGroup) {
  const taken = groupID && records().groups.get(groupID)
  if (taken) fail(taken.ownerID === me ? ImCode.groupIdYours : ImCode.groupIdTaken, '群号已被使用')
  const group = newGroup(groupID || `@TGS#${nextId()}`, name, me, { live, avatar, fields })
  const founders = [...new Set([me, ...members.filter(exists)])]
  if (founders.length > group.maxMemberCount) fail(ImCode.groupFull, '群成员数量已满')
  records().groups.set(group.groupID, group)
  admit(group, me, founders)
  return groupFor(group, me)
}

export function join(me: string, id: string) {
  const group = groupById(id)
  if (group.members.has(me)) return 'already'
  if (!group.needsApproval) {
    admit(group, me, [me])
    return 'joined'
  }
  const leaders = [...group.members.keys()].filter(userId => leads(userId, group))
  if (!group.applicants.has(me)) note(group, me, SystemNote.joinRequest, leaders)
  group.applicants.add(me)
  return 'waiting'
}

export function quit(me: string, id: string) {
  const group = groupById(id)
  if (!group.members.has(me)) fail(ImCode.noRight, '你不在该群中')
  if (group.ownerID === me && !group.live) fail(ImCode.noRight, '群主不能退出群聊')
  release(group, [me])
  tip(group, me, Tip.left, [me])
}

export function dismiss(me: string, id: string) {
  const group = groupById(id)
  if (me !== group.ownerID && me !== SYSTEM_ACCOUNT) noRight()
  const everybody = [...group.members.keys()]
  note(group, me, SystemNote.dismissed, everybody)
  release(group, everybody)
  records().groups.delete(id)
}

export function find(me: string, id: string) {
  const group = records().groups.get(id)
  return group ? groupFor(group, me) : null
}

export function update(me: string, id: string, wished: GroupChange) {
  const group = ledBy(me, id)
  const change: GroupChange = Object.fromEntries(Object.entries(wished).filter(([name]) => CHANGEABLE.includes(name)))
  Object.assign(group, change, { fields: { ...group.fields, ...change.fields } })
  tip(group, me, Tip.groupChanged, [], change)
}

export function members(me: string, id: string, o: Parameters<Groups['members']>[1] = {}): GroupMember[] {
  const { offset = 0, count = 100 } = o
  return [...enteredBy(me, id).members]
    .filter(([userId, { role }]) => (!o.role || role === o.role) && (o.userIds?.includes(userId) ?? true))
    .slice(offset, offset + count)
    .map(([userId, { role, nameCard }]) => ({ ...profileOf(userId), role, nameCard }))
}

export function add(me: string, id: string, userIds: string[]) {
  const group = groupById(id).needsApproval ? ledBy(me, id) : enteredBy(me, id)
  const known = [...new Set(userIds)].filter(exists)
  const existed = known.filter(userId => group.members.has(userId))
  const added = known.filter(userId => !existed.includes(userId))
  admit(group, me, added)
  return { added, existed }
}

export function expel(me: string, id: string, userIds: string[]) {
  const group = ledBy(me, id)
  const leaving = userIds.filter(userId => group.members.has(userId))
  if (leaving.includes(group.ownerID)) noRight()
  if (!leaving.length) return
  note(group, me, SystemNote.expelled, leaving)
  release(group, leaving)
  tip(group, me, Tip.expelled, leaving)
}

export const requests = (me: string): JoinRequest[] =>
  [...records().groups.values()]
    .filter(group => leads(me, group))
    .flatMap(({ groupID, name, applicants }) =>
      [...applicants].map(applicant => ({ groupID, groupName: name, applicant, applicantNick: profileOf(applicant).nick })),
    )

export function answer(me: string, { groupID, applicant }: JoinRequest, agree: boolean, text: string) {
  const group = ledBy(me, groupID)
  if (group.members.has(applicant)) fail(ImCode.alreadyMember, '对方已经是群成员')
  if (!group.applicants.has(applicant)) fail(ImCode.requestHandled, '该申请已被处理')
  if (agree) admit(group, me, [applicant])
  group.applicants.delete(applicant)
  note(group, me, agree ? SystemNote.admitted : SystemNote.turnedDown, [applicant], text)
}

export const onlineCount = (id: string) => [...groupById(id).members.keys()].filter(isOnline).length

const roomsLeft = state(() => new Map<string, string[]>())

/** Nobody stays in a live room without a line. */
export function leaveRooms(me: string) {
  const rooms = [...records().groups.values()].filter(group => group.live && group.members.has(me)).map(room => room.groupID)
  rooms.forEach(id => quit(me, id))
  roomsLeft().set(me, rooms)
}

/** After a cut line. */
export function returnToRooms(me: string) {
  for (const id of roomsLeft().get(me) ?? []) if (records().groups.has(id)) join(me, id)
  roomsLeft().delete(me)
}
