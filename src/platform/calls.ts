/** One-to-one calls. Each step is a record in the two members' chat, and that record is also the signal. */
import { onScopeDispose, shallowRef } from 'vue'
import { emitter, PlatformError, same } from './basics'
import { im, ImCode, incomingRecord, Mark } from './im'
import { readJson } from './routes'
import type { RtcRoom } from './rtc'

/** 1 is a video call, 2 a voice call. */
export type CallKind = 1 | 2

export interface CallEvent {
  userId: string
  kind: CallKind
}

interface Invitation extends CallEvent {
  inviteID: string
  incoming: boolean
}

interface Call extends Invitation {
  media: Promise<RtcRoom>
  signature: Promise<string>
  /** The moment from which both people were in the call. */
  since?: number
}

interface CallRecord {
  businessID: 1
  actionType: number
  inviteID: string
  inviteeList: string[]
  call_type: CallKind
  /** `Details` as JSON text. */
  data: string
  line_busy?: boolean
}

interface Details {
  /** Seconds talked; only in the record of the end. */
  call_end?: number
  data?: { cmd: 'switchToAudio' }
}

interface Host {
  /** Proves to the media service who the member is. */
  signature(): Promise<string>
  /** Whether the member is in a talk other than a call. */
  isBusy(): boolean
}

const Action = { started: 1, cancelled: 2, accepted: 3, refused: 4, notAnswered: 5 } as const
const RINGS_FOR = 30_000

/** How a call can end; `ended` means that this phone hung up, and `elsewhere` that the member has answered in another tab. */
export const callEndings = [
  'cancelled',
  'noAnswer',
  'timeout',
  'busy',
  'rejected',
  'peerLeft',
  'lost',
  'ended',
  'elsewhere',
] as const
export type CallEnding = (typeof callEndings)[number]

const { on, emit } = emitter<
  Record<'invited' | 'connected' | 'toVoice' | CallEnding, [CallEvent]> & {
    peerVideo: [on: boolean]
    reconnecting: []
    autoplayBlocked: []
    noMicrophone: [reason: PlatformError]
    noCamera: [reason: PlatformError]
  }
>()
const open = shallowRef<Call>()
const unanswered = shallowRef(false)
let timer: ReturnType<typeof setTimeout> | undefined
let host: Host

const eventOf = ({ userId, kind }: Call): CallEvent => ({ userId, kind })

function write(call: Invitation, actionType: number, details: Details = {}, line_busy?: boolean) {
  const { userId, inviteID, kind: call_type } = call
  const inviteeList = [call.incoming ? im.userId : userId]
  const record: CallRecord = {
    businessID: 1,
    actionType,
    inviteID,
    inviteeList,
    call_type,
    data: JSON.stringify(details),
    line_busy,
  }
  return im.send(im.custom({ type: 'C2C', id: userId }, { data: JSON.stringify(record) }, { mark: Mark.keep }))
}

/** Sends a record without waiting for it: a peer that isn't reached ends the call by its own clock. */
const tell: (...args: Parameters<typeof write>) => void = (...args) => void write(...args).catch(() => {})

function awaitConnection({ incoming }: Call) {
  clearTimeout(timer)
  timer = setTimeout(() => (incoming ? end('timeout') : end('noAnswer', Action.notAnswered)), RINGS_FOR)
}

async function loadMedia() {
  const { rtc } = await import('./rtc').catch(() => Promise.reject(new PlatformError('transport', '网络连接失败')))
  const room = rtc.room('meeting')
  room.look({ style: 1, smooth: 9, white: 9 })
  return room
}

/** Does nothing for a call that has ended meanwhile: no device may open after that. */
async function withMedia(use: (room: RtcRoom, call: Call) => unknown) {
  const call = open.value
  const room = await call?.media.catch(() => undefined)
  if (room && call === open.value) await use(room, call!)
}

function begin(invitation: Invitation) {
  const call: Call = (open.value = { ...invitation, media: loadMedia(), signature: host.signature() })
  unanswered.value = call.incoming
  awaitConnection(call)
  // Nobody has refused a call that this phone can't show: it goes on ringing at the other end.
  call.media.catch(() => call === open.value && (unanswered.value ? end('lost') : calls.hangup('lost')))
  return call
}

function end(ending: CallEnding, actionType?: number) {
  const call = open.value
  if (!call) return
  open.value = undefined
  unanswered.value = false
  clearTimeout(timer)
  call.media.then(room => room.leave()).catch(() => {})
  // The caller alone writes the end: when the time is up, both hang up at once.
  if (call.since && !call.incoming) tell(call, Action.started, { call_end: Math.ceil((Date.now() - call.since) / 1000) })
  if (!call.since && actionType) tell(call, actionType)
  emit(ending, eventOf(call))
}

async function enter(room: RtcRoom, call: Call) {
  const endFor = (ending: CallEnding) => () => call === open.value && calls.hangup(ending)
  room.on('entered', () => {
    clearTimeout(timer)
    call.since = Date.now()
    emit('connected', eventOf(call))
  })
  room.on('video', ({ on }) => emit('peerVideo', on))
  for (const event of ['reconnecting', 'autoplayBlocked'] as const) room.on(event, () => emit(event))
  room.on('left', endFor('peerLeft'))
  for (const event of ['lost', 'kickedOut', 'closed'] as const) room.on(event, endFor('lost'))
  const lost = (reason: PlatformError) => emit('noMicrophone', reason)
  room.microphone({ lost }).catch(lost)

  // The room's id names the only two who are let in.
  const roomId = ['call', ...[im.userId, call.userId].sort(), call.inviteID].join(':')
  const signature = await call.signature
  if (call === open.value) await room.enter({ roomId, userId: im.userId, signature, role: 'anchor' }).catch(endFor('lost'))
}

function goOnByVoice(call: Call) {
  call.kind = 2
  void calls.camera(null)
  emit('toVoice', eventOf(call))
}

function invited(userId: string, { inviteID = '', call_type }: Partial<CallRecord>) {
  const invitation: Invitation = { userId, inviteID, kind: same(call_type, 1) ? 1 : 2, incoming: true }
  if (open.value || host.isBusy()) tell(invitation, Action.refused, {}, true)
  else emit('invited', eventOf(begin(invitation)))
}

function answered(userId: string, { inviteID, actionType, line_busy }: Partial<CallRecord>, details: Details) {
  const call = open.value
  if (call?.userId !== userId || call.inviteID !== inviteID) return
  if (details.data?.cmd === 'switchToAudio' && call.kind === 1) goOnByVoice(call)
  if (details.call_end !== undefined) end('peerLeft')
  // Another tab of the peer may still be ringing.
  if (call.since) return
  if (actionType === Action.accepted) awaitConnection(call)
  if (actionType === Action.cancelled) end('cancelled')
  if (actionType === Action.notAnswered) end('timeout')
  if (actionType === Action.refused) end(line_busy ? 'busy' : 'rejected')
}

export const calls = {
  on,

  /** Hears invitations and their answers until the calling scope ends. */
  listen(app: Host) {
    host = app
    im.on('received', messages => {
      const signals = messages
        .map(message => ({ from: message.from, record: incomingRecord<CallRecord>(message) ?? {} }))
        .filter(({ record }) => same(record.businessID, 1) && record.inviteID)
      for (const signal of signals) {
        const { from, record } = signal
        const details = readJson<Details>(record.data) ?? {}
        if (record.actionType !== Action.started || details.call_end !== undefined || details.data)
          answered(from, record, details)
        // After a cut line, a call that is long over arrives together with its end.
        else if (signals.findLast(other => other.record.inviteID === record.inviteID) === signal) invited(from, record)
      }
    })
    im.on('sent', messages => {
      const records = messages.map(({ type, payload }) =>
        type === 'TIMCustomElem' ? readJson<CallRecord>(payload.data) : undefined,
      )
      if (unanswered.value && records.some(record => record?.inviteID === open.value?.inviteID)) end('elsewhere')
    })
    im.on('notReady', () => im.userId || end('ended'))
    onScopeDispose(() => end('ended'))
  },

  /** The invitation that waits for this end's answer, if any. Reactive. */
  ringing: () => (unanswered.value && open.value ? eventOf(open.value) : undefined),

  async profiles(userIds: string[]) {
    const profiles = await im.profiles(userIds).catch((error: PlatformError) => {
      throw error.code === ImCode.noSuchUser ? new PlatformError(ImCode.neverSignedIn, '呼叫的用户还没有登录过Quarnivox') : error
    })
    return profiles.map(({ userID, nick, avatar }) => ({ userId: userID, nickName: nick, faceUrl: avatar }))
  },

  /** A call that can't be placed ends, and rejects. */
  async call(userId: string, kind: CallKind) {
    if (open.value) throw new PlatformError('busy', '正在通话中')
    const call = begin({ userId, kind, inviteID: `${im.userId}-${Date.now()}`, incoming: false })
    try {
      await write(call, Action.started)
    } catch (error) {
      if (call === open.value) end('ended')
      throw error
    }
    if (call === open.value) void withMedia(enter)
  },

  accept() {
    if (!open.value || !unanswered.value) return
    unanswered.value = false
    awaitConnection(open.value)
    tell(open.value, Action.accepted)
    void withMedia(enter)
  },

  reject: () => void (unanswered.value && calls.hangup()),
  hangup: (ending: CallEnding = 'ended') => end(ending, unanswered.value ? Action.refused : Action.cancelled),

  /** A video call goes on without pictures, at both ends. */
  toVoice() {
    if (open.value?.kind !== 1) return
    tell(open.value, Action.started, { data: { cmd: 'switchToAudio' } })
    goOnByVoice(open.value)
  },

  /** `null` turns it off. Like `mute`, it rejects with words for the person where the device can't be had. */
  camera: (view: HTMLElement | null, front = true) =>
    withMedia(room => room.camera(view && { view, front, lost: reason => emit('noCamera', reason) })),
  remote: (view: HTMLElement | null) => void withMedia((room, { userId }) => room.show(userId, view)),
  loudspeaker: (on: boolean) => void withMedia(room => room.loudspeaker(on)),
  mute: (on: boolean) =>
    withMedia(room => {
      room.mute('microphone', on)
      return on || room.microphone({})
    }),
}
