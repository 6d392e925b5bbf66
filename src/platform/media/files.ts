import { type LocalFile, localFile, PlatformError } from '../basics'
import { http } from '../http'

/** The file behind an address: a server's, or a picture that the app has painted. */
export async function fileAt(address: string) {
  const { status, file } = await http.download(address)
  if (status !== 200) throw new PlatformError('download', '下载失败')
  if (!/^(blob|data):/.test(address)) return file
  return { ...file, name: `${Date.now()}.${/\/(\w+)/.exec(file.type)?.[1] ?? 'png'}` }
}

export function download({ path, name }: LocalFile) {
  Object.assign(document.createElement('a'), { href: path, download: name }).click()
}

/** A browser's album is its downloads. */
export async function saveToAlbum(file: LocalFile | string) {
  download(typeof file === 'string' ? await fileAt(file) : file)
}

const asPdf = (file: LocalFile) => localFile(new Blob([file.blob], { type: 'application/pdf' }), file.name).path

/** An address for a frame, which shows the file as a PDF or not at all. Most phones' browsers have no viewer for a frame. */
export const framedPdf = (file: LocalFile) => (navigator.pdfViewerEnabled ? asPdf(file) : undefined)

/** Only a PDF is shown, and only as one: a page or a drawing opened from a local address would run with the app's rights. */
export async function openDocument(file: LocalFile) {
  const isPdf = file.type === 'application/pdf' || /\.pdf$/i.test(file.name)
  const shown = isPdf && open(asPdf(file))
  if (!shown) download(file)
}
