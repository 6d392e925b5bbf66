/** Repaints a camera's picture on a canvas. It only blends, since not every browser's canvas knows filters. */
import { FILTERS, type Wash } from './filters'
import { createPicture, play } from './playback'
import type { CameraOptions, Look } from './types'

export type Painting = Look & Pick<CameraOptions, 'mirror' | 'zoom'>

const FRAME = 1000 / 20
const HIGHEST_LEVEL = 9
/** By how much of its size each step of the zoom enlarges the picture. */
const ZOOM_STEP = 0.2
/** A zoom ends where fewer of the camera's lines would be left. */
const FEWEST_LINES = 160

/** A blurred copy is laid over the picture; `lighten` lets it cover only what is darker, such as spots. */
const SMOOTHINGS = [
  { blend: 'source-over', shrink: 3, opacity: 0.45 },
  { blend: 'lighten', shrink: 3, opacity: 0.5 },
  { blend: 'lighten', shrink: 5, opacity: 0.8 },
] as const

/** How much of a blurred negative is mixed in to bring the edges out. */
const SHARPENING = 0.2

const grey = (lightness: number) => `hsl(0 0% ${lightness * 100}%)`

const washesOf = ({ white, ruddy, filter, strength }: Look): Wash[] =>
  [
    { colour: '#ffffff', blend: 'soft-light' as const, opacity: (0.3 * white) / HIGHEST_LEVEL },
    { colour: '#ff5a6e', blend: 'soft-light' as const, opacity: (0.2 * ruddy) / HIGHEST_LEVEL },
    ...(filter ? [{ ...FILTERS[filter], opacity: FILTERS[filter].opacity * strength }] : []),
  ].filter(wash => wash.opacity > 0)

export const changesPicture = (painting: Painting) =>
  !!(painting.mirror || painting.zoom || painting.smooth || painting.sharp || washesOf(painting).length)

export function largestZoomOf(camera: MediaStreamTrack) {
  const { width = 0, height = 0 } = camera.getSettings()
  return Math.max(0, Math.round((Math.min(width, height) / FEWEST_LINES - 1) / ZOOM_STEP))
}

function createSheet() {
  const canvas = document.createElement('canvas')
  const brush = canvas.getContext('2d')!
  const blend = (globalCompositeOperation: GlobalCompositeOperation, globalAlpha: number) =>
    Object.assign(brush, { globalCompositeOperation, globalAlpha })

  return {
    canvas,
    brush,
    fit(width: number, height: number) {
      if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    },
    /** `draw` and `fill` cover the whole canvas. */
    draw: (picture: CanvasImageSource, how: GlobalCompositeOperation = 'source-over', opacity = 1) =>
      blend(how, opacity).drawImage(picture, 0, 0, canvas.width, canvas.height),
    fill(colour: string, how: GlobalCompositeOperation, opacity = 1) {
      brush.fillStyle = colour
      blend(how, opacity).fillRect(0, 0, canvas.width, canvas.height)
    },
  }
}

export function createPainter() {
  const source = createPicture()
  const { canvas, brush, fit, draw, fill } = createSheet()
  const [smoothed, negative] = [createSheet(), createSheet()]
  const track = canvas.captureStream().getTracks()[0]!
  let camera: MediaStreamTrack | undefined
  let painting: Painting
  let timer: ReturnType<typeof setInterval> | undefined

  /** A small copy is blurred once it is drawn large again. */
  function shrinkInto(copy: typeof smoothed, times: number) {
    copy.fit(Math.ceil(canvas.width / times), Math.ceil(canvas.height / times))
    copy.draw(canvas)
  }

  function smoothen() {
    const { blend, shrink, opacity } = SMOOTHINGS[painting.style] ?? SMOOTHINGS[1]
    shrinkInto(smoothed, shrink)
    draw(smoothed.canvas, blend, (opacity * painting.smooth) / HIGHEST_LEVEL)
  }

  function sharpen() {
    shrinkInto(negative, 2)
    negative.fill('#ffffff', 'difference')
    draw(negative.canvas, 'source-over', SHARPENING)
    // The negative has greyed white and black: these two stretch them back.
    fill(grey(SHARPENING), 'color-dodge')
    fill(grey((1 - 2 * SHARPENING) / (1 - SHARPENING)), 'color-burn')
  }

  function paint() {
    const { videoWidth: width, videoHeight: height } = source
    if (!width) return
    const scale = 1 + (painting.zoom ?? 0) * ZOOM_STEP
    const across = painting.mirror ? -scale : scale
    fit(width, height)
    brush.setTransform(across, 0, 0, scale, (width * (1 - across)) / 2, (height * (1 - scale)) / 2)
    draw(source)
    brush.resetTransform()
    if (painting.smooth) smoothen()
    if (painting.sharp) sharpen()
    for (const { colour, blend, opacity } of washesOf(painting)) fill(colour, blend, opacity)
  }

  // A window that is covered gets no animation frames, and its picture must go on.
  source.onloadeddata = () => {
    timer ??= setInterval(paint, FRAME)
    paint()
  }

  return {
    track,
    feed(from: MediaStreamTrack, wanted: Painting) {
      painting = wanted
      if (from !== camera) play(source, (camera = from))
    },
    stop() {
      source.onloadeddata = null
      clearInterval(timer)
      play(source, null)
      track.stop()
    },
  }
}
