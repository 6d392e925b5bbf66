import { emitter, endsWithScope, type Off } from '../basics'
import { frame } from '../frame'
import type { PlayerEvent, StreamPlayer } from './types'

/** The address to play is appended as it is. */
const PLAYER_PAGE = '/hybrid/html/live_broadcast/mo_html/index.html?webrtc='

/** What that page tells: `false` once it is connected, `true` whenever it plays, and the other events of its own player. */
export type PlayerPageNews = boolean | Exclude<PlayerEvent, 'playing'>

/** Plays in a page of its own, without a control and with the platform's watermark. */
export function createFramedPlayer(): StreamPlayer {
  const { on, emit } = emitter<Record<PlayerEvent, []>>()
  let view: HTMLElement | null | undefined
  let page: HTMLIFrameElement | undefined
  let release: Off = () => {}

  function stop() {
    release()
    page?.remove()
    page = undefined
  }

  /** Tells the framed page of the next tap, which it can't feel where something lies over the frame. */
  function handTapOn(to: HTMLIFrameElement) {
    const tapped = () => frame.post(to, { type: 'tap' })
    document.addEventListener('click', tapped, { once: true, capture: true })
    return () => document.removeEventListener('click', tapped, { capture: true })
  }

  return {
    on,
    stop: endsWithScope(stop),

    play(address, into = view) {
      stop()
      view = into
      const own = (page = Object.assign(document.createElement('iframe'), { title: '直播画面', allow: 'autoplay' }))
      own.style.cssText = 'display:block;width:100%;height:100%;border:0'
      return new Promise(connected => {
        const ends: Off[] = [connected]
        release = () => ends.splice(0).forEach(end => end())
        ends.push(
          frame.on(own, ({ type }) => {
            const news = type as PlayerPageNews
            if (news === false) return connected()
            if (news === 'autoplayBlocked') ends.push(handTapOn(own))
            emit(news === true ? 'playing' : news)
          }),
        )
        frame.open(own, PLAYER_PAGE + address)
        view?.append(own)
      })
    },

    show(into) {
      view = into
      if (page && page.parentElement !== into) into?.append(page)
    },
  }
}
