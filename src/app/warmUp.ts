import { watch } from 'vue'
import { CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import { PROFILE, SERVICE } from '@/features/kit/routes/openProfile'
import { device } from '@/platform/device'
import { LAUNCH, type Route, tabs } from '@/platform/pageTable'
import { shell, stack } from '@/platform/stack'

/** Where most people go from the home tab. */
const MAIN_ROAD: Route[] = [
  ...tabs.map(({ route }) => route),
  '/pages/home/search/search',
  '/pages/home/search/searchResult',
  PROFILE,
  SERVICE,
  '/TUIKit/TUI-Conversation/conversation/conversation',
  '/TUIKit/TUI-Chat/chat',
  '/pages/min/order/index',
  // A call can't wait for its code, and a tab that is older than the last release finds none.
  CALL_PAGE,
]

const ROOMS: Route[] = ['/pages/live_broadcast/livePlayer/livePlayer', '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom']
/** From here most people go into a room. */
const LIVE_HOMES: Route[] = ['/pages/live_broadcast/index/index', '/pages/live/index']

/** Waits until nothing has come over the network for `ms`. An idle callback tells of the processor only, and Safari lacks it. */
function calm(ms: number) {
  return new Promise<void>(done => {
    const end = () => (arrivals.disconnect(), done())
    let timer = setTimeout(end, ms)
    const arrivals = new PerformanceObserver(() => {
      clearTimeout(timer)
      timer = setTimeout(end, ms)
    })
    arrivals.observe({ type: 'resource' })
  })
}

const firstPageShows = () => stack.some(page => page.shown && page.route !== LAUNCH)

async function fetchScreens(routes: Route[]) {
  for (const route of routes) {
    await calm(200)
    await shell.screens[route]?.()
  }
}

async function fetchRooms() {
  await fetchScreens(ROOMS)
  await (await import('@/features/live/panel/families')).fetchViewersPopups()
  performance.mark('rooms')
}

/** Fetches the code of the main road, screen by screen, while the person looks at the first page. */
export async function warmUp(fetchMap: () => Promise<unknown>) {
  if (device.savesData()) return
  // What a lost connection keeps from being fetched here loads with the tap that needs it.
  watch(
    () => LIVE_HOMES.includes(stack.at(-1)?.route ?? LAUNCH),
    next => next && void fetchRooms().catch(() => {}),
    { immediate: true },
  )
  do await calm(1000)
  while (!firstPageShows())
  try {
    await fetchMap()
    // What these screens may need besides their own code: an empty list's next step, a profile's card with its QR code, a
    // call's sound.
    await Promise.all([
      import('@/ui/NextStep.vue'),
      import('@/features/kit/sharing/LPainter.vue'),
      import('qr'),
      import('@/platform/rtc'),
    ])
    await fetchScreens(MAIN_ROAD)
    performance.mark('warm')
  } catch {
    // On a lost line the rest would fail too. Whatever is missing comes with its first tap.
  }
}
