/** The messaging service's end of a socket: a login first, then that user's operations. */
import { PlatformError } from '@/platform/basics'
import type { Login, Operation, Operations, Question, Reply, ResultOf } from '@/platform/im/protocol'
import { ImCode } from '@/platform/im/types'
import { readJson } from '@/platform/routes'
import { settings } from '@/platform/settings'
import type { Line, LineListener } from '../frame'
import { forgetTab, isSeenOnline, tellWatchers } from '../world/chat/presence'
import { noteConsent } from '../world/live/consent'
import { accountOf, blockListOf, exists, fail, hasSignedIn, isOnline, profileOf, signatureOf, tell } from './accounts'
import * as chats from './chats'
import * as groups from './groups'
import { records } from './records'
import { conversationFor, conversationsFor } from './views'

type Handlers = { [Name in Exclude<Operation, 'login'>]: (me: string, ...args: Parameters<Operations[Name]>) => ResultOf<Name> }

const groupIn = (conversationID: string) => /^GROUP(.*)/.exec(conversationID)?.[1]
const noSuchUser = () => fail(ImCode.noSuchUser, '用户不存在')

const handlers: Handlers = {
  ping() {},
  send(me, message) {
    const sent = chats.send(me, message)
    noteConsent(sent)
    return sent
  },
  modify: chats.modify,
  history: chats.history,
  revoke: chats.revoke,
  remove: chats.remove,
  markRead: chats.markRead,
  sendReceipts: chats.sendReceipts,
  readers: chats.readers,

  conversations: conversationsFor,
  conversation(me, id) {
    const groupID = groupIn(id)
    if (groupID !== undefined) groups.profile(me, groupID)
    if (id.startsWith('C2C') && !exists(id.slice('C2C'.length))) noSuchUser()
    return conversationFor(id, me)
  },
  pin: (me, id, pinned) => chats.changePlace(me, id, { pinned }),
  mute(me, id, muted) {
    const groupID = groupIn(id)
    return groupID ? groups.mute(me, groupID, muted) : chats.changePlace(me, id, { muted })
  },
  clear: chats.clear,
  deleteConversation: (me, id) => chats.changePlace(me, id, { readUpTo: records().position, listed: false, pinned: false }),

  online: isSeenOnline,
  profiles(_, userIds) {
    const known = userIds.filter(hasSignedIn)
    return known.length || !userIds.length ? known.map(profileOf) : noSuchUser()
  },
  blocked: blockListOf,
  updateProfile: (me, change) => void Object.assign(accountOf(me).profile, change),

  'groups.create': groups.create,
  'groups.join': groups.join,
  'groups.quit': groups.quit,
  'groups.dismiss': groups.dismiss,
  'groups.profile': groups.profile,
  'groups.find': groups.find,
  'groups.update': groups.update,
  'groups.members': groups.members,
  'groups.add': groups.add,
  'groups.expel': groups.expel,
  'groups.requests': groups.requests,
  'groups.answer': groups.answer,
  'groups.onlineCount': (_, id) => groups.onlineCount(id),
}

function login(line: Line, { appId, userId, signature, device, tab, beside, since }: Login): ResultOf<'login'> {
  if (appId !== settings.SDKAPPID || !device || signature !== signatureOf(userId)) fail(ImCode.loginInvalid, '登录已失效')
  const account = accountOf(userId)
  if (!beside && account.device && account.device !== device) {
    // A device that was away while another logged in doesn't take the login back by reconnecting.
    if (since !== undefined) fail(ImCode.otherDevice, '账号已在其他设备登录')
    tell(userId, () => ({ news: 'kickedOut' }))
    account.lines.clear()
    groups.leaveRooms(userId)
  }
  if (since !== undefined) groups.returnToRooms(userId)
  if (!beside) account.device = device
  forgetTab(userId, tab)
  account.lines.add(Object.assign(line, { tab }))
  if (account.lines.size === 1) tellWatchers(userId)
  return {
    profile: profileOf(userId),
    conversations: conversationsFor(userId),
    missed: since === undefined ? [] : chats.missedSince(userId, since),
    position: records().position,
  }
}

export function acceptLine(line: Line): LineListener {
  let me = ''

  function run({ operation, args }: Question) {
    if (operation === 'login') {
      if (me) fail(ImCode.alreadyLoggedIn, '已登录')
      const welcome = login(line, args[0] as Login)
      me = welcome.profile.userID
      return welcome
    }
    if (!accountOf(me).lines.has(line)) fail(ImCode.loginInvalid, '登录已失效')
    if (!Object.hasOwn(handlers, operation)) fail(ImCode.invalid, '请求格式不正确')
    return (handlers[operation] as (me: string, ...args: unknown[]) => unknown)(me, ...args.map(arg => arg ?? undefined))
  }

  function replyTo(question: Question): Reply {
    try {
      return { id: question.id, result: run(question) }
    } catch (error) {
      if (error instanceof PlatformError) return { id: question.id, error: { code: Number(error.code), message: error.message } }
      console.error(`Messaging failed at ${question.operation}`, error)
      return { id: question.id, error: { code: ImCode.passingTrouble, message: '服务繁忙，请稍后再试' } }
    }
  }

  return {
    heard(text) {
      const question = readJson<Question>(text)
      if (question) line.send(JSON.stringify(replyTo(question)))
    },
    closed() {
      if (!accountOf(me).lines.delete(line) || isOnline(me)) return
      groups.leaveRooms(me)
      tellWatchers(me)
    },
  }
}
