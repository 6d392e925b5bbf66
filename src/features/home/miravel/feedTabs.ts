/** What the home tab and the Miravel tab do alike. */
import { reactive } from 'vue'
import { refreshMember } from '@/core/memberRecord'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { usePage } from '@/platform/pages'
import { hasToken, storage } from '@/platform/storage'

const GRACE = 200
/** Long enough for the first screen to be drawn. */
const A_FRAME = 50

/** The tab that the member has made their main page runs the start-up adverts and greetings. */
export const MainPage = { home: 1, miravel: 2 } as const
export const mainPage = () => Number(storage.get('page_Setup'))

/** Renews the member's record once, and makes up for a missing messaging login at every show. */
export function useMemberUpkeep() {
  const page = usePage()
  const connect = () => void handleLogin(currentMember())
  const renew = oneAtATime(async () => (await refreshMember({ loggedOut() {} })) && connect())
  page.onLoad(renew)
  // A registration or a face check may lead here with a token and no record.
  page.onShow(() => (hasToken() && !currentMember() ? renew() : connect()))
  return connect
}

/** Holds a tab's loader up until its first answers can appear together, so that no section pushes another down. */
export function useFirstScreen() {
  const page = usePage()
  let pending = 0
  function reveal() {
    if (!screen.loading) return
    screen.loading = false
    page.later(A_FRAME, () => (screen.drawn = true))
  }

  const screen = reactive({
    loading: true,
    /** True once the first screen is drawn, and the rest may follow: drawn together, both would hold a weak phone up. */
    drawn: false,
    waitFor(...work: Promise<unknown>[]) {
      pending++
      void Promise.allSettled(work).then(() => --pending || reveal())
      return Promise.all(work)
    },
    /** For when the main content is there: the rest gets only a moment more. */
    hurry: () => void (screen.loading && page.later(GRACE, reveal)),
  })
  return screen
}
