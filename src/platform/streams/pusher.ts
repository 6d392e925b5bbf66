import { emitter, endsWithScope, PlatformError } from '../basics'
import { rtc } from '../rtc'
import { entryAt, invalidAddress, isLocal } from './address'
import { watchLine } from './line'
import { createPublisher } from './publisher'
import type { PusherEvent, StreamPusher } from './types'

export function createPusher(): StreamPusher {
  const { on, emit } = emitter<Record<PusherEvent, []>>()
  const room = rtc.room('live')
  const publisher = createPublisher(room.outgoing)
  const { camera, microphone, preview, level, largestZoom, look } = room
  const muted = { camera: false, microphone: false }
  let paused = false
  let pushing = false

  function hold(on: boolean) {
    paused = on
    for (const device of ['camera', 'microphone'] as const) room.mute(device, paused || muted[device])
  }

  /** `room.leave` also frees the devices. */
  const ending = (end: () => void) => () => {
    pushing = false
    publisher.stop()
    end()
  }

  room.on('sending', publisher.tracksChanged)
  for (const line of [room, publisher])
    watchLine(line, 'up', {
      poor: () => emit('busy'),
      gone(how) {
        ending(room.leave)()
        emit(({ lost: 'disconnected', kickedOut: 'replaced', closed: 'closed' } as const)[how])
      },
    })

  async function open(address: string) {
    if (isLocal(address)) return room.enter(entryAt(address, 'anchor'))
    if (address.startsWith('rtmp')) throw new PlatformError('unavailable', '浏览器无法推送RTMP直播流')
    if (!/^https?:/.test(address)) throw invalidAddress()
    await publisher.push(address)
  }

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
      await open(address)
      pushing = true
      emit('connected')
    },

    mute(device, on) {
      muted[device] = on
      hold(paused)
    },

    pause() {
      hold(true)
      publisher.pause(true)
    },
    resume() {
      hold(false)
      publisher.pause(false)
    },
    stopSending: ending(room.stopSending),
    stop: endsWithScope(ending(room.leave)),
  }
}
