import { emitter, PlatformError } from '../basics'
import { events } from '../events'

const { on, emit } = emitter<{ return: [route: string] }>()

let closeWindow: (() => void) | undefined

/** A video that plays on in a small window above every page. It takes the element over, which so outlives its page. */
export const miniPlayer = {
  supported: () => document.pictureInPictureEnabled === true,

  async start(video: HTMLVideoElement, route: string) {
    // A browser pauses a video that leaves the document; one that only moves plays on.
    document.body.append(Object.assign(video, { inert: true }))
    video.style.cssText = 'position: fixed; width: 1px; height: 1px; opacity: 0'
    closeWindow = () => (end(), document.exitPictureInPicture().catch(() => {}))
    const offLogout = events.on('login_ended', closeWindow)
    function end() {
      closeWindow = undefined
      offLogout()
      video.pause()
      video.remove()
    }

    try {
      await video.requestPictureInPicture()
    } catch {
      end()
      throw new PlatformError('unavailable', '当前环境不支持小窗播放')
    }
    // The window's two buttons raise the same event; its close button also pauses the video, a moment later.
    function left() {
      if (!video.paused) emit('return', route)
      end()
    }
    video.addEventListener('leavepictureinpicture', () => setTimeout(left), { once: true })
  },

  /** For a page that begins to play something else. */
  stop: () => closeWindow?.(),

  onReturn: (fn: (route: string) => void) => on('return', fn),
}
