import { emitter, endsWithScope } from '../basics'
import { isLocal } from './address'
import { createRoomPlayer } from './roomPlayer'
import { createServerPlayer } from './serverPlayer'
import type { PlayerEvent, StreamPlayer } from './types'

export function createPlayer(): StreamPlayer {
  const { on, emit } = emitter<Record<PlayerEvent, []>>()
  const [room, server] = [createRoomPlayer(emit), createServerPlayer(emit)]
  let view: HTMLElement | null | undefined
  let current = room

  return {
    on,
    stop: endsWithScope(() => current.stop()),

    play(address, into = view) {
      current.stop()
      current = isLocal(address) ? room : server
      view = into
      return current.play(address, view)
    },

    show(into) {
      view = into
      current.show(view)
    },
  }
}
