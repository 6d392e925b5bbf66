import { computed, reactive } from 'vue'

export interface Size {
  width: number
  height: number
}
export interface Area extends Size {
  x: number
  y: number
}

export const MOST_ZOOM = 4
const within = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

/**
 * A picture that fingers drag and pinch behind a frame. `x` and `y` move its middle, in the frame's widths and heights;
 * `cover` is its size in those at scale 1. It never leaves a gap that it could fill.
 */
export function useZoom(cover: () => Size) {
  const view = reactive({ scale: 1, x: 0, y: 0 })
  let fingers: { x: number; y: number; spread: number } | undefined

  function move(x: number, y: number, wanted = view.scale) {
    const scale = within(wanted, 1, MOST_ZOOM)
    const held = (at: number, size: number) => {
      const slack = Math.max(0, (size * scale - 1) / 2)
      return within((at * scale) / view.scale, -slack, slack)
    }
    Object.assign(view, { x: held(x, cover().width), y: held(y, cover().height), scale })
  }
  const zoomTo = (scale: number) => move(view.x, view.y, scale)

  function follow(event: Event, points: { clientX: number; clientY: number }[], moved: boolean) {
    const [first, second = first] = points
    const before = fingers
    fingers = first &&
      second && {
        x: (first.clientX + second.clientX) / 2,
        y: (first.clientY + second.clientY) / 2,
        spread: Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY),
      }
    if (!moved || !before || !fingers) return
    const { clientWidth, clientHeight } = event.currentTarget as HTMLElement
    const pinch = before.spread && fingers.spread ? fingers.spread / before.spread : 1
    move(view.x + (fingers.x - before.x) / clientWidth, view.y + (fingers.y - before.y) / clientHeight, view.scale * pinch)
  }
  const touched = (event: TouchEvent) => follow(event, [...event.touches], event.type === 'touchmove')

  return {
    view,
    zoomTo,
    /** For a layer of the frame's size that holds the picture in its middle. */
    transform: computed(() => `translate(${view.x * 100}%, ${view.y * 100}%) scale(${view.scale})`),
    /** The listeners of the element within which fingers and the mouse move the picture. */
    gestures: {
      touchstartPassive: touched,
      touchmovePassive: touched,
      touchend: touched,
      mousemove: (event: MouseEvent) => follow(event, event.buttons ? [event] : [], true),
    },
  }
}
