import { PlatformError } from '../basics'
import { openDevice } from '../media/devices'

export type Kind = 'audio' | 'video'

/**
 * The microphone or the camera. What is granted only after it was turned off again is freed at once, and a refusal then
 * fails nobody. `ended` hears when the phone has taken the device away.
 */
export function createCapture(kind: Kind, changed: () => void, ended: () => unknown) {
  let track: MediaStreamTrack | null = null
  /** The latest opening, unless it has failed or been undone. */
  let opening: { wanted: string; done: Promise<void> } | undefined
  let turn = 0

  function free() {
    track?.stop()
    track = null
    opening = undefined
    return ++turn
  }

  function stop() {
    free()
    changed()
  }

  /** A phone opens one camera at a time, so the one before is freed first. */
  async function open(wanted: MediaTrackConstraints) {
    const mine = free()
    try {
      const taken = (await openDevice(kind, wanted)).getTracks()[0]!
      if (mine === turn) track = taken
      else taken.stop()
      taken.onended = () => {
        if (taken !== track) return
        stop()
        ended()
      }
    } catch (error) {
      if (opening) throw error
    } finally {
      if (mine === turn && !track) opening = undefined
      if (mine === turn) changed()
    }
  }

  return {
    track: () => track,

    /** Opens the device, unless it is open or about to be with the same constraints. */
    start(constraints: MediaTrackConstraints) {
      const wanted = JSON.stringify(constraints)
      if (opening?.wanted !== wanted || track?.readyState === 'ended') opening = { wanted, done: open(constraints) }
      return opening.done
    },

    stop,
  }
}

/** Rejects with words for the person where the camera has no light. */
export async function light(camera: MediaStreamTrack, torch: boolean) {
  const unavailable = new PlatformError('unavailable', '无法使用闪光灯')
  if (!('torch' in camera.getSettings())) throw unavailable
  await camera.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }).catch(() => Promise.reject(unavailable))
}
