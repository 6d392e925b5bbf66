import { shallowReactive } from 'vue'
import { emitter, PlatformError } from '../basics'
import { device } from '../device'
import { TAB_LOGIN } from '../login'
import { settings } from '../settings'
import { tabStorage } from '../storage'
import { type Line, lineDown, openLine, PATIENCE } from './line'
import type { News, Operation, Operations, ResultOf } from './protocol'
import { type Conversation, ImCode, type ImEvents, type ImProfile } from './types'

const FIRST_RETRY = 500
const SLOWEST_RETRY = 10_000
const NOBODY: ImProfile = { userID: '', nick: '', avatar: '' }

export const loggedOut = () => new PlatformError(ImCode.loginInvalid, '未登录')

interface Stay {
  userId: string
  signature: string
  entering?: Promise<void>
  line?: Line
  position?: number
  retry?: ReturnType<typeof setTimeout>
}

/** One login after the other, each kept up across cut lines until it is ended or refused. */
export function createSession(tab = device.tab) {
  const { on, emit } = emitter<ImEvents>()
  const state = shallowReactive({ profile: NOBODY, ready: false, unread: 0 })
  const waiting = new Set<() => void>()
  let current: Stay | undefined

  function setReady(ready: boolean) {
    if (ready === state.ready) return
    state.ready = ready
    emit(ready ? 'ready' : 'notReady')
  }

  function count(conversations: Conversation[]) {
    const unread = conversations
      .filter(one => one.messageRemindType === 'AcceptAndNotify')
      .reduce((sum, one) => sum + one.unreadCount, 0)
    const changed = unread !== state.unread
    state.unread = unread
    emit('conversations', conversations)
    if (changed) emit('unread', unread)
  }

  function end() {
    const stay = current
    if (!stay) return
    current = undefined
    clearTimeout(stay.retry)
    stay.line?.close()
    state.profile = NOBODY
    setReady(false)
    // Only a login that succeeded has announced conversations, which are taken back here.
    if (stay.position !== undefined) count([])
    waiting.forEach(goOn => goOn())
  }

  function kickedOut() {
    end()
    emit('kickedOut')
  }

  function heard(stay: Stay, said: News) {
    if (said.news === 'kickedOut') return kickedOut()
    if (said.news === 'conversations') return count(said.conversations)
    if (said.news === 'received') stay.position = said.position
    emit(said.news, said.messages)
  }

  async function enter(stay: Stay) {
    const { userId, signature, position: since } = stay
    stay.line = openLine({ heard: said => heard(stay, said), cut: () => state.ready && mend(stay, FIRST_RETRY) })
    const welcome = await stay.line.ask('login', {
      appId: settings.SDKAPPID,
      userId,
      signature,
      device: await device.id(),
      tab,
      beside: !!tabStorage.get(TAB_LOGIN.member),
      since,
    })
    if (current !== stay) throw loggedOut()
    stay.position = welcome.position
    state.profile = welcome.profile
    setReady(true)
    count(welcome.conversations)
    if (welcome.missed.length) emit('received', welcome.missed)
    waiting.forEach(goOn => goOn())
  }

  function mend(stay: Stay, delay: number) {
    function failed({ code, message }: PlatformError) {
      if (current !== stay) return
      if (code === ImCode.lineDown) return mend(stay, Math.min(delay * 2, SLOWEST_RETRY))
      if (code === ImCode.otherDevice) return kickedOut()
      end()
      emit('error', { code: Number(code), message })
    }
    stay.retry = setTimeout(() => enter(stay).catch(failed), delay)
    setReady(false)
  }

  async function login(userId: string, signature: string) {
    if (userId && state.profile.userID === userId) throw new PlatformError(ImCode.alreadyLoggedIn, '已登录')
    if (current?.userId === userId) return current.entering
    end()
    const stay: Stay = (current = { userId, signature })
    return (stay.entering = enter(stay).catch((error: unknown) => {
      if (current === stay) end()
      throw error
    }))
  }

  const untilSettled = () =>
    new Promise<void>(done => {
      const timer = setTimeout(goOn, PATIENCE)
      waiting.add(goOn)
      function goOn() {
        clearTimeout(timer)
        waiting.delete(goOn)
        done()
      }
    })

  async function ask<Name extends Operation>(operation: Name, ...args: Parameters<Operations[Name]>): Promise<ResultOf<Name>> {
    const stay = current
    if (stay && !state.ready) await untilSettled()
    // What one member asked for never goes out in the name of the next.
    if (!stay?.line || stay !== current) throw loggedOut()
    if (!state.ready) throw lineDown()
    return await stay.line.ask(operation, ...args)
  }

  return { state, on, login, end, ask }
}
