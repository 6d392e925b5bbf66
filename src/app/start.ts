import { createPinia } from 'pinia'
import { createApp, effectScope } from 'vue'
import LaunchPage from '@/pages/index/index.vue'
import { PlatformError } from '@/platform/basics'
import { report } from '@/platform/faults'
import { addScreens, linkedRoute, startPages } from '@/platform/pages'
import { HOME, LAUNCH } from '@/platform/pageTable'
import App from './App.vue'

addEventListener('unhandledrejection', event => {
  if (!(event.reason instanceof PlatformError)) return
  event.preventDefault()
  report(event.reason)
})

/** Shows the first page at once; the map of all pages and the app object load beside it. Gives the way to stop. */
export async function start(where: string) {
  const app = createApp(App).use(createPinia())
  app.config.errorHandler = report

  addScreens({ [LAUNCH]: async () => ({ default: LaunchPage }), [HOME]: () => import('@/pages/home/index_new.vue') })
  const allScreens = import('@/screens').then(({ screens }) => addScreens(screens))
  const appObject = import('./appObject')
  if (linkedRoute()) await allScreens.catch(report)

  const life = effectScope()
  life.run(startPages)
  app.mount(where)
  void Promise.all([appObject, allScreens]).then(([{ runAppObject }]) => life.active && life.run(runAppObject))

  return () => {
    app.unmount()
    life.stop()
  }
}
