import { type LocalFile, localFile, PlatformError, withAddress } from '../basics'
import { overlay } from '../overlays'
import type { Area, Size } from './zoom'

const unreadable = () => new PlatformError('picture', '图片加载失败')

async function decode(address: string) {
  const image = Object.assign(new Image(), { src: address })
  await image.decode().catch(() => Promise.reject(unreadable()))
  return { image, width: image.naturalWidth, height: image.naturalHeight }
}

/** Rejects for a broken picture. */
export async function imageInfo(address: string): Promise<Size> {
  const { width, height } = await decode(address)
  return { width, height }
}

async function paint(image: CanvasImageSource, from: Area, to: Size, name: string, kind: 'jpeg' | 'png', quality?: number) {
  const canvas = Object.assign(document.createElement('canvas'), { width: Math.ceil(to.width), height: Math.ceil(to.height) })
  const brush = canvas.getContext('2d')
  if (!brush) throw unreadable()
  // What is transparent would turn black.
  brush.fillStyle = '#fff'
  brush.fillRect(0, 0, canvas.width, canvas.height)
  brush.imageSmoothingQuality = 'high'
  brush.drawImage(image, from.x, from.y, from.width, from.height, 0, 0, canvas.width, canvas.height)
  const blob = await new Promise<Blob | null>(painted => canvas.toBlob(painted, `image/${kind}`, quality))
  if (!blob) throw unreadable()
  return localFile(blob, `${name.replace(/\.\w+$/, '')}.${kind === 'png' ? kind : 'jpg'}`)
}

export const toJpeg = (image: CanvasImageSource, from: Area, to: Size, name: string, quality: number) =>
  paint(image, from, to, name, 'jpeg', quality)

/** An album takes photos: a drawing becomes one, large enough for a print. */
export const asPhoto = async (file: LocalFile) =>
  file.type === 'image/svg+xml'
    ? withAddress(file, async src => {
        const { image, width, height } = await decode(src)
        return paint(image, { x: 0, y: 0, width, height }, { width: width * 2, height: height * 2 }, file.name, 'png')
      })
    : file

/** `quality` is 0 to 100. The picture keeps its shape, fits into `width` and `height`, and never grows. */
export async function compressImage(file: LocalFile, o: { quality: number; width?: number; height?: number }) {
  const { image, width, height } = await withAddress(file, decode)
  const scale = Math.min(1, (o.width ?? width) / width, (o.height ?? height) / height)
  return toJpeg(
    image,
    { x: 0, y: 0, width, height },
    { width: width * scale, height: height * scale },
    file.name,
    o.quality / 100,
  )
}

/** The person chooses the part; it comes back `width` by `height` pixels large. */
export async function cropImage(file: LocalFile, width: number, height: number) {
  return withAddress(file, async src => {
    const [{ image, ...size }, cropper] = await Promise.all([decode(src), import('./Cropper.vue')])
    const area = await overlay<Area>(cropper.default, { src, size, ratio: width / height })
    return area && toJpeg(image, area, { width, height }, file.name, 0.9)
  })
}

/**
 * A long press offers `menu`: the answer is the entry chosen, or null when the person just leaves. With `wraps` its
 * buttons lead from the last picture to the first.
 */
export async function previewImages(urls: string[], start = 0, menu: string[] = [], { wraps = false } = {}) {
  if (!urls.length) return null
  return overlay<number>((await import('./Preview.vue')).default, { urls, start: urls[start] ? start : 0, menu, wraps })
}
