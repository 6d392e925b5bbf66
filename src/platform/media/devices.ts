import { PlatformError } from '../basics'
import { launch } from '../launch'

const NAMES = { audio: '麦克风', video: '摄像头' }

/** The microphone or the camera. It rejects with words for the person. */
export async function openDevice(kind: 'audio' | 'video', wanted: MediaTrackConstraints | true = true) {
  try {
    return await launch.whileAsked(navigator.mediaDevices.getUserMedia({ [kind]: wanted }))
  } catch (error) {
    if ((error as Error).name === 'NotAllowedError') throw new PlatformError('refused', `需要${NAMES[kind]}权限`)
    throw new PlatformError('unavailable', `无法使用${NAMES[kind]}`)
  }
}
