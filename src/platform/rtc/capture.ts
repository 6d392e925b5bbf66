import { PlatformError } from '../basics'
import { launch } from '../launch'

export type Kind = 'audio' | 'video'

const NAMES = { audio: '麦克风', video: '摄像头' }

async function takeTrack(kind: Kind, wanted: MediaTrackConstraints) {
  try {
    const stream = await launch.stayInFront(navigator.mediaDevices.getUserMedia({ [kind]: wanted }))
    return stream.getTracks()[0]!
  } catch (error) {
    if ((error as Error).name === 'NotAllowedError') throw new PlatformError('refused', `需要${NAMES[kind]}权限`)
    throw new PlatformError('unavailable', `无法使用${NAMES[kind]}`)
  }
}

/** The microphone or the camera. What is granted only after it was turned off again is freed at once. */
export function createCapture(kind: Kind, changed: () => void) {
  let track: MediaStreamTrack | null = null
  let muted = false
  let turn = 0

  function free() {
    track?.stop()
    track = null
    return ++turn
  }

  return {
    track: () => track,
    isOn: () => !!track && !muted,

    /** A phone opens one camera at a time, so the one before is freed first. */
    async start(wanted: MediaTrackConstraints) {
      const mine = free()
      try {
        const taken = await takeTrack(kind, wanted)
        if (mine !== turn) return taken.stop()
        track = Object.assign(taken, { enabled: !muted })
      } finally {
        if (mine === turn) changed()
      }
    },

    stop() {
      free()
      changed()
    },

    mute(on: boolean) {
      muted = on
      if (track) track.enabled = !on
      changed()
    },
  }
}
