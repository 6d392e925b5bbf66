/** Lays music, and the sound of a shared picture, under the microphone's. */
import type { Off } from '../basics'
import { PlatformError } from '../basics'
import type { Music, MusicOptions } from './types'

export function createMixer() {
  const context = new AudioContext()
  const outlet = context.createMediaStreamDestination()
  const track = outlet.stream.getTracks()[0]!
  let voice: { from: MediaStreamTrack; node: AudioNode } | undefined

  const sourceOf = (from: MediaStreamTrack) => context.createMediaStreamSource(new MediaStream([from]))

  return {
    track,

    /** Changes the microphone's track. */
    feed(from: MediaStreamTrack | null) {
      if (voice?.from === from) return
      voice?.node.disconnect()
      voice = from ? { from, node: sourceOf(from) } : undefined
      voice?.node.connect(outlet)
    },

    /** Adds the sound of a track to what is sent. This browser plays it anyway. */
    add(from: MediaStreamTrack): Off {
      const node = sourceOf(from)
      node.connect(outlet)
      return () => node.disconnect()
    },

    /** Plays an element, whose sound then comes through the mixer alone: here, and for the others. */
    play(element: HTMLMediaElement): Off {
      const node = context.createMediaElementSource(element)
      node.connect(outlet)
      node.connect(context.destination)
      return () => node.disconnect()
    },

    stop() {
      track.stop()
      void context.close()
    },
  }
}

export type Mixer = ReturnType<typeof createMixer>

/** `play` lays the element's sound under the microphone's, and gives the way to take it out again. */
export async function startMusic(
  { url, loop = false, volume = 0.5, ended }: MusicOptions,
  play: (element: HTMLMediaElement) => Off,
) {
  // Without this a file from another server would be silent.
  const element = Object.assign(new Audio(), { crossOrigin: 'anonymous', src: url, loop, volume })
  const takeOut = play(element)
  let stopped = false

  function stop() {
    if (stopped) return
    stopped = true
    element.pause()
    element.removeAttribute('src')
    takeOut()
  }
  const run = () => element.play().catch(() => Promise.reject(new PlatformError('unplayable', '音频无法播放')))
  element.onended = () => ended?.()
  await run().catch(error => {
    stop()
    throw error
  })

  const music: Music = {
    stop,
    pause: () => element.pause(),
    resume: run,
    seek: seconds => void (element.currentTime = seconds),
    volume: wanted => void (element.volume = Math.min(1, Math.max(0, wanted))),
    loop: on => void (element.loop = on),
    seconds: () => element.currentTime,
    duration: () => element.duration,
  }
  return music
}
