import { type EffectScope, effectScope } from 'vue'
import { randomId } from '../basics'
import { http } from '../http'
import { readJson } from '../routes'
import { settings } from '../settings'
import { type Entry, type FromMember, type FromService, type Presence, SEAT_KEPT } from './protocol'

const RETRY = 1000

interface Listener {
  presence(): Presence
  heard(said: FromService): void
  /** The line was cut, and is being tried again. */
  cut(): void
  /** The line didn't come back while the seat was kept. */
  lost(): void
}

/** One stay in a room, kept up across cut lines. */
export function openSignalling(entry: Entry, listener: Listener) {
  const pass = randomId()
  let socket: ReturnType<typeof http.socket> | undefined
  let life: EffectScope
  let retry: ReturnType<typeof setTimeout> | undefined
  let givingUp: ReturnType<typeof setTimeout> | undefined = setTimeout(listener.lost, SEAT_KEPT)

  const say = (said: FromMember) => socket?.send(JSON.stringify(said))

  function heard(text: string) {
    clearTimeout(givingUp)
    givingUp = undefined
    const said = readJson<FromService>(text)
    if (said) listener.heard(said)
  }

  function cut() {
    socket = undefined
    retry = setTimeout(connect, RETRY)
    if (givingUp) return
    givingUp = setTimeout(listener.lost, SEAT_KEPT)
    listener.cut()
  }

  function connect() {
    const line = (socket = http.socket(settings.rtcSocket))
    life = effectScope(true)
    life.run(() => [line.onText(heard), line.onClose(cut)])
    say({ say: 'enter', pass, ...entry, ...listener.presence() })
  }

  function close() {
    life.stop()
    clearTimeout(retry)
    clearTimeout(givingUp)
    say({ say: 'leave' })
    socket?.close()
  }

  connect()
  return { say, close }
}
