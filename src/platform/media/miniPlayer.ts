import { emitter, PlatformError } from '../basics'

const { on, emit } = emitter<{ return: [route: string] }>()

/** A video that plays on in a small window above every page. */
export const miniPlayer = {
  supported: () => document.pictureInPictureEnabled === true,

  async start(video: HTMLVideoElement, route: string) {
    try {
      await video.requestPictureInPicture()
    } catch {
      throw new PlatformError('unavailable', '当前环境不支持小窗播放')
    }
    // The window's two buttons raise the same event; its close button also pauses the video, a moment later.
    video.addEventListener('leavepictureinpicture', () => setTimeout(() => video.paused || emit('return', route)), { once: true })
  },

  onReturn: (fn: (route: string) => void) => on('return', fn),
}
