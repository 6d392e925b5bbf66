/** What opens a page from outside: launch arguments, push notices, recommended needs, the mini player. */
import { quietly } from '@/core/answers'
import { throttle } from '@/core/taps'
import { refreshNoticeBadge } from '@/features/chat/noticeCounts/tabBadge'
import { CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { im, incomingRecord } from '@/platform/im'
import { launch } from '@/platform/launch'
import { miniPlayer } from '@/platform/media'
import { pages } from '@/platform/pages'
import { LAUNCH, LOGIN, pageTable } from '@/platform/pageTable'
import { push, type PushNotice } from '@/platform/push'
import { encrypt, isRoute, readRoute, routeText } from '@/platform/routes'
import type { Motion } from '@/platform/stack'
import { hasToken } from '@/platform/storage'

const PLAIN_SHORTCUT = '{"startFromLauncher":"shortcut"}'
const APP_NAME = 'Quarnivox'
const LEAST_VOLUME = 0.8

const top = () => pages.stack().at(-1)
/** Nothing opens by itself over a desktop page: whoever works there has their phone beside them. */
export const isAtDesk = () => !!pageTable[top()?.route ?? LAUNCH].wide

/** One tap on a notice can arrive twice: as a click, and as launch arguments. Text that is no route is ignored silently. */
function openUnlessOnTop(target: string, o: Motion & { pushed: boolean }) {
  const { path, query } = readRoute(target)
  const open = top()?.query
  // An order's room was opened with more arguments than a notice has: those that the notice lacks don't count.
  const wanted = routeText(path, query.sn ? { ...open, ...query } : query)
  return wanted === routeText(top()?.route ?? '', open) || pages.go(target, { ...o, quiet: !isRoute(path) })
}

export function checkArguments() {
  const { kind, text } = launch.arguments()
  const target = text.slice(text.indexOf('#') + 1)
  if (kind === 'icon' || !target) return
  launch.clear()
  if (hasToken()) openUnlessOnTop(target, { pushed: kind === 'push' })
  else pages.open(LOGIN, target === PLAIN_SHORTCUT ? {} : { pages: encrypt(target) })
}

/** On Android also the `url` of a notice that arrives is followed, and a `payload` that is a route itself. */
const followsPlainRoutes = () => hasToken() && device.platform !== 'ios'

export function followPushes() {
  const followed = new WeakSet<PushNotice>()
  const openChat = throttle((target: string) => openUnlessOnTop(target, { ms: 500, pushed: true }), 1000)

  const count = () => quietly(refreshNoticeBadge())
  // Also when the line is back: what came while the phone slept is told by no push.
  events.on('own_records_stale', count)
  push.on('received', notice => {
    void count()
    if (!followsPlainRoutes() || notice.title === APP_NAME || isAtDesk()) return
    if (device.volume() < LEAST_VOLUME) device.volume(LEAST_VOLUME)
    if (pages.go(notice.url, { pushed: true })) followed.add(notice)
  })

  push.on('click', notice => {
    const { payload } = notice
    if (followed.has(notice) || !hasToken()) return
    if (typeof payload === 'string') return followsPlainRoutes() && openUnlessOnTop(payload, { pushed: true })
    const openAlready = `${top()?.route}?conversationID=${top()?.query.conversationID}`
    if (payload?.pages && payload.pages !== openAlready) openChat(payload.pages)
  })

  push.connect()
}

export function followRecommendations() {
  const recommend = throttle((info: object) => {
    if (top()?.route === CALL_PAGE || isAtDesk()) return
    pages.open(
      '/pages/Questionnaire/RequirementRecommendation/RequirementRecommendation',
      {},
      { note: { info }, anim: 'zoom-fade-out', ms: 200 },
    )
  }, 3000)

  im.on('received', messages => {
    for (const need of messages.map(incomingRecord<{ RecommendedIM: number }>))
      if (need && same(need.RecommendedIM, 2)) recommend(need)
  })
}

export function followMiniPlayer() {
  miniPlayer.onReturn(route => top()?.route === '/pages/course/courseDetail/index' || pages.go(route, { quiet: true }))
}
