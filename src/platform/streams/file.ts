import { ref, type Ref, watch } from 'vue'
import type { Off } from '../basics'

/** Addresses of streams, known by their path, whatever the query says. */
const STREAMED = /^[^?#]*\.(flv|m3u8)($|[?#])/i

function play(address: string, video: HTMLVideoElement): Off {
  const kind = STREAMED.exec(address)?.[1]!.toLowerCase()
  if (!kind) {
    video.src = address
    return () => video.removeAttribute('src')
  }
  const failed = () => void video.dispatchEvent(new Event('error'))
  // The source comes later than a start that was asked for at once, and would undo it: so the start is remembered.
  let started = false
  const hasStarted = () => (started = true)
  video.addEventListener('play', hasStarted)
  function ready() {
    video.removeEventListener('play', hasStarted)
    if (started) video.play().catch(() => {})
  }
  const opened = import('./feeds').then(({ openFlv, openHls }) =>
    (kind === 'flv' ? openFlv : openHls)(address, video, { ready, over: failed }, true),
  )
  opened.catch(failed)
  return () => void opened.then(feed => feed.close())
}

/**
 * Gives an element of the page its video, which may be the recording of a live: what the browser can't play by itself goes
 * through a player, whose failure is the element's own "error". Gives what loads it anew.
 */
export function useVideoFile(video: Readonly<Ref<HTMLVideoElement | null>>, address: () => string | undefined) {
  const turn = ref(0)
  watch(
    [video, address, turn],
    ([element, source], _, onCleanup) => {
      if (element && source) onCleanup(play(source, element))
    },
    { flush: 'post' },
  )
  return () => void turn.value++
}
