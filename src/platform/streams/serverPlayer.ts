import type { Off } from '../basics'
import { createPicture, place } from '../rtc/playback'
import { follow } from './follow'
import type { PlayerEvent, StreamPlayer } from './types'

/** Plays what a media server sends. */
export function createServerPlayer(emit: (event: PlayerEvent) => void): Omit<StreamPlayer, 'on'> {
  let view: HTMLElement | null | undefined
  let picture: HTMLVideoElement | undefined
  let end: Off = () => {}

  const draw = () => picture && place(picture, view, () => emit('autoplayBlocked'))

  function stop() {
    end()
    picture?.remove()
    picture = undefined
  }

  return {
    stop,

    show(into) {
      view = into
      draw()
    },

    /** Resolves once something plays, and also when nobody sends yet. */
    async play(address, into) {
      view = into
      const own = (picture = Object.assign(createPicture(), { muted: false }))
      let begun = false
      await new Promise<void>((begins, fails) => {
        const unfollow = follow(address, own, draw, (event, why) => {
          const refused = why && !begun
          begun = true
          if (refused) fails(why)
          if (event === 'disconnected') stop()
          begins()
          if (!refused) emit(event)
        })
        end = () => {
          unfollow()
          begins()
        }
      })
    },
  }
}
