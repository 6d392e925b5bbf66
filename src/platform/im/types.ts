import type { LocalFile, Off } from '../basics'

/** The `code` of a `PlatformError` from messaging. */
export const ImCode = {
  alreadyLoggedIn: 2025,
  noSuchUser: 2501,
  lineDown: 2800,
  passingTrouble: 2999,
  otherDevice: 3003,
  loginInvalid: 6014,
  roomGone: 6017,
  invalid: 10004,
  noRight: 10007,
  noSuchGroup: 10010,
  alreadyMember: 10013,
  muted: 10017,
  groupIdTaken: 10021,
  requestHandled: 10024,
  groupIdYours: 10025,
  groupFull: 10038,
  blocked: 20007,
  neverSignedIn: 70107,
} as const

/** The `operationType` of a group tip. */
export const Tip = { joined: 1, left: 2, expelled: 3, adminSet: 4, adminUnset: 5, groupChanged: 6, memberChanged: 7 } as const
/** The `operationType` of a system message. */
export const SystemNote = {
  joinRequest: 1,
  admitted: 2,
  turnedDown: 3,
  expelled: 4,
  dismissed: 5,
  created: 6,
  invited: 7,
  quit: 8,
  adminSet: 9,
  adminUnset: 10,
  remindChanged: 20,
  notice: 255,
} as const

/** The `cloudCustomData` of a one-to-one message. Without a mark it burns once it is read. */
export const Mark = { burn: '', burnt: '1', keep: '4' } as const

export const MOST_ADMINS = 5

export const SYSTEM_CONVERSATION = '@TIM#SYSTEM'

export interface Target {
  type: 'C2C' | 'GROUP'
  id: string
}

export interface SendOptions {
  /** Becomes `cloudCustomData`. */
  mark?: string
  receipt?: boolean
  /** For a service that thins out a crowded room: this one must arrive. */
  high?: boolean
  /** A signal between apps: it is heard by who is online, and stands in no conversation. */
  fleeting?: boolean
}

export interface ImProfile {
  userID: string
  nick: string
  avatar: string
}

export interface OwnProfile {
  nick?: string
  avatar?: string
  gender?: 'male' | 'female'
  selfSignature?: string
  allowType?: 'AllowAny' | 'NeedConfirm'
}

export interface GroupTip {
  operationType: number
  operatorID: string
  operatorNick?: string
  memberList: ImProfile[]
  newGroupProfile: GroupChange
}

export interface SystemNotice {
  operationType: number
  operatorID: string
  groupProfile: GroupProfile
  userDefinedField: string
  messageRemindType?: Conversation['messageRemindType']
}

interface Payloads {
  TIMTextElem: { text: string; atUserList?: string[] }
  /** The picture in three sizes: index 0 is the full one, 2 the small one. */
  TIMImageElem: { imageInfoArray: { imageUrl: string }[] }
  TIMVideoFileElem: { videoUrl: string; snapshotUrl: string }
  TIMSoundElem: { remoteAudioUrl: string; second: number }
  TIMFaceElem: { index: number; data: string }
  TIMFileElem: { fileUrl: string; fileName: string; fileSize: number }
  TIMCustomElem: { data: string; description: string; extension: string }
  TIMGroupTipElem: GroupTip
  TIMSystemElem: SystemNotice
}

/** Testing `type` tells what `payload` holds. */
export type Content = { [Type in keyof Payloads]: { type: Type; payload: Payloads[Type] } }[keyof Payloads]

export type ImMessage = Content & {
  ID: string
  /** "C2C" and a user id, "GROUP" and a group id, or the system's. */
  conversationID: string
  conversationType: Target['type'] | typeof SYSTEM_CONVERSATION
  from: string
  to: string
  flow: 'in' | 'out'
  /** Unix seconds. */
  time: number
  nick: string
  avatar: string
  nameCard: string
  cloudCustomData: string
  isPeerRead: boolean
  isRevoked: boolean
  isDeleted: boolean
  needReadReceipt: boolean
  readReceiptInfo?: { unreadCount: number }
  fleeting?: boolean
}

export interface History {
  /** Oldest first. */
  messageList: ImMessage[]
  nextReqMessageID: string
  isCompleted: boolean
}

export interface Conversation {
  conversationID: string
  type: ImMessage['conversationType']
  remark: string
  userProfile?: ImProfile
  groupProfile?: GroupProfile
  unreadCount: number
  isPinned: boolean
  messageRemindType: 'AcceptAndNotify' | 'AcceptNotNotify'
  lastMessage: { lastTime: number; messageForShow: string }
}

export interface ImEvents {
  ready: []
  notReady: []
  kickedOut: []
  error: [{ code: number; message: string }]
  /** Never one's own messages. */
  received: [ImMessage[]]
  /** One's own, from whichever window. */
  sent: [ImMessage[]]
  /** Changed by their sender, or read by a peer. */
  modified: [ImMessage[]]
  revoked: [ImMessage[]]
  conversations: [Conversation[]]
  unread: [number]
}

export type Fields = Record<string, string>

export interface GroupMember extends ImProfile {
  role: 'Owner' | 'Admin' | 'Member'
  nameCard: string
}

export interface GroupProfile {
  groupID: string
  name: string
  avatar: string
  ownerID: string
  memberCount: number
  maxMemberCount: number
  introduction: string
  notification: string
  createTime: number
  muteAllMembers: boolean
  joinOption: 'FreeAccess' | 'NeedPermission'
  /** `role` is empty for who is no member. `waits`: they have asked to join. */
  selfInfo: { role: GroupMember['role'] | ''; nameCard: string; waits?: boolean }
  fields: Fields
}

export type GroupChange = Partial<
  Pick<GroupProfile, 'name' | 'avatar' | 'introduction' | 'notification' | 'fields' | 'muteAllMembers' | 'joinOption'>
>

export interface NewGroup {
  groupID?: string
  name: string
  /** A live room: anyone may enter, and nothing that is said is kept. */
  live?: boolean
  avatar?: string
  members?: string[]
  fields?: Fields
}

export interface JoinRequest {
  groupID: string
  groupName: string
  applicant: string
  applicantNick: string
}

export type RoomEvent = { from: ImProfile; id: string } & (
  | { kind: 'text'; text: string }
  | { kind: 'custom'; data: string; extension: string }
  | { kind: 'entered' | 'left'; members: ImProfile[] }
  | { kind: 'changed'; profile: Partial<GroupProfile> }
  | { kind: 'notice'; data: string }
  | { kind: 'dismissed' }
)

export interface Groups {
  create(o: NewGroup): Promise<GroupProfile>
  join(id: string): Promise<'joined' | 'already' | 'waiting'>
  quit(id: string): Promise<void>
  dismiss(id: string): Promise<void>
  profile(id: string): Promise<GroupProfile>
  find(id: string): Promise<GroupProfile | null>
  /** `fields` are merged into those that the group has. */
  update(id: string, change: GroupChange): Promise<void>
  members(id: string, o?: { role?: string; offset?: number; count?: number; userIds?: string[] }): Promise<GroupMember[]>
  add(id: string, userIds: string[]): Promise<{ added: string[]; existed: string[] }>
  expel(id: string, userIds: string[]): Promise<void>
  requests(): Promise<JoinRequest[]>
  answer(request: JoinRequest, agree: boolean, text: string): Promise<void>
  onlineCount(id: string): Promise<number>
  watch(id: string, fn: (event: RoomEvent) => void): Off
}

export type FileKind = 'image' | 'video' | 'sound'
export type FileOptions = SendOptions & { seconds?: number; onProgress?(percent: number): void }

/** `userId`, `ready` and `unread()` are reactive. Calls made during a login, or while a cut line is mended, wait for it. */
export interface Im {
  /** Empty when logged out. */
  readonly userId: string
  readonly ready: boolean
  login(userId: string, signature: string): Promise<void>
  logout(): Promise<void>
  on<K extends keyof ImEvents>(event: K, fn: (...data: ImEvents[K]) => unknown): Off

  /** A message exists before it is sent, so that it can be shown at once. */
  text(to: Target, text: string, o?: SendOptions & { mentions?: string[] }): ImMessage
  custom(to: Target, body: { data: string; description?: string; extension?: string }, o?: SendOptions): ImMessage
  file(to: Target, kind: FileKind, file: LocalFile, o?: FileOptions): ImMessage
  /** Sending a message again after a failure never doubles it. */
  send(message: ImMessage): Promise<ImMessage>

  history(conversationID: string, cursor?: string, count?: number): Promise<History>
  find(id: string): ImMessage | undefined
  revoke(message: ImMessage): Promise<void>
  modify(message: ImMessage): Promise<ImMessage>
  remove(message: ImMessage): Promise<void>
  /** Marks one conversation as read; without an id, all. */
  markRead(conversationID?: string): Promise<void>
  sendReceipts(messages: ImMessage[]): Promise<void>
  readers(message: ImMessage, read: boolean): Promise<string[]>

  conversations(): Promise<Conversation[]>
  conversation(id: string): Promise<Conversation>
  pin(id: string, on: boolean): Promise<void>
  mute(id: string, on: boolean): Promise<void>
  clear(id: string): Promise<void>
  /** Takes it off the list until the next message; its history stays. */
  deleteConversation(id: string): Promise<void>
  /** Muted conversations and the system's don't count. */
  unread(): number

  /** Whether somebody is online; false also when that can't be known. */
  online(userId: string): Promise<boolean>
  profiles(userIds: string[]): Promise<ImProfile[]>
  blocked(): Promise<string[]>
  updateProfile(profile: OwnProfile): Promise<void>
  groups: Groups
}
