import { localFile, PlatformError, withAddress } from '../basics'
import { actionSheet } from '../feedback'
import { launch } from '../launch'

export type Source = ('camera' | 'album')[]

async function pick(accept: string[], o: { count?: number; from?: Source } = {}) {
  const { count = 1, from } = o
  // A browser opens a chooser only right after a tap, and a permission question may have taken longer.
  if (navigator.userActivation?.isActive === false && (await actionSheet(['继续选择'])) === null) return null

  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: accept.join(','),
    multiple: count > 1,
    hidden: true,
  })
  if (from && !from.includes('album')) input.setAttribute('capture', 'environment')
  document.body.append(input)
  await launch.stayInFront(
    new Promise(closed => {
      for (const event of ['change', 'cancel']) input.addEventListener(event, closed)
      input.click()
    }),
  )
  input.remove()

  const chosen = [...(input.files ?? [])]
  if (!chosen.length) return null
  // To a chooser `accept` is only a hint.
  const fitting = chosen.filter(({ name, type }) =>
    accept.some(kind => (kind.startsWith('.') ? name.toLowerCase().endsWith(kind) : type.startsWith(kind.replace('*', '')))),
  )
  if (!fitting.length) throw new PlatformError('format', '不支持该文件格式')
  return fitting.slice(0, count).map(file => localFile(file, file.name))
}

/** Gives at most `count` pictures: of a larger choice, the first ones. */
export const chooseImages = (o: { count?: number; from?: Source } = {}) => pick(['image/*'], { ...o, count: o.count ?? 9 })

/** NaN for a format that the browser can't read. */
const secondsOf = (src: string) =>
  new Promise<number>(known => {
    const video = document.createElement('video')
    video.onloadedmetadata = video.onerror = () => known(video.duration)
    setTimeout(known, 3000, NaN)
    Object.assign(video, { preload: 'metadata', src })
  })

export async function chooseVideo({ from, maxSeconds }: { from?: Source; maxSeconds?: number } = {}) {
  const [file] = (await pick(['video/*'], { from })) ?? []
  if (file && maxSeconds) {
    const seconds = await withAddress(file, secondsOf)
    if (Number.isFinite(seconds) && Math.floor(seconds) > maxSeconds)
      throw new PlatformError('too long', `视频不能超过${maxSeconds}秒`)
  }
  return file ?? null
}

/** Extensions such as "pdf", or whole kinds such as "audio/*". */
export async function chooseFile(extensions: string[]) {
  const accept = extensions.map(one => (one.includes('/') ? one : `.${one.replace(/^\./, '').toLowerCase()}`))
  return (await pick(accept))?.[0] ?? null
}
