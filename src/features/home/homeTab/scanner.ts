import { onScopeDispose } from 'vue'
import { signedIn } from '@/core/session'
import { followCode, SCANNER } from '@/features/kit/scanning/followCode'
import type { Off } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'

const EVENT = 'hs-scancode'
const UNREADABLE = '二维码识别错误'

export function useScanner() {
  let stopListening: Off | undefined
  const drop = () => stopListening?.()
  // When this page shows again, the scanner has closed.
  usePage().onShow(drop)
  onScopeDispose(drop)

  return async function scan() {
    if (!signedIn()) return
    const { permittedOnAndroid } = await import('@/features/kit/permissions/permitted')
    // Also without the camera, a picture can be chosen on the scanner's page.
    if (!(await permittedOnAndroid('CAMERA', { isType: 9 }))) return
    drop()
    stopListening = events.on(EVENT, ([error, scanned]) =>
      scanned ? followCode(scanned.result) : toast(error?.errMsg === 'scanCode:fail cancel' ? '扫码取消' : UNREADABLE),
    )
    pages.open(SCANNER, { evalName: EVENT, msg: '扫码', fil: '0,1,2' }, { anim: 'fade-in' })
  }
}
