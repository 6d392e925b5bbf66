import { readFileSync } from 'node:fs'
import { html } from 'hono/html'
import { pageTable, type Route } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'
import { app } from './frame'
import { toolHead } from './toolHead'

interface Example {
  query?: object
  /** The mobile number of a member for whom it shows something; by default the client. */
  as?: string
  /** Visitors may read it: share links lead there. */
  visitors?: boolean
}
const known: Partial<Record<Route, Example>> = {}

/** Arguments that open something real, for /routes and for the sweep over all screens. */
export const examples = (more: typeof known) => void Object.assign(known, more)

export const allRoutes = () =>
  (Object.keys(pageTable) as Route[]).map(route => ({
    route,
    title: pageTable[route].title ?? '',
    query: known[route]?.query ?? {},
    as: known[route]?.as,
    visitors: !!known[route]?.visitors,
  }))

/** The area of the house from which a page takes most of its parts; those of `kit` stand in all pages. */
function areaOf(route: Route) {
  const used = readFileSync(`src${route}.vue`, 'utf8').matchAll(/@\/features\/(?!kit\/)(\w+)\//g)
  const areas = Array.from(used, ([, area]) => area!)
  const times = (area: string) => areas.filter(one => one === area).length
  return areas.sort((a, b) => times(b) - times(a))[0] ?? 'kit'
}

app.get('/routes', context => {
  const routes = allRoutes().map(one => ({ ...one, area: areaOf(one.route) }))
  const areas = [...new Set(routes.map(({ area }) => area))].sort()
  return context.html(
    html`<!doctype html>
      ${toolHead('Quarnivox routes')}
      <style>
        body {
          margin: 32px;
          font: 14px/1.7 system-ui;
        }
        td {
          padding-right: 24px;
        }
      </style>
      <h1>${routes.length} screens</h1>
      <p>Sign in as 13800000001, or as the member named beside a route: password quarni123, SMS code 888888, PIN 123456.</p>
      <p>Beside the app, the local server has pages of its own:</p>
      <ul>
        <li><a href="/local/review">What waits for the platform</a> is passed or rejected.</li>
        <li><a href="/local/live">The system account</a> speaks into a live room.</li>
        <li>
          An advert lies over <a href="/local/adverts/3">the launch page</a>, <a href="/local/adverts/5">the courses</a> or
          <a href="/local/adverts/8">the consulting room</a>, once for each visit from here.
        </li>
        <li><a href="/local/vouchers">The vouchers' codes</a> are there to type or to scan.</li>
        <li>
          <a href="/hybrid/html/live_broadcast/kb_html/index.html?data=flow10000003">A page pushes the anchor's camera</a> and
          <a href="/hybrid/html/live_broadcast/pc_html/index.html">another plays it</a>, in the browser in which the anchor is
          signed in.
        </li>
      </ul>
      <p>${areas.map(area => html`<a href="#${area}">${area}</a> `)}</p>
      ${areas.map(
        area =>
          html`<h2 id="${area}">${area}</h2>
            <table>
              ${routes
                .filter(one => one.area === area)
                .map(
                  ({ route, title, query, as, visitors }) =>
                    html`<tr>
                      <td><a href="/index.html#${routeText(route, query)}">${route}</a></td>
                      <td>${title}${visitors ? ' (open to visitors)' : ''}</td>
                      <td>${as ?? ''}</td>
                    </tr>`,
                )}
            </table>`,
      )}`,
  )
})
