import { allRoutes } from '@server/routeList'
import { expect, test } from 'vitest'
import { CLIENT, startApp } from './app'
import type { Mood } from './network'

/** One page is only its bar, and a video page without its video stays black. */
const staysBlank = (route: string, mood: Mood) =>
  route === '/pages/home/miravelForward/miravelForward' ||
  (mood !== 'normal' && ['/pages/feiApp/feiApp', '/pages/newstyle/newstyle'].includes(route))

/** Opens every screen against a server in one mood. It grows by itself with each new page. */
export function sweep(mood: Mood, who: 'member' | 'visitor' = 'member') {
  test.for(allRoutes().map(one => [one.route, one] as const))(
    `%s bears a server that is ${mood}, for a ${who}`,
    async ([, { route, query, as, visitors }]) => {
      async function open(mood: Mood) {
        const app = await startApp(route, query, { mood, as: who === 'member' ? (as ?? CLIENT) : undefined })
        await app.wait(1000)
        if (visitors && who === 'visitor') expect(app.route(), 'a visitor is sent away').toBe(route)
        expect(app.busy(), 'a loading indicator is left up').toBe(false)
        expect(app.all('[role=progressbar][aria-label=正在加载]'), 'a loader is left up').toHaveLength(0)
        if (!staysBlank(route, mood)) expect(app.text(), 'the screen is blank').not.toBe('')
        // Also what a screen reader says.
        const slips = document.body.innerHTML.split('<').filter(part => /undefined|NaN|\bnull\b|\[object /.test(part))
        expect(slips, `shown when the server is ${mood}`).toEqual([])
        return app
      }
      const free = (text: string) => text.match(/免费|¥0(?![\d.]*[1-9])/g)?.length ?? 0
      const isFree = free((await open(mood)).text())
      if (mood !== 'normal' || (who === 'visitor' && !visitors)) return
      const text = (await open('sparse')).text()
      expect(free(text), `free where the server names no price: ${text}`).toBeLessThanOrEqual(isFree)
    },
  )
}
