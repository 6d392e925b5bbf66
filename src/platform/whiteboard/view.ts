import { effectScope, watch } from 'vue'
import { fitHeight, fitWidth } from '../fields'
import type { Board } from './board'
import { LINE_HEIGHT, Layer, TYPEFACE } from './canvas'
import { isInk, type Lettering, PAGE_HEIGHT, PAGE_WIDTH } from './contents'
import { Hand, HANDLE } from './hand'
import type { Point } from './shapes'
import type { Whiteboard } from './types'

const SELECTION = '#1890ff'
const LETTERS = 76
const SMALLEST_SCALE = 50
const LARGEST_SCALE = 300
/** A canvas that is larger than this costs more than its sharpness is worth. */
const MOST_DOTS = 4800

const cover = 'position: absolute; inset: 0; width: 100%; height: 100%; max-width: none;'
const make = <Tag extends keyof HTMLElementTagNameMap>(tag: Tag, style: string) => {
  const element = document.createElement(tag)
  element.style.cssText = style
  return element
}

/** The board in an element of the page: a sheet that fits it, and can be scrolled when it is enlarged. */
export function view(place: HTMLElement, board: Board, closed: () => void): Whiteboard {
  const hand = new Hand(board)
  const [drawing, draft] = [new Layer(), new Layer()]
  const frame = make('div', 'width: 100%; height: 100%; overflow: auto; display: flex; outline: 0;')
  const sheet = make('div', 'position: relative; flex: none; margin: auto; overflow: hidden;')
  const picture = make('img', `${cover} object-fit: contain;`)
  Object.assign(picture, { alt: '', draggable: false })
  for (const { canvas } of [drawing, draft]) canvas.style.cssText = cover
  sheet.append(picture, drawing.canvas, draft.canvas)
  frame.append(sheet)
  frame.tabIndex = 0
  place.replaceChildren(frame)

  /** Screen pixels to a unit of the page. */
  const density = () => sheet.clientWidth / PAGE_WIDTH || 1

  function fit() {
    const width = Math.min(place.clientWidth, (place.clientHeight * PAGE_WIDTH) / PAGE_HEIGHT) * (board.scale / 100)
    const height = (width * PAGE_HEIGHT) / PAGE_WIDTH
    Object.assign(sheet.style, { width: `${width}px`, height: `${height}px` })
    const dots = Math.min(devicePixelRatio, MOST_DOTS / width)
    for (const layer of [drawing, draft]) layer.fit(Math.round(width * dots), Math.round(height * dots))
    paint()
  }

  let due = 0
  function paint() {
    due = 0
    const { page, tool } = board
    sheet.style.background = page.background
    if (picture.getAttribute('src') !== (page.picture ?? null)) {
      picture.hidden = !page.picture
      if (page.picture) picture.src = page.picture
      else picture.removeAttribute('src')
    }
    sheet.style.cursor = tool === 'mouse' ? 'default' : tool === 'text' ? 'text' : 'crosshair'
    // A finger draws; only with the mouse tool it scrolls.
    draft.canvas.style.touchAction = tool === 'mouse' ? 'auto' : 'none'
    drawing.paint(board.items, hand.wiped)
    hand.wiped = undefined
    draft.paint(hand.draft ? [hand.draft] : [])
    draft.mark(hand.selection, SELECTION, HANDLE)
  }
  const soon = () => void (due ||= requestAnimationFrame(paint))

  const sampleOf = (event: PointerEvent) => {
    const { left, top } = sheet.getBoundingClientRect()
    return {
      x: (event.clientX - left) / density(),
      y: (event.clientY - top) / density(),
      time: event.timeStamp,
      force: event.pointerType === 'pen' ? event.pressure : undefined,
    }
  }

  let pointer: number | undefined
  let dragged: Point | undefined
  sheet.onpointerdown = event => {
    if (pointer !== undefined || event.button || !(event.target instanceof HTMLCanvasElement)) return
    pointer = event.pointerId
    draft.canvas.setPointerCapture?.(pointer)
    if (!hand.down(sampleOf(event)) && event.pointerType === 'mouse') dragged = { x: event.clientX, y: event.clientY }
    soon()
  }
  sheet.onpointermove = event => {
    if (event.pointerId !== pointer) return
    if (dragged) {
      frame.scrollBy(dragged.x - event.clientX, dragged.y - event.clientY)
      dragged = { x: event.clientX, y: event.clientY }
      return
    }
    const all = event.getCoalescedEvents?.() ?? []
    for (const one of all.length ? all : [event]) hand.move(sampleOf(one))
    soon()
  }
  sheet.onpointerup = sheet.onpointercancel = event => {
    if (event.pointerId !== pointer) return
    pointer = dragged = undefined
    hand.up()
    soon()
  }
  frame.onkeydown = ({ key, target }) => {
    if (target === frame && (key === 'Delete' || key === 'Backspace')) hand.removeSelected()
  }

  hand.onWrite = (at, item) => {
    const old = item && !isInk(item) ? item : undefined
    const { items } = board
    const start = { ...(old ?? { ...hand.newItem(), text: '', x: at.x, y: at.y - LETTERS / 2, width: 0, height: 0 }) }
    const lines = start.text.split('\n').length
    const size = old ? old.height / lines : LETTERS * LINE_HEIGHT
    const input = make(
      'textarea',
      `position: absolute; left: ${start.x * density()}px; top: ${start.y * density()}px; color: ${start.colour};
       font: ${(size / LINE_HEIGHT) * density()}px/${LINE_HEIGHT} ${TYPEFACE}; white-space: pre; overflow: hidden;
       outline: 1px dashed ${SELECTION}; outline-offset: 4px; min-width: 1em; resize: none;`,
    )
    input.setAttribute('aria-label', '文字')
    input.value = start.text
    input.rows = 1
    input.oninput = () => (fitWidth(input), fitHeight(input))
    const others = items.filter(one => one !== old)
    board.sketch = others
    const page = board.page.id
    input.onblur = () => {
      const text = input.value.trimEnd()
      const { width } = input.getBoundingClientRect()
      input.remove()
      if (board.page.id !== page) return
      const written: Lettering = {
        ...start,
        x: Math.round(start.x),
        y: Math.round(start.y),
        text,
        width: Math.round(width / density()),
        height: Math.round(size * text.split('\n').length),
      }
      board.draw(text === old?.text ? items : text ? [...others, written] : others)
    }
    input.onkeydown = ({ key }) => {
      if (key === 'Escape') input.blur()
    }
    sheet.append(input)
    fitWidth(input)
    fitHeight(input)
    // A moment later, since the tap that asked for the field would take the keyboard away again.
    setTimeout(() => input.focus())
  }

  const scope = effectScope(true)
  scope.run(() => {
    watch(() => [board.items, board.page, board.tool], soon, { flush: 'sync' })
    watch(() => board.scale, fit, { flush: 'sync' })
  })
  const resized = new ResizeObserver(fit)
  resized.observe(place)
  fit()

  return Object.assign(board, {
    zoom: (percent: number) => void (board.scale = Math.min(LARGEST_SCALE, Math.max(SMALLEST_SCALE, Math.round(percent)))),
    close() {
      scope.stop()
      resized.disconnect()
      cancelAnimationFrame(due)
      place.replaceChildren()
      closed()
    },
  })
}
