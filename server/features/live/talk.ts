/** The people in a room: what they say, who is there, whom they follow. */
import * as api from '@/features/live/talk/api'
import { same } from '@/platform/basics'
import { answer, forMembers, refuse } from '@server/frame'
import { refusing } from '@server/messaging/accounts'
import { checkMaySpeak } from '@server/messaging/chats'
import { records } from '@server/messaging/records'
import { alsoSeed, membersOf, newGroup } from '@server/messaging/seed'
import { fansOf, isFollowing, setFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { type Room, roomByNumber, roomOfRecord, rooms, type Show } from '@server/world/live/lives'
import { seededRooms } from '@server/world/live/seeds'
import { badgesIn, NO_ROOM, roleIn } from '@server/world/live/talk'
import { daysAgo, state } from '@server/world/state'

const LONGEST_LINE = 500
const NO_MEMBER = refuse('用户不存在')

function groupOf({ number, anchorId, title, cover, introduction }: Room, { visits, figures }: Show) {
  return newGroup(number, title, String(anchorId), {
    live: true,
    avatar: cover,
    introduction,
    fields: { LiveRoomLikes: String(figures.likes), personTime: String(figures.visitors) },
    members: membersOf(String(anchorId), ...[...visits.keys()].map(String)),
  })
}
alsoSeed(() => ({ groups: seededRooms().flatMap(room => (room.show ? [groupOf(room, room.show)] : [])) }))

const standingOf = (room: Room, member: Member) => ({ cmd: roleIn(room, member), level: badgesIn(room, member) })

/** Who may not speak in the room can't write into its history either. */
function keep({ number, show }: Room, { id: memberId }: Member, id: string, text: string) {
  if (!text || text.length > LONGEST_LINE) return refuse('消息内容不正确')
  return refusing(() => {
    checkMaySpeak(String(memberId), { conversationType: 'GROUP', to: number })
    if (!show?.lines.some(line => line.id === id)) show?.lines.push({ id, memberId, text, at: daysAgo(0) })
  })
}

answer(api.getServices, ({ mode, GroupId, member_id, msgid, content }, asker) => {
  const [room, writer] = [roomByNumber(GroupId), memberById(member_id)]
  if (!room || !writer) return room ? NO_MEMBER : NO_ROOM
  const refusal = mode === '1' && writer === asker && keep(room, writer, msgid, content)
  return refusal || { data: { id: writer.id, nickname: writer.nickname, avatar: writer.head_img, ...standingOf(room, writer) } }
})

forMembers(api.getQnliveMessageList, ({ GroupId, page, content }) => {
  const room = roomByNumber(GroupId)
  if (!room) return NO_ROOM
  const lines = room.show?.lines ?? []
  const size = Number(content) || 10
  const end = Math.max(0, lines.length - (Math.max(1, Number(page) || 1) - 1) * size)
  return {
    data: lines.slice(Math.max(0, end - size), end).map(({ id, memberId, text }): api.RoomChatRow => {
      const writer = memberById(memberId)!
      return { id, msg_type: 'user', userID: memberId, userName: writer.nickname, content: text, ...standingOf(room, writer) }
    }),
  }
})

answer(api.getBarrageList, ({ roomnumber }) => {
  const room = roomByNumber(roomnumber)
  return room ? { list: room.announcements.map(title => ({ title })) } : NO_ROOM
})

// A closed browser reports no exit, but it does drop out of the room's group.
forMembers(api.visitorList, ({ roomnumber }) => {
  const room = roomByNumber(roomnumber)
  if (!room) return NO_ROOM
  const inGroup = records().groups.get(room.number)?.members
  const present = [...(room.show?.visits ?? [])]
    .filter(([id, { letIn, leftAt }]) => letIn && !leftAt && id !== room.anchorId && inGroup?.has(String(id)))
    .map(([id]) => memberById(id)!)
  return {
    list: present
      .reverse()
      .map(one => ({ userid: one.id, nick: one.nickname, avatar: one.head_img, level: badgesIn(room, one) })),
  }
})

forMembers(api.getUserInfo, ({ id, roomnumber }, asker) => {
  const member = memberById(id)
  if (!member) return NO_MEMBER
  return {
    data: {
      id: member.id,
      name: member.nickname,
      head_img: member.head_img,
      fans: fansOf(member.id).length,
      is_follow: Number(isFollowing(asker.id, member.id)),
      is_service: Number(!!roomByNumber(roomnumber)?.admins.has(member.id)),
    },
  }
})

forMembers(api.changeFollow, ({ id, isFollow }, fan) => {
  const member = memberById(id)
  if (!member) return NO_MEMBER
  if (member === fan) return refuse('不能关注自己')
  const following = same(isFollow, 1)
  const isChange = isFollowing(fan.id, member.id) === following ? 3 : 1
  setFollowing(fan.id, member.id, following)
  return { data: { isChange } }
})

forMembers(api.reportVisit, ({ GroupId }, member) => {
  const visit = roomByNumber(GroupId)?.show?.visits.get(member.id)
  if (visit) visit.leftAt = undefined
})

forMembers(api.recordShare, ({ objid }, member) => {
  const visit = roomOfRecord(objid)?.show?.visits.get(member.id)
  if (visit) visit.shared = true
})

/** Ten minutes, less what a slow answer to the entry may have cost. */
const WATCH_SECONDS = 590
const WATCH_POINTS = 10
const rewarded = state(() => new Set<string>())

forMembers(api.completeLiveTask, (_, member) => {
  const visits = rooms().map(room => room.show?.visits.get(member.id))
  if (!visits.some(visit => visit?.letIn && !visit.leftAt && daysAgo(0) - visit.cameAt >= WATCH_SECONDS))
    return refuse('观看时长不足')
  const task = `${member.id} ${new Date().toDateString()}`
  if (rewarded().has(task)) return { integral: 0 }
  rewarded().add(task)
  member.integral += WATCH_POINTS
  return { integral: WATCH_POINTS }
})
