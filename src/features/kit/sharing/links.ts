import type { Arguments, Route } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'
import { settings } from '@/platform/settings'

/** The address that opens a route in the browser edition. The sharer usually rides in `from_member_id`. */
export const shareLink = <R extends Route>(route: R, query?: Arguments<R>) =>
  `${settings.baseurl}/index.html#${routeText(route, query)}`

/** A link without "#" is taken whole. */
export const routeOfLink = (link: string) => link.slice(link.indexOf('#') + 1)
