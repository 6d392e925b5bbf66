/** Asks for microphone and camera before a live call. A refusal is told, but the page doesn't wait for it. */
import { modal } from '@/platform/feedback'
import { askPermission, openSettings } from '@/platform/permissions'

const GRANTED = 1
const results = { granted: GRANTED, off: 2, refused: 0, blocked: -1 }

async function check(permission: 'microphone' | 'camera', name: string) {
  const verdict = await askPermission(permission)
  if (verdict === 'off') void modal({ text: `系统${name}已关闭`, cancel: false })
  else if (verdict !== 'granted')
    void modal({ text: `需要${name}权限`, ok: '设置' }).then(answer => answer === 'ok' && openSettings())
  return results[verdict]
}

/** 1 granted, 2 switched off for the whole system, anything else refused. */
const checkPermissionCamera = () => check('camera', '相机')

/** With the microphone granted the camera's check follows, unawaited. */
export async function checkPermissionRecord() {
  const result = await check('microphone', '麦克风')
  if (result === GRANTED) void checkPermissionCamera()
  return result
}
