/** Lays a poster out and draws it. All lengths here are CSS pixels. */
import { PlatformError, releaseFile } from '@/platform/basics'
import { device } from '@/platform/device'
import { http } from '@/platform/http'

/** "690rpx", "50%", "12px" or a number of pixels. */
export type Length = string | number

export interface NodeStyle {
  left?: Length
  top?: Length
  right?: Length
  width?: Length
  height?: Length
  /** Only "translate(x,y)". */
  transform?: string
  fontSize?: Length
  fontWeight?: string | number
  color?: string
  /** A length, or "em" for a multiple of the font size. */
  lineHeight?: Length
  textAlign?: 'left' | 'center' | 'right'
  borderRadius?: Length
  /** Such as "2rpx solid #000000". */
  border?: string
  background?: string
  /** Without one, a picture is stretched. */
  mode?: 'aspectFill' | 'aspectFit' | 'scaleToFill'
}

export interface BoardNode {
  type: 'image' | 'text' | 'qrcode' | 'view'
  src?: string
  text?: string
  css?: NodeStyle
  /** Placed within this node. */
  views?: BoardNode[]
}

export interface Board {
  width?: Length
  height?: Length
  background?: string
  borderRadius?: Length
  views?: BoardNode[]
}

export const DEFAULT_FACE = '/static/avatar.svg'

/** For a poster that is laid out in design units: every number in the style becomes so many rpx. */
export const inRpx = (css: NodeStyle): NodeStyle =>
  Object.fromEntries(Object.entries(css).map(([name, value]) => [name, typeof value === 'number' ? `${value}rpx` : value]))

interface Size {
  width: number
  height: number
}
interface Box extends Size {
  x: number
  y: number
}
type Pen = CanvasRenderingContext2D

interface Materials {
  pictures: Map<string, HTMLImageElement>
  codes: Map<string, boolean[][]>
}

/** `whole` is what a percentage, or an "em", refers to. */
export function pixels(length: Length | undefined, whole = 0) {
  const text = String(length).trim()
  const value = Number.parseFloat(text)
  if (Number.isNaN(value)) return undefined
  if (text.endsWith('rpx')) return (value * device.window().width) / 750
  if (text.endsWith('%')) return (value * whole) / 100
  return text.endsWith('em') ? value * whole : value
}

export function place(css: NodeStyle, { width, height }: Size, within: Box): Box {
  const right = pixels(css.right, within.width)
  const left = pixels(css.left, within.width) ?? (right === undefined ? 0 : within.width - right - width)
  const [shiftX, shiftY] = /translate\((.*)\)/.exec(css.transform ?? '')?.[1]?.split(',') ?? []
  return {
    x: within.x + left + (pixels(shiftX, width) ?? 0),
    y: within.y + (pixels(css.top, within.height) ?? 0) + (pixels(shiftY, height) ?? 0),
    width,
    height,
  }
}

/** Breaks between any two characters, as Chinese does; what exceeds `most` lines ends in an ellipsis. */
export function wrap(text: string, fits: (line: string) => boolean, most = Infinity) {
  const lines = text.split('\n').flatMap(paragraph => {
    const broken = ['']
    for (const letter of paragraph) {
      if (!broken.at(-1) || fits(broken.at(-1) + letter)) broken[broken.length - 1] += letter
      else broken.push(letter)
    }
    return broken
  })
  if (lines.length <= most) return lines
  return [...lines.slice(0, most - 1), `${[...lines[most - 1]!].slice(0, -1).join('')}…`]
}

/** A remote picture is downloaded first: drawn straight from another host, it would forbid the export. */
async function loadPicture(src: string) {
  const download = src.startsWith('http') ? await http.download(src) : undefined
  const picture = new Image()
  try {
    if (download && download.status !== 200)
      throw new PlatformError(download.status, `图片下载失败：${src}，状态码：${download.status}`)
    picture.src = download?.file.path ?? src
    await picture.decode().catch(() => Promise.reject(new PlatformError('picture', `图片下载失败：${src}`)))
    return picture
  } finally {
    if (download) releaseFile(download.file)
  }
}

const allNodes = (nodes: BoardNode[] = []): BoardNode[] => nodes.flatMap(node => [node, ...allNodes(node.views)])

/** Loads all pictures and codes before the drawing begins, so that a poster is drawn whole or not at all. */
export async function gather(board: Board) {
  const materials: Materials = { pictures: new Map(), codes: new Map() }
  for (const { type, src, text } of allNodes(board.views)) {
    if (type === 'image' && src) materials.pictures.set(src, await loadPicture(src))
    if (type === 'qrcode' && text)
      materials.codes.set(text, (await import('qr')).encodeQR(text, 'raw', { ecc: 'low', border: 2 }))
  }
  return materials
}

function drawPicture(pen: Pen, picture: HTMLImageElement, box: Box, mode: NodeStyle['mode']) {
  const scales = [box.width / picture.width, box.height / picture.height]
  const scale = mode === 'aspectFill' ? Math.max(...scales) : mode === 'aspectFit' ? Math.min(...scales) : 0
  const [width, height] = scale ? [picture.width * scale, picture.height * scale] : [box.width, box.height]
  pen.drawImage(picture, box.x + (box.width - width) / 2, box.y + (box.height - height) / 2, width, height)
}

/** Draws a QR code on whole pixels of the file, as a blurred one can't be scanned. */
function drawCode(pen: Pen, modules: boolean[][], box: Box) {
  pen.fillStyle = '#fff'
  pen.fillRect(box.x, box.y, box.width, box.height)
  const ratio = pen.getTransform().a
  const side = Math.max(1, Math.floor((Math.min(box.width, box.height) * ratio) / modules.length))
  const start = (edge: number, room: number) => Math.round((edge + room / 2) * ratio - (side * modules.length) / 2)
  const [left, top] = [start(box.x, box.width), start(box.y, box.height)]
  pen.save()
  pen.resetTransform()
  pen.fillStyle = '#000'
  modules.forEach((row, y) => row.forEach((dark, x) => dark && pen.fillRect(left + x * side, top + y * side, side, side)))
  pen.restore()
}

/** A node's own size, and what it draws inside its box. */
interface Content extends Size {
  draw?(box: Box): void
}

function textContent(pen: Pen, text: string, css: NodeStyle, room: Size): Content {
  const fontSize = pixels(css.fontSize) ?? 14
  const lineHeight = pixels(css.lineHeight, fontSize) ?? fontSize * 1.4
  pen.font = `${css.fontWeight ?? 400} ${fontSize}px system-ui, 'PingFang SC', 'Noto Sans CJK SC', sans-serif`
  const widthOf = (line: string) => pen.measureText(line).width
  const lines = wrap(text, line => widthOf(line) <= room.width, Math.max(1, Math.round(room.height / lineHeight)))
  const align = css.textAlign ?? 'left'
  return {
    width: Math.max(...lines.map(widthOf)),
    height: lines.length * lineHeight,
    draw({ x, y, width }) {
      Object.assign(pen, { fillStyle: css.color ?? '#333', textAlign: align, textBaseline: 'middle' })
      const anchor = x + { left: 0, center: width / 2, right: width }[align]
      lines.forEach((line, index) => pen.fillText(line, anchor, y + (index + 0.5) * lineHeight))
    },
  }
}

function contentOf(pen: Pen, { type, src = '', text = '', css = {} }: BoardNode, within: Box, materials: Materials): Content {
  const [width, height] = [pixels(css.width, within.width), pixels(css.height, within.height)]
  if (type === 'text') {
    const indent = css.transform ? 0 : (pixels(css.left ?? css.right, within.width) ?? 0)
    return textContent(pen, String(text), css, { width: width ?? within.width - indent, height: height ?? Infinity })
  }
  const picture = type === 'image' && materials.pictures.get(src)
  if (picture) {
    const scale = width ? width / picture.width : height ? height / picture.height : 1
    return { width: picture.width * scale, height: picture.height * scale, draw: box => drawPicture(pen, picture, box, css.mode) }
  }
  const code = type === 'qrcode' && materials.codes.get(text)
  if (code) return { width: height ?? 0, height: width ?? 0, draw: box => drawCode(pen, code, box) }
  return within
}

function drawNode(pen: Pen, node: BoardNode, within: Box, materials: Materials) {
  const { css = {} } = node
  const content = contentOf(pen, node, within, materials)
  const size = {
    width: pixels(css.width, within.width) ?? content.width,
    height: pixels(css.height, within.height) ?? content.height,
  }
  const box = place(css, size, within)
  const radius = pixels(css.borderRadius, Math.min(box.width, box.height)) ?? 0
  function outline() {
    pen.beginPath()
    pen.roundRect(box.x, box.y, box.width, box.height, radius)
  }

  pen.save()
  outline()
  // Round corners would cut off a code's finder marks, and a tight line its letters.
  if (node.type === 'image' || node.type === 'view') pen.clip()
  if (css.background) {
    pen.fillStyle = css.background
    pen.fill()
  }
  content.draw?.(box)
  node.views?.forEach(inner => drawNode(pen, inner, box, materials))
  pen.restore()

  const [thickness, , ...color] = css.border?.trim().split(/\s+/) ?? []
  if (!pixels(thickness)) return
  Object.assign(pen, { lineWidth: pixels(thickness), strokeStyle: color.join(' ') || '#000' })
  outline()
  pen.stroke()
}

export function paint(pen: Pen, board: Board, size: Size, ratio: number, materials: Materials) {
  Object.assign(pen.canvas, { width: Math.round(size.width * ratio), height: Math.round(size.height * ratio) })
  pen.scale(ratio, ratio)
  const css = { background: board.background, borderRadius: board.borderRadius }
  drawNode(pen, { type: 'view', css, views: board.views }, { x: 0, y: 0, ...size }, materials)
}
