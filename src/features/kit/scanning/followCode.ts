import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'

export const SCANNER = '/pages/Scan/Scan'

function closeScanner() {
  if (pages.stack().at(-1)?.route !== SCANNER) return
  // Opened by its address, it has nothing below.
  if (pages.stack().length > 1) pages.back(1, { anim: 'fade-out', ms: 100 })
  else pages.switchTab(HOME)
}

/** A code of this app carries a route after its first "#". Either way the scanner closes. */
export function followCode(text = '') {
  closeScanner()
  if (!pages.go(text.split(/#(.*)/s)[1], { anim: 'fade-in', ms: 100, quiet: true })) void toast('这是其他应用的码，无法打开')
}
