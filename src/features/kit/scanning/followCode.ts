import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'

export const SCANNER = '/pages/Scan/Scan'

/** A code of this app carries a route after its first "#". Either way the scanner closes. */
export function followCode(text = '', unreadable: string) {
  if (pages.stack().at(-1)?.route === SCANNER) pages.back(1, { anim: 'fade-out', ms: 100 })
  if (!pages.go(text.split(/#(.*)/s)[1], { anim: 'fade-in', ms: 100, quiet: true })) void toast(unreadable)
}
