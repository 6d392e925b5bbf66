import { onScopeDispose, reactive, type ShallowRef } from 'vue'
import { quietly } from '@/core/answers'
import { oneAtATime, singleTap } from '@/core/taps'
import { PlatformError } from '@/platform/basics'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { toast, withLoading } from '@/platform/feedback'
import { chooseImages, createAudio } from '@/platform/media'
import { pages, usePage } from '@/platform/pages'
import { scanner } from '@/platform/scanner'
import { followCode } from './followCode'
import { nameOf, optionsOf } from './options'

const BEEP = '/static/voice/ts.wav'

/** Tells the opener what comes before the camera. A code in a picture from the album is followed right here. */
export function useScanning(view: Readonly<ShallowRef<HTMLVideoElement | null>>) {
  const page = usePage()
  const { event, prompt, formats, light, vibrates, sounds } = optionsOf(page.query)
  const beep = sounds ? Object.assign(createAudio(), { src: BEEP }) : undefined

  const camera = scanner.camera(formats, {
    code(text, format) {
      if (vibrates) device.vibrate()
      beep?.play()
      // Opened by its address, the scanner has no opener.
      if (pages.stack().length === 1) return followCode(text)
      const scanned = { result: text, scanType: nameOf(format), charSet: 'utf8', path: '', errMsg: 'scanCode:ok' }
      events.emit(event, [null, { hsScanCode: true, ...scanned }])
    },
    failed: () => events.emit(event, [{ hsScanCode: true, errMsg: 'scanCode:fail' }, null]),
    ended: start,
  })

  const state = reactive({ prompt, light, scans: false, problem: '' })

  async function start() {
    state.problem = ''
    try {
      await camera.start(view.value!)
      state.scans = true
      if (state.light) state.light = !!(await quietly(camera.light(true).then(() => true)))
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      stop()
      state.problem = error.message
    }
  }

  function stop() {
    camera.stop()
    state.scans = false
  }

  page.onShow(start)
  page.onHide(stop)
  // A logout empties the page without hiding it first.
  onScopeDispose(stop)

  return {
    state,
    start,

    switchLight: singleTap(async () => {
      await camera.light(!state.light)
      state.light = !state.light
    }),

    readPicture: oneAtATime(async () => {
      stop()
      try {
        const [picture] = (await chooseImages({ count: 1, from: ['album'] })) ?? []
        if (!picture) return
        const text = await quietly(withLoading('正在识别', scanner.read(picture)))
        if (text) followCode(text)
        else void toast('扫码出错')
      } finally {
        if (page.isOnTop()) await start()
      }
    }),
  }
}
