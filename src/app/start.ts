import { createPinia } from 'pinia'
import { createApp, effectScope } from 'vue'
import LaunchPage from '@/pages/index/index.vue'
import { PlatformError } from '@/platform/basics'
import { report } from '@/platform/faults'
import { expectScreens, pages, startPages } from '@/platform/pages'
import { HOME, LAUNCH } from '@/platform/pageTable'
import App from './App.vue'
import { untilLoaded } from './lateCode'
import { followLogins } from './logins'

addEventListener('unhandledrejection', event => {
  if (!(event.reason instanceof PlatformError)) return
  event.preventDefault()
  report(event.reason)
})

/** Shows the first page at once; the app object loads beside it, and the map of all pages when a page needs it. */
export function start(where: string) {
  const app = createApp(App).use(createPinia())
  app.config.errorHandler = report

  const first = { [LAUNCH]: async () => ({ default: LaunchPage }), [HOME]: () => import('@/pages/home/index_new.vue') }
  const fetchMap = expectScreens(first, async () => (await import('@/screens')).screens)
  const appObject = untilLoaded(() => import('./appObject'))

  const life = effectScope()
  life.run(startPages)
  life.run(followLogins)
  const show = setTimeout(() => app.mount(where))
  // The launch page's seconds are enough for the home tab's code to arrive.
  if (pages.stack()[0]?.route === LAUNCH) first[HOME]().catch(() => {})
  void appObject.then(({ runAppObject }) => life.active && life.run(runAppObject))

  function stop() {
    clearTimeout(show)
    app.unmount()
    life.stop()
  }
  return { fetchMap, stop }
}
