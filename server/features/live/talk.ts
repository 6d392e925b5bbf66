/** The people in a room: what they say, who is there, whom they follow. */
import * as api from '@/features/live/talk/api'
import { formatTime } from '@/core/time'
import { same } from '@/platform/basics'
import { answer, forMembers, notLoggedIn, refuse } from '@server/frame'
import { refusing } from '@server/messaging/accounts'
import { checkMaySpeak } from '@server/messaging/chats'
import { update } from '@server/messaging/groups'
import { records } from '@server/messaging/records'
import { alsoSeed, membersOf, newGroup } from '@server/messaging/seed'
import { isShown } from '@server/world/account/blocks'
import { fansOf, isFollowing, setFollowing } from '@server/world/account/follows'
import { type Member, memberById } from '@server/world/account/members'
import { allRooms, isMuted, type Room, roomByNumber, roomOfRecord, type Show } from '@server/world/live/lives'
import { seededRooms } from '@server/world/live/seeds'
import { badgesIn, forAnchor, NO_ROOM, roleIn, sayInRoom } from '@server/world/live/talk'
import { earn } from '@server/world/points/tasks'
import { daysAgo } from '@server/world/state'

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

/** What is said in the running show, or before it by those who wait. */
const linesIn = ({ show, before = [] }: Room) => show?.lines ?? before

/** Who may not speak in the room can't write into its history either. */
function keep(room: Room, { id: memberId }: Member, id: string, text: string) {
  if (!text || text.length > LONGEST_LINE) return refuse('消息内容不正确')
  return refusing(() => {
    checkMaySpeak(String(memberId), { conversationType: 'GROUP', to: room.number })
    const lines = linesIn(room)
    if (!lines.some(line => line.id === id)) lines.push({ id, memberId, text, at: daysAgo(0) })
  })
}

const MUTING = { on: '本群已开启群成员禁言', off: '本群已关闭群成员禁言' }

/** Every page in the room reports that everybody is muted, or no longer: it is kept once, and only if it is so. */
function keepMuting(room: Room, { id: memberId }: Member, id: string, text: string) {
  const mutesAll = records().groups.get(room.number)?.muteAllMembers
  if (text !== (mutesAll ? MUTING.on : MUTING.off)) return refuse('消息内容不正确')
  const lines = linesIn(room)
  if (lines.findLast(line => line.system)?.text === text) return
  lines.push({ id, memberId, text, at: daysAgo(0), system: true })
}

const timeOf = (at: number) => formatTime(at, 'HH:MM')

answer(api.keepLine, ({ mode, GroupId, member_id, msgid, content, type_type }, asker) => {
  const [room, writer] = [roomByNumber(GroupId), memberById(member_id)]
  if (!room || !writer) return room ? NO_MEMBER : NO_ROOM
  const own = mode === '1' && writer === asker
  const refusal = own && (type_type === 'system' ? keepMuting(room, writer, msgid, content) : keep(room, writer, msgid, content))
  const { id, nickname, head_img: avatar } = writer
  return refusal || { data: { id, nickname, avatar, time: timeOf(daysAgo(0)), ...standingOf(room, writer) } }
})

const latest = (room: Room, page: string, size: number) => {
  const lines = linesIn(room).filter(({ memberId }) => isShown(memberId))
  const end = Math.max(0, lines.length - (Math.max(1, Number(page) || 1) - 1) * size)
  return lines.slice(Math.max(0, end - size), end)
}

forMembers(api.browserRoomLines, ({ GroupId, page, num }, asker) => {
  const room = roomByNumber(GroupId)
  if (!room) return NO_ROOM
  return {
    data: latest(room, page, Number(num) || 20).map(({ id, memberId, text, at, system }): api.KeptLine => {
      const { nickname: userName, head_img: avatar } = memberById(memberId)!
      const type = system ? 'system' : 'user'
      const isHost = memberId === asker.id
      return {
        id,
        type,
        userID: memberId,
        userName,
        avatar,
        content: text,
        time: timeOf(at),
        isHost,
        cmd: roleIn(room, memberById(memberId)!),
      }
    }),
  }
})

forMembers(api.roomLines, ({ GroupId, page, content }) => {
  const room = roomByNumber(GroupId)
  if (!room) return NO_ROOM
  return {
    data: latest(room, page, Number(content) || 10).map(({ id, memberId, text }): api.RoomChatRow => {
      const writer = memberById(memberId)!
      return { id, msg_type: 'user', userID: memberId, userName: writer.nickname, content: text, ...standingOf(room, writer) }
    }),
  }
})

forAnchor(api.muteRoom, 'group_id', ({ MuteAllMember }, room) =>
  refusing(() => {
    const on = MuteAllMember === 'On'
    update(String(room.anchorId), room.number, { muteAllMembers: on })
    sayInRoom(room, { type: 'MuteAllMember', data: Number(on) })
  }),
)

answer(api.roomAnnouncements, ({ roomnumber }) => {
  const room = roomByNumber(roomnumber)
  return room ? { list: room.announcements.map(title => ({ title })) } : NO_ROOM
})

/** Everybody in the group of a room that is anchored from a browser, its anchor and those who wait too. */
function presentIn(room: Room, asker: Member) {
  const people = [...(records().groups.get(room.number)?.members.keys() ?? [])]
    .filter(isShown)
    .flatMap(id => memberById(id) ?? [])
  return people.map(one => {
    const role = roleIn(room, one)
    return {
      userid: one.id,
      nick: one.nickname,
      avatar: one.head_img,
      level: badgesIn(room, one),
      ro: role === 'anchor' ? 3 : one === asker ? 1 : role === 'Admin' ? 2 : 0,
      isMuted: isMuted(room, one.id),
      service: role === 'Admin' ? 2 : 0,
    }
  })
}

// A closed browser reports no exit, but it does drop out of the room's group.
forMembers(api.roomAudience, ({ roomnumber, keywords }, asker) => {
  const room = roomByNumber(roomnumber)
  if (!room) return NO_ROOM
  if (room.liveId) return { list: presentIn(room, asker).filter(({ nick }) => nick.includes(keywords.trim())) }
  const inGroup = records().groups.get(room.number)?.members
  const present = [...(room.show?.visits ?? [])]
    .filter(([id, { letIn, leftAt }]) => letIn && !leftAt && id !== room.anchorId && isShown(id) && inGroup?.has(String(id)))
    .map(([id]) => memberById(id)!)
  return {
    list: present
      .reverse()
      .map(one => ({ userid: one.id, nick: one.nickname, avatar: one.head_img, level: badgesIn(room, one) })),
  }
})

answer(api.roomUserCard, ({ id, roomnumber }, asker) => {
  const room = roomByNumber(roomnumber)
  const member = memberById(id || room?.anchorId)
  if (!asker && member?.id !== room?.anchorId) return notLoggedIn('live')
  if (!member) return NO_MEMBER
  return {
    data: {
      id: member.id,
      name: member.nickname,
      head_img: member.head_img,
      fans: fansOf(member.id).length,
      is_follow: Number(!!asker && isFollowing(asker.id, member.id)),
      is_service: Number(!!room?.admins.has(member.id)),
    },
  }
})

forMembers(api.followInRoom, ({ id, isFollow }, fan) => {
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

forMembers(api.rewardWatching, (_, member) => {
  const visits = allRooms().map(room => room.show?.visits.get(member.id))
  if (!visits.some(visit => visit?.letIn && !visit.leftAt && daysAgo(0) - visit.cameAt >= WATCH_SECONDS))
    return refuse('观看时长不足')
  return { integral: earn(member, 'watch') }
})
