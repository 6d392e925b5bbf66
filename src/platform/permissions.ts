import { modal } from './feedback'
import { launch } from './launch'

export type Permission = 'camera' | 'microphone' | 'location' | 'album' | 'calendar' | 'phone' | 'device'
/** refused: for this time. blocked: for good. off: the system denies it to every app. */
export type Verdict = 'granted' | 'refused' | 'blocked' | 'off'

async function tryCapture(wanted: MediaStreamConstraints): Promise<Verdict> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia(wanted)
    stream.getTracks().forEach(track => track.stop())
    return 'granted'
  } catch (error) {
    const { name, message } = error as Error
    // A missing or busy device is no refusal: whoever uses it will hear of that.
    if (name !== 'NotAllowedError') return 'granted'
    return /system/i.test(message) ? 'off' : 'refused'
  }
}

const tryPosition = () =>
  new Promise<Verdict>(done =>
    navigator.geolocation.getCurrentPosition(
      () => done('granted'),
      error => done(error.code === error.PERMISSION_DENIED ? 'refused' : 'granted'),
      { maximumAge: Infinity, timeout: 1 },
    ),
  )

/** A browser asks when a thing is first used; for all else it has no permission. */
const guarded: Partial<Record<Permission, { name: PermissionName; use(): Promise<Verdict> }>> = {
  camera: { name: 'camera', use: () => tryCapture({ video: true }) },
  microphone: { name: 'microphone', use: () => tryCapture({ audio: true }) },
  location: { name: 'geolocation', use: tryPosition },
}

/** Whether a permission has been given. It never makes the browser ask. */
export async function permissionState(permission: Permission): Promise<PermissionState> {
  const name = guarded[permission]?.name
  if (!name) return 'granted'
  try {
    return (await navigator.permissions.query({ name })).state
  } catch {
    return 'prompt'
  }
}

export async function askPermission(permission: Permission): Promise<Verdict> {
  const state = await permissionState(permission)
  if (state !== 'prompt') return state === 'granted' ? 'granted' : 'blocked'
  const verdict = await launch.whileAsked(guarded[permission]!.use())
  return verdict === 'refused' && (await permissionState(permission)) === 'denied' ? 'blocked' : verdict
}

/** No page may open the browser's settings: the person is asked to. */
export function openSettings() {
  void modal({ title: '提示', text: '请手动打开系统设置开启权限', cancel: false })
}
