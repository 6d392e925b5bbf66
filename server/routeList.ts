import { existsSync } from 'node:fs'
import { html } from 'hono/html'
import { pageTable, type Route } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'
import { app } from './frame'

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
    built: existsSync(`src${route}.vue`),
    query: known[route]?.query ?? {},
    as: known[route]?.as,
    visitors: !!known[route]?.visitors,
  }))

app.get('/routes', context => {
  const routes = allRoutes().sort((a, b) => Number(b.built) - Number(a.built))
  const rows = routes.map(
    ({ route, title, built, query, as, visitors }) =>
      html`<tr class="${built ? 'built' : 'unbuilt'}">
        <td><a href="/index.html#${routeText(route, query)}">${route}</a></td>
        <td>${title}${visitors ? ' (open to visitors)' : ''}</td>
        <td>${built ? (as ?? '') : 'no screen'}</td>
      </tr>`,
  )
  return context.html(
    html`<!doctype html>
      <meta charset="utf-8" />
      <link rel="icon" href="/static/logo.svg" />
      <title>Quarnivox routes</title>
      <style>
        body {
          margin: 32px;
          font: 14px/1.7 system-ui;
        }
        td {
          padding-right: 24px;
        }
        .unbuilt {
          opacity: 0.45;
        }
      </style>
      <h1>${routes.filter(({ built }) => built).length} of ${routes.length} routes have a screen</h1>
      <p>Sign in as 13800000001, or as the member named beside a route: password quarni123, SMS code 888888, PIN 123456.</p>
      <p>
        Beside the app,
        <a href="/hybrid/html/live_broadcast/kb_html/index.html?data=flow10000003">a page pushes the anchor's camera</a> and
        <a href="/hybrid/html/live_broadcast/pc_html/index.html">another plays it</a>, in the browser in which the anchor is
        signed in.
      </p>
      <p><a href="/local/review">What waits for the platform</a> is passed or rejected on a page of its own.</p>
      <p><a href="/local/vouchers">The vouchers' codes</a>, to type or to scan.</p>
      <table>
        ${rows}
      </table>`,
  )
})
