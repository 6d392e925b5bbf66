import { type LocalFile, withAddress } from '../basics'
import { toJpeg } from './pictures'

const PATIENCE = 3000
const LONGEST_SIDE = 640

/** A film's first picture; null where the browser can't read it. */
export const stillOf = (film: LocalFile) => withAddress(film, src => stillAt(src, film.name))

async function stillAt(src: string, name: string) {
  const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true })
  if (!video.canPlayType('video/mp4') && !video.canPlayType('video/webm')) return null
  await new Promise(settled => {
    // A moment in: before a seek some browsers have no picture to give.
    video.onloadedmetadata = () => (video.currentTime = 0.1)
    video.onseeked = video.onerror = settled
    setTimeout(settled, PATIENCE)
    video.src = src
  })
  const { videoWidth: width, videoHeight: height } = video
  if (!width || video.readyState < video.HAVE_CURRENT_DATA) return null
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height))
  return toJpeg(video, { x: 0, y: 0, width, height }, { width: width * scale, height: height * scale }, name, 0.8)
}
