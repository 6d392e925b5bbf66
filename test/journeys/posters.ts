import { readFile } from 'node:fs/promises'
import decodeQR from 'qr/decode.js'
import type { Phone } from '../browser'

/** Saves a poster, and reads the code in the saved file. */
export async function scanPoster(phone: Phone, saveButton: string) {
  const [download] = await Promise.all([phone.page.waitForEvent('download'), phone.tap(saveButton)])
  const poster = await phone.page.evaluate(
    async bytes => {
      const picture = await createImageBitmap(new Blob([Uint8Array.from(atob(bytes), letter => letter.charCodeAt(0))]))
      const { width, height } = picture
      const pen = new OffscreenCanvas(width, height).getContext('2d')!
      pen.drawImage(picture, 0, 0)
      return { width, height, data: new Uint8Array(pen.getImageData(0, 0, width, height).data) }
    },
    await readFile(await download.path(), 'base64'),
  )
  return decodeQR(poster)
}
