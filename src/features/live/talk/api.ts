import { live, mirror, type Numeric } from '@/core/endpoints'

export interface RoomChatRow {
  /** The message's id in messaging. */
  id?: string
  msg_type: 'system' | 'user'
  userID?: Numeric
  userName?: string
  content: string
  /** The writer's part in the room: "anchor", "Admin", "belv" for a fan, or anything else. */
  cmd?: string
  /** Badges. */
  level?: Numeric[]
  avatar?: string
  time?: Numeric
  /** The reader's own line. */
  isHost?: boolean
}

export interface LineLookup {
  /** 1 the asker's own line, which the server keeps; 0 one that was received */
  mode: 0 | 1
  /** 1 a pushed-stream room, 2 an interactive one */
  type: number
  GroupId: string
  /** The writer. */
  member_id: Numeric
  msgid: string
  appointment_id?: Numeric
  content?: string
  record_id?: Numeric
  /** These three are a page's own word on the line. The server knows the writer's part by itself. */
  isHost?: boolean
  cmd?: string
  type_type?: 'user' | 'system'
}

export interface LineWriter extends Pick<RoomChatRow, 'cmd' | 'level' | 'avatar' | 'time'> {
  id: Numeric
  nickname?: string
}

export const keepLine = live<LineLookup, { data: LineWriter }>('/Lives/Room/getServices')

/** `content` is the size of a page. Page 1 holds the latest lines, the oldest of them first. */
export const roomLines = live<
  { type: number; GroupId: string; record_id: Numeric; page: number; content: number; appointment_id?: Numeric },
  { data: RoomChatRow[] }
>('/Lives/Room/getQnliveMessageList')

/** A chat line as a room that is anchored from a browser keeps it. */
export type KeptLine = Omit<RoomChatRow, 'msg_type'> & { type?: RoomChatRow['msg_type'] }

/** `num` is the size of a page; they are ordered as those of `roomLines`. */
export const browserRoomLines = live<
  { type: number; GroupId: string; record_id: Numeric; page: number; num: number; appointment_id?: Numeric },
  { data: KeptLine[] }
>('/Lives/Room/getQnliveMessageLists')

/** Mutes everybody but the anchor, "On" or "Off". */
export const muteRoom = mirror<{ group_id: string; MuteAllMember: 'On' | 'Off' }>('/api/editGroupListDataX')

export interface Announcement {
  title?: string
}

export const roomAnnouncements = live<
  { appointment_id?: Numeric; roomnumber: string; flowNumber?: string },
  { list: Announcement[] }
>('/Lives/User/getBarrageList')

export interface RoomAudienceEntry {
  userid: Numeric
  nick?: string
  avatar?: string
  /** Badges. */
  level?: Numeric[]
  /** 1 the asker, 2 an administrator, 3 the anchor. */
  ro?: Numeric
  isMuted?: boolean
  /** 0: no administrator. */
  service?: Numeric
}

/** `type`: 1 a pushed-stream room, 2 an interactive one. Without `keywords` it lists everybody. */
export const roomAudience = live<
  { type: number; roomnumber: string; record_id: Numeric; appointment_id?: Numeric; keywords?: string },
  { list: RoomAudienceEntry[] }
>('/Lives/User/visitorList')

export interface RoomUserCard {
  id: Numeric
  name?: string
  head_img?: string
  fans?: Numeric
  /** 0: the asker doesn't follow this member. */
  is_follow?: Numeric
  /** 1: an administrator of the room. */
  is_service?: Numeric
}

/** The card of the member `id`; without one that of the room's anchor, the only one for visitors. `member_id` is the anchor. */
export const roomUserCard = live<{ id: Numeric; roomnumber: string; member_id: Numeric }, { data: RoomUserCard }>(
  '/Lives/User/getUserInfo',
)

/** `isFollow`: 1 follow, 2 unfollow. `isChange`: 1 done, 3 it was so already. */
export const followInRoom = live<{ id: Numeric; isFollow: 1 | 2 }, { data: { isChange: Numeric } }>('/Lives/User/changeFollow')

/** A viewer has come to the room, or back to it. `type` as for `roomAudience`. */
export const reportVisit = live<{ GroupId: string; type: number }>('/Lives/User/goHoure')

/**
 * `mode`: 1 a scheduled live, 2 a show, of which `objid` is the record. Here `type` 2 is a pushed-stream room, and 1 an
 * interactive one. A live from a browser is 2 as well, without a record.
 */
export const recordShare = live<{ objid: Numeric; type: number; mode: 1 | 2 }>('/Lives/User/qnlive_share')

/** Ten minutes of watching earn points. `from_id` is who shared the room, or 0. */
export const rewardWatching = live<{ from_id: Numeric }, { integral: Numeric }>('/api/IntegralAll/completeLiveTask', {
  once: true,
})
