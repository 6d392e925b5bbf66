import { onScopeDispose } from 'vue'
import { signedIn } from '@/core/session'
import { permittedOnAndroid } from '@/features/kit/permissions/permitted'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { agrees } from '@/platform/feedback'
import { createAudio } from '@/platform/media'
import { pages, usePage } from '@/platform/pages'
import { HOME } from '@/platform/pageTable'

export const RECONNECTING = '网络不佳，正在重新连接'
export const TAP_FOR_SOUND = '点击屏幕即可听到声音'

const SILENCE = '/static/audio/sli.mp3'
const SILENCE_WAITS_ON_IOS = 3000

/** What the room and the two call pages have in common. The screen stays on while one of them is open. */
export function useTalkingPage() {
  const page = usePage()
  const silence = createAudio()
  const letSleep = device.keepAwake()
  let isClosed = false
  events.emit('sound_taken')
  onScopeDispose(() => (isClosed = true))

  // An expired token only hides the page, which must then neither keep the screen on nor play.
  events.on('login_ended', () => {
    letSleep()
    silence.stop()
  })

  const leave = (how: () => unknown = () => (pages.stack().length > 1 ? pages.back() : pages.switchTab(HOME))) =>
    page.whenOnTop(how)

  return {
    leave,

    /** Whether the microphone may open. Unless a button of the app has opened the page, it asks; a no leaves the page. */
    async isWanted(question: string) {
      const wanted = signedIn() && (page.note.byTap || (await agrees(question)))
      // Without a microphone one still hears and reads the other.
      if (wanted) await permittedOnAndroid('RECORD_AUDIO')
      else leave()
      return wanted && !isClosed
    },

    /** A phone lets an app go on in the background only while it plays something. */
    stayAlive() {
      Object.assign(silence, { src: SILENCE, loop: true })
      page.later(device.platform === 'ios' ? SILENCE_WAITS_ON_IOS : 0, silence.play)
    },
  }
}
