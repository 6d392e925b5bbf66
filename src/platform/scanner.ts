/** Reads codes, before the camera and in pictures. The decoder is a large file of its own, served with the app. */
import { BarcodeDetector, type BarcodeFormat, prepareZXingModule, purgeZXingModule } from 'barcode-detector/ponyfill'
// Of the very version that barcode-detector brings along.
import decoder from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { type LocalFile, PlatformError } from './basics'
import { compressImage } from './media/pictures'
import { createCapture, light } from './rtc/capture'

export type CodeFormat = BarcodeFormat

interface Heard {
  code(text: string, format: CodeFormat): unknown
  /** One picture of the camera could not be examined; the next one follows. */
  failed(): unknown
  /** The phone has taken the camera away. */
  ended(): unknown
}

const LOOK_EVERY_MS = 150
/** The pause after a code was read, since it is still before the camera. */
const REST_AFTER_CODE_MS = 2000

const pause = (ms: number) => new Promise(done => setTimeout(done, ms))

/** Always the same object: with another one, the decoder would load anew. Its failures are told below. */
const overrides = { locateFile: () => decoder, printErr() {} }

async function decoderReady() {
  try {
    await prepareZXingModule({ overrides, fireImmediately: true })
  } catch {
    // Otherwise every later attempt would get this failure again.
    purgeZXingModule()
    throw new PlatformError('unavailable', '扫码功能加载失败，请检查网络')
  }
}

export const scanner = {
  /** Looks through the camera at the back, from `start` to `stop`. */
  camera(formats: CodeFormat[], heard: Heard) {
    const camera = createCapture('video', () => {}, heard.ended)
    let turn = 0

    async function look(view: HTMLVideoElement, mine: number) {
      const detector = new BarcodeDetector({ formats })
      while (mine === turn) {
        let rest = LOOK_EVERY_MS
        try {
          const [code] = view.videoWidth ? await detector.detect(view) : []
          if (code && mine === turn) {
            rest = REST_AFTER_CODE_MS
            heard.code(code.rawValue, code.format)
          }
        } catch {
          rest = REST_AFTER_CODE_MS
          if (mine === turn) heard.failed()
        }
        await pause(rest)
      }
    }

    return {
      /** Rejects with words for the person. */
      async start(view: HTMLVideoElement) {
        const mine = ++turn
        await Promise.all([
          camera.start({ facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } }),
          decoderReady(),
        ])
        const track = camera.track()
        if (mine !== turn || !track) return
        view.srcObject = new MediaStream([track])
        void look(view, mine)
      },

      stop() {
        turn++
        camera.stop()
      },

      async light(on: boolean) {
        const track = camera.track()
        if (track) await light(track, on)
      },
    }
  },

  /** The text of a code of any kind in a picture; empty where there is none. */
  async read(file: LocalFile) {
    // Drawn anew: what is transparent becomes white, and any format that the browser knows will do.
    const [{ blob }] = await Promise.all([compressImage(file, { quality: 95, width: 3000, height: 3000 }), decoderReady()])
    const codes = await new BarcodeDetector().detect(blob)
    return codes.find(({ rawValue }) => rawValue)?.rawValue ?? ''
  },
}
