import type { Off, PlatformError } from '../basics'
import { type Feed, feedOf } from './feeds'
import { mayPass } from './session'
import type { PlayerEvent } from './types'

const CHECKED_EVERY = 1000
/** These four count checks in a row that find nothing new. */
const NO_DATA_AFTER = 3
const TRIED_AGAIN_EVERY = 4
/** By this time the connection is replaced, even if it hasn't ended. */
const OPENED_ANEW_AFTER = 12
const GIVEN_UP_AFTER = 20
/** Three short stops in some ten seconds make a poor line: each counts a little less with every check. */
const POOR_FROM = 2
const FADES_TO = 0.9

/**
 * Keeps a media server's stream coming into a picture, and tells how it goes by what arrives, whichever way that is.
 * Nothing follows `disconnected`; it has a reason where trying again can't help.
 */
export function follow(
  address: string,
  picture: HTMLVideoElement,
  ready: () => void,
  tell: (event: PlayerEvent, why?: PlatformError) => void,
): Off {
  const openFeed = feedOf(address)
  let feed: Feed | undefined
  let failure: PlatformError | undefined
  let arrived = 0
  let still = 0
  let stops = 0
  let plays = false

  function open() {
    feed?.close()
    failure = undefined
    const own: Feed = openFeed(address, picture, { ready, over: why => feed === own && (failure ??= why) })
    feed = own
  }

  function close() {
    clearInterval(clock)
    feed?.close()
    feed = undefined
  }

  function giveUp() {
    close()
    tell('disconnected', failure && !mayPass(failure) ? failure : undefined)
  }

  function goesOn() {
    stops = stops * FADES_TO + Number(plays && still > 0)
    if (!plays) tell('playing')
    else if (stops > POOR_FROM) {
      stops = 0
      tell('lag')
    }
    plays = true
    still = 0
  }

  function standsStill() {
    if (++still === GIVEN_UP_AFTER) return giveUp()
    if (still === OPENED_ANEW_AFTER || (failure && still % TRIED_AGAIN_EVERY === 0)) open()
    if (still !== NO_DATA_AFTER) return
    plays = false
    tell('noData')
  }

  async function check() {
    // Nothing arrives while the browser holds the picture back: out of sight, or until a tap.
    if (document.hidden || (picture.paused && picture.readyState)) return
    const before = arrived
    arrived = (await feed?.arrived()) ?? 0
    if (!feed) return
    if (failure && !mayPass(failure)) giveUp()
    else if (arrived && arrived !== before) goesOn()
    else standsStill()
  }

  open()
  const clock = setInterval(check, CHECKED_EVERY)
  picture.onplaying = check
  return close
}
