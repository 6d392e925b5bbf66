import { type LocalFile, localFile, PlatformError, releaseFile } from '../basics'
import { http } from '../http'
import { asPhoto } from './pictures'

/** The file behind an address: a server's, or a picture that the app has painted. */
export async function fileAt(address: string) {
  const { status, file } = await http.download(address)
  if (status !== 200) throw new PlatformError('download', '下载失败')
  if (!/^(blob|data):/.test(address)) return file
  return localFile(file.blob, `${Date.now()}.${/\/(\w+)/.exec(file.type)?.[1] ?? 'png'}`)
}

export function download({ blob, name }: LocalFile) {
  const href = URL.createObjectURL(blob)
  Object.assign(document.createElement('a'), { href, download: name }).click()
  // The browser may take a moment to fetch it.
  setTimeout(URL.revokeObjectURL, 60_000, href)
}

/** A browser's album is its downloads. */
export async function saveToAlbum(file: LocalFile | string) {
  download(await asPhoto(typeof file === 'string' ? await fileAt(file) : file))
}

const asPdf = (file: LocalFile) => localFile(new Blob([file.blob], { type: 'application/pdf' }), file.name)

/** The file as a PDF for a frame. Undefined where the browser can't show one there, as on most phones. */
export const framedPdf = (file: LocalFile) => (navigator.pdfViewerEnabled ? asPdf(file) : undefined)

/** The windows that show a document. While one is open it may load its file again, so that is kept. */
const shownIn = new Map<Window, LocalFile>()
function releaseClosed() {
  for (const [view, file] of shownIn) if (view.closed && shownIn.delete(view)) releaseFile(file)
}

/** Only a PDF is shown, and only as one: a page or a drawing opened from a local address would run with the app's rights. */
export async function openDocument(file: LocalFile) {
  const isPdf = file.type === 'application/pdf' || /\.pdf$/i.test(file.name)
  releaseClosed()
  const pdf = isPdf && asPdf(file)
  const view = pdf && open(pdf.path)
  if (view) return void shownIn.set(view, pdf)
  if (pdf) releaseFile(pdf)
  download(file)
}
