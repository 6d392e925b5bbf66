import { openDevice } from '../media/devices'

export type Kind = 'audio' | 'video'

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
        const taken = (await openDevice(kind, wanted)).getTracks()[0]!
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
