import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'

export const SCANNER = '/pages/Scan/Scan'

function closeScanner() {
  if (pages.stack().at(-1)?.route !== SCANNER) return
  // A scanner that was opened by its address has no page below it.
  if (pages.stack().length > 1) pages.back(1, { anim: 'fade-out', ms: 100 })
  else pages.switchTab(HOME)
}

/** Closes the scanner, and opens the route that a code of this app carries after its first "#". */
export function followCode(text = '') {
  closeScanner()
  if (!pages.go(text.split(/#(.*)/s)[1], { anim: 'fade-in', ms: 100, quiet: true })) void toast('这是其他应用的码，无法打开')
}
