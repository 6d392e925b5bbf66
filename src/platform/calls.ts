/** Inviting to a call. Each step is a record in the two members' chat, and that record is also the signal. */
import { onScopeDispose, shallowRef } from 'vue'
import { emitter, PlatformError, same } from './basics'
import { im, ImCode, incomingRecord } from './im'

/** Video, voice. */
export type CallKind = 1 | 2

export interface CallEvent {
  userId: string
  kind: CallKind
}

interface Invitation extends CallEvent {
  inviteID: string
  incoming: boolean
}

interface CallRecord {
  businessID: 1
  actionType: number
  inviteID: string
  call_type: CallKind
  /** Seconds talked. */
  call_end: number
  line_busy?: boolean
}

const Action = { started: 1, cancelled: 2, refused: 4, notAnswered: 5 } as const
const RINGS_FOR = 30_000

type Ending = 'cancelled' | 'noAnswer' | 'timeout' | 'busy' | 'rejected' | 'ended'
const { on, emit } = emitter<Record<'invited' | Ending, [CallEvent]>>()
const open = shallowRef<Invitation>()
let timer: ReturnType<typeof setTimeout> | undefined

function write({ userId, inviteID, kind }: Invitation, actionType: number, line_busy?: boolean) {
  const record: CallRecord = { businessID: 1, actionType, inviteID, call_type: kind, call_end: 0, line_busy }
  return im.send(im.custom({ type: 'C2C', id: userId }, { data: JSON.stringify(record) }))
}

function begin(invitation: Invitation) {
  open.value = invitation
  timer = setTimeout(() => (invitation.incoming ? end('timeout') : end('noAnswer', Action.notAnswered)), RINGS_FOR)
}

function end(ending: Ending, actionType?: number) {
  const invitation = open.value
  if (!invitation) return
  open.value = undefined
  clearTimeout(timer)
  // A peer that can't be told stops by its own clock.
  if (actionType) write(invitation, actionType).catch(() => {})
  emit(ending, { userId: invitation.userId, kind: invitation.kind })
}

function invited(userId: string, { inviteID = '', call_type }: Partial<CallRecord>) {
  const invitation: Invitation = { userId, inviteID, kind: same(call_type, 1) ? 1 : 2, incoming: true }
  if (open.value) return void write(invitation, Action.refused, true).catch(() => {})
  begin(invitation)
  emit('invited', { userId, kind: invitation.kind })
}

function answered(userId: string, { inviteID, actionType, line_busy }: Partial<CallRecord>) {
  if (open.value?.userId !== userId || open.value.inviteID !== inviteID) return
  if (actionType === Action.cancelled) end('cancelled')
  if (actionType === Action.notAnswered) end('timeout')
  if (actionType === Action.refused) end(line_busy ? 'busy' : 'rejected')
}

export const calls = {
  on,

  /** Hears invitations and their answers until the calling scope ends. */
  listen() {
    im.on('received', messages => {
      const signals = messages
        .map(message => ({ from: message.from, record: incomingRecord<CallRecord>(message) ?? {} }))
        .filter(({ record }) => same(record.businessID, 1) && record.inviteID)
      for (const signal of signals) {
        const { from, record } = signal
        if (record.actionType !== Action.started) answered(from, record)
        // After a cut line, a call that is long over arrives together with its end.
        else if (!record.call_end && signals.findLast(other => other.record.inviteID === record.inviteID) === signal)
          invited(from, record)
      }
    })
    im.on('notReady', () => im.userId || end('ended'))
    onScopeDispose(() => end('ended'))
  },

  /** Whether an invitation waits for this end's answer. Reactive. */
  ringing: () => !!open.value?.incoming,

  async profiles(userIds: string[]) {
    const profiles = await im.profiles(userIds).catch((error: PlatformError) => {
      throw error.code === ImCode.noSuchUser ? new PlatformError(ImCode.neverSignedIn, '呼叫的用户还没有登录过Quarnivox') : error
    })
    return profiles.map(({ userID, nick, avatar }) => ({ userId: userID, nickName: nick, faceUrl: avatar }))
  },

  async call(userId: string, kind: CallKind) {
    if (open.value) throw new PlatformError('busy', '正在通话中')
    const invitation = { userId, kind, inviteID: `${im.userId}-${Date.now()}`, incoming: false }
    begin(invitation)
    await write(invitation, Action.started).catch((error: unknown) => {
      if (open.value === invitation) end('ended')
      throw error
    })
  },

  reject: () => void (calls.ringing() && end('ended', Action.refused)),
  hangup: () => end('ended', calls.ringing() ? Action.refused : Action.cancelled),
}
