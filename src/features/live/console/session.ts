/** Who is at the console, and which live they run: both last as long as the browser's tab. */
import { onScopeDispose, reactive, watchEffect } from 'vue'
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
  const live = tabStorage.get<LivePreview>(LIVE)
  const console = reactive({
    member: live && (resumeTabLogin() as TabMember | undefined),
    live,
    choosing: false,
    /** Rises with each new start of the same live. */
    run: 0,
  })
  let room: ConsoleRoom | undefined

  // Another tab may have marked the messaging login as the app's.
  watchEffect(() => {
    if (console.member && !same(storage.get('ishasLogin'), OWNER.console)) storage.set('ishasLogin', OWNER.console)
  })

  function forget() {
    if (console.member) storage.set('ishasLogin', OWNER.app)
    tabStorage.remove(LIVE)
    Object.assign(console, { member: undefined, live: undefined, choosing: false })
  }
  onScopeDispose(() => console.member && storage.set('ishasLogin', OWNER.app))

  function signOut() {
    room?.abandon()
    forget()
    logout()
  }

  // Whoever else is signed in in this browser stays so: the sign-in shows, and ends nothing before somebody uses it.
  if (console.member) void loginToMessaging(console.member.id)
  else forget()
  // Signing out here ends no live: its anchor can come back to it.
  im.on('kickedOut', () => {
    if (!console.member) return
    void toast('您的账号在其他设备登录')
    signOut()
  })
  // The login can also end in another tab, or by the server's word.
  events.on('login_ended', () => console.live && forget())

  return Object.assign(console, {
    signOut,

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
