/** Who is at the console, and which live they run: both last as long as the browser's tab. */
import { onScopeDispose, reactive, watch } from 'vue'
import { loginToMessaging } from '@/core/messaging'
import { logout } from '@/core/session'
import { resumeTabLogin, type TabMember } from '@/features/account/signIn/tabLogin'
import type { LivePreview } from '@/features/live/previews/api'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { im } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { storage, tabStorage } from '@/platform/storage'
import type { ConsoleRoom } from './consoleRoom'

const LIVE = 'yugao_data'
const CHOICE_AFTER = 800
/** Whose messaging login it is, as a value of `ishasLogin`. */
const OWNER = { app: '1', console: '2' }

export function useConsoleSession() {
  const page = usePage()
  page.spanLogins()
  const console = reactive({
    member: resumeTabLogin() as TabMember | undefined,
    live: tabStorage.get<LivePreview>(LIVE),
    choosing: false,
    /** Rises with each new start of the same live. */
    run: 0,
  })
  let room: ConsoleRoom | undefined

  // Another tab may have taken it back.
  watch(
    () => storage.get('ishasLogin'),
    owner => same(owner, OWNER.console) || storage.set('ishasLogin', OWNER.console),
    { immediate: true },
  )
  onScopeDispose(() => storage.set('ishasLogin', OWNER.app))

  function forget() {
    tabStorage.remove(LIVE)
    Object.assign(console, { member: undefined, live: undefined, choosing: false })
  }

  function signOut() {
    room?.abandon()
    forget()
    logout()
  }

  /** Somebody has signed in with this account elsewhere. */
  function kickedOut(told: string) {
    void toast(told)
    room?.giveUp()
    signOut()
  }

  if (console.member && console.live) void loginToMessaging(console.member.id)
  else signOut()
  im.on('kickedOut', () => kickedOut('您的账号在其他设备登录'))
  // In another tab, or by the server's word.
  events.on('login_ended', () => console.live && forget())

  return Object.assign(console, {
    signOut,
    kickedOut,

    signedIn(member: TabMember) {
      console.member = member
      void loginToMessaging(member.id)
      void toast('登录成功', { icon: 'success' })
      page.later(CHOICE_AFTER, () => (console.choosing = !!console.member))
    },

    choose(live: LivePreview | undefined) {
      if (!live) return toast('请选择直播预约')
      tabStorage.set(LIVE, live)
      Object.assign(console, { live, choosing: false })
    },

    startAnew: () => console.run++,
    runs: (next: ConsoleRoom) => (room = next),
  })
}

export type ConsoleSession = ReturnType<typeof useConsoleSession>
