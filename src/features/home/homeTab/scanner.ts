import { onScopeDispose } from 'vue'
import { signedIn } from '@/core/session'
import type { Off } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'

const SCANNER = '/pages/Scan/Scan'
const EVENT = 'hs-scancode'
const UNREADABLE = '二维码识别错误'

/** A code of this app carries a route after its first "#". */
function follow(text = '') {
  if (pages.stack().at(-1)?.route === SCANNER) pages.back(1, { anim: 'fade-out', ms: 100 })
  if (!pages.go(text.split(/#(.*)/s)[1], { anim: 'fade-in', ms: 100, quiet: true })) void toast(UNREADABLE)
}

export function useScanner() {
  let stopListening: Off | undefined
  onScopeDispose(() => stopListening?.())

  return async function scan() {
    if (!signedIn()) return
    const { permittedOnAndroid } = await import('@/features/kit/permissions/permitted')
    if (!(await permittedOnAndroid('CAMERA'))) return
    stopListening?.()
    stopListening = events.on(EVENT, ([error, scanned]) =>
      scanned ? follow(scanned.result) : toast(error?.errMsg === 'scanCode:fail cancel' ? '扫码取消' : UNREADABLE),
    )
    pages.open(SCANNER, { evalName: EVENT, msg: '扫码', fil: '0,1,2', onlyFromCamera: true }, { anim: 'fade-in' })
  }
}
