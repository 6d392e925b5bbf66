import { emitter } from '../basics'
import { rtc } from '../rtc'
import { entryAt } from './address'
import { watchLine } from './line'
import type { PusherEvent, StreamPusher } from './types'

export function createPusher(): StreamPusher {
  const { on, emit } = emitter<Record<PusherEvent, []>>()
  const room = rtc.room('live')
  const { camera, microphone, preview, level, largestZoom, look } = room
  const muted = { camera: false, microphone: false }
  let paused = false
  let pushing = false

  function hold(on: boolean) {
    paused = on
    for (const device of ['camera', 'microphone'] as const) room.mute(device, paused || muted[device])
  }

  const ending = (end: () => void) => () => {
    pushing = false
    end()
  }
  watchLine(room, 'up', {
    poor: () => emit('busy'),
    gone(how) {
      pushing = false
      emit(({ lost: 'disconnected', kickedOut: 'replaced', closed: 'closed' } as const)[how])
    },
  })

  return {
    on,
    camera,
    microphone,
    preview,
    level,
    largestZoom,
    look,
    pushing: () => pushing,

    async push(address) {
      await room.enter(entryAt(address, 'anchor'))
      pushing = true
      emit('connected')
    },

    mute(device, on) {
      muted[device] = on
      hold(paused)
    },

    pause: () => hold(true),
    resume: () => hold(false),
    stopSending: ending(room.stopSending),
    stop: ending(room.leave),
  }
}
