import type { PlatformError } from '../basics'
import { rtc } from '../rtc'
import { createPicture, place } from '../rtc/playback'
import { entryAt } from './address'
import { createAwayNotice } from './away'
import { watchLine } from './line'
import type { PlayerEvent, StreamPlayer } from './types'

/** Long enough for the news of a show's regular end to come first. */
const NO_DATA_AFTER = 3000
/** The server waits two minutes for whoever pushes, and then closes the show. */
const GIVEN_UP_AFTER = 130_000

/** Plays a stream of the local server. */
export function createRoomPlayer(emit: (event: PlayerEvent) => void): Omit<StreamPlayer, 'on'> {
  const room = rtc.room('live')
  const away = createAwayNotice()
  let view: HTMLElement | null | undefined
  let pusher: { userId: string; sendsPicture: boolean } | undefined
  let recording: HTMLVideoElement | undefined
  let waiting: ReturnType<typeof setTimeout>[] = []

  function draw() {
    if (recording) place(recording, view, () => emit('autoplayBlocked'))
    if (pusher) room.show(pusher.userId, (pusher.sendsPicture && view) || null)
    if (pusher && !pusher.sendsPicture) view?.append(away)
    else away.remove()
  }

  const stopWaiting = () => waiting.forEach(clearTimeout)

  function missPusher() {
    view?.append(away)
    emit('noData')
  }

  function awaitPusher() {
    pusher = undefined
    waiting = [setTimeout(missPusher, NO_DATA_AFTER), setTimeout(end, GIVEN_UP_AFTER, 'disconnected')]
    draw()
  }

  function playing() {
    stopWaiting()
    draw()
    emit('playing')
  }

  function stop() {
    stopWaiting()
    room.leave()
    recording?.pause()
    recording?.remove()
    away.remove()
    pusher = recording = undefined
  }

  function end(how: 'disconnected' | 'closed') {
    stop()
    emit(how)
  }

  room.on('entered', ({ userId }) => {
    pusher = { userId, sendsPicture: false }
    playing()
  })
  room.on('video', ({ userId, on }) => {
    pusher = { userId, sendsPicture: on }
    draw()
  })
  room.on('left', awaitPusher)
  room.on('recording', src => {
    recording ??= Object.assign(createPicture(), { src, loop: true, muted: false })
    playing()
  })
  room.on('autoplayBlocked', () => emit('autoplayBlocked'))
  room.on('unreachable', () => emit('noData'))
  watchLine(room, 'down', { poor: () => emit('lag'), gone: how => end(how === 'closed' ? how : 'disconnected') })

  return {
    stop,

    async play(address, into) {
      view = into
      try {
        await room.enter(entryAt(address, 'audience'))
        if (!pusher && !recording) awaitPusher()
      } catch (error) {
        // It is no failure to be stopped, or replaced, on the way.
        if ((error as PlatformError).code !== 'left') throw error
      }
    },

    show(into) {
      view = into
      draw()
    },
  }
}
