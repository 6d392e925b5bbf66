/** The keyboard belongs to the topmost layer: a question, else a masked popup, else the page. */
import { onScopeDispose, watch } from 'vue'
import { composes } from '@/platform/fields'
import { overlays } from '@/platform/overlays'
import { backKey } from '@/platform/pages'
import { stack } from '@/platform/stack'

const CONTROLS = ':is(a[href], button, input, select, textarea, video[controls], [tabindex="0"]):not(:disabled, [inert] *)'

const all = (root: ParentNode | null | undefined, selector: string) => [...(root?.querySelectorAll<HTMLElement>(selector) ?? [])]
const layerOf = (element: Element | null) => element?.closest('.overlay, .popup, .page')

function topLayer() {
  const frame = stack.at(-1)?.frame.value
  const popups = all(frame, '.popup:not(.unmasked, [inert])').sort((a, b) => +a.style.zIndex - +b.style.zIndex)
  return all(document, '.overlay:not([inert])').at(-1) ?? popups.at(-1) ?? frame
}

function keepTabIn(layer: Element, event: KeyboardEvent) {
  const controls = all(layer, CONTROLS).filter(control => control.getClientRects().length)
  if (event.shiftKey) controls.reverse()
  const from = document.activeElement
  const onward = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING
  if (layer.contains(from) && controls.some(control => from!.compareDocumentPosition(control) & onward)) return
  event.preventDefault()
  controls[0]?.focus()
}

function focusOn(element: HTMLElement) {
  if (!element.hasAttribute('tabindex')) element.tabIndex = -1
  element.focus({ preventScroll: true })
}

const SCROLLS = ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'Home', 'End', ' ']

/** Moves a focus that stands beside the scrolling column into it, so that the arrow and page keys scroll it. */
function bringToScroller(layer: Element) {
  const from = document.activeElement
  if (from && from !== layer && layer.contains(from) && !from.matches('[data-scroller], [role$="dialog"]')) return
  const able = all(layer, '[data-scroller]:not([inert], [inert] *)').filter(one => one.scrollHeight > one.clientHeight + 1)
  if (!able.length || able.some(one => one.contains(from))) return
  focusOn(able[0]!)
}

/** Whether a key would press a button that a mask keeps from being tapped. */
function isMasked(target: Element, key: string) {
  const presses = key === 'Enter' || (key === ' ' && target.matches('button'))
  return presses && !target.matches('[aria-label="返回"]') && !!target.closest('.page[aria-busy="true"]')
}

function pressed(event: KeyboardEvent) {
  const layer = topLayer()
  if (!layer || composes(event)) return
  if (event.target instanceof Element && isMasked(event.target, event.key)) {
    event.preventDefault()
    event.stopPropagation()
  }
  if (SCROLLS.includes(event.key)) bringToScroller(layer)
  if (layer.matches('.page')) return
  if (event.key === 'Escape') backKey()
  if (event.key === 'Tab') keepTabIn(layer, event)
}

/** Moves the focus into each layer that comes to the top, and back to where it was. Ends with the calling scope. */
export function followFocus() {
  const lastFocus = new WeakMap<Element, HTMLElement>()
  let current: Element | null | undefined

  function enter() {
    const layer = topLayer()
    if (!layer || layer === current) return
    current = layer
    if (layerOf(document.activeElement) === layer) return
    const last = lastFocus.get(layer)
    const raisesKeyboard = last?.matches('input, textarea') && matchMedia('(pointer: coarse)').matches
    if (!raisesKeyboard) last?.focus({ preventScroll: true })
    if (layerOf(document.activeElement) === layer) return
    // With the focus inside a scroller, the arrow keys scroll it.
    focusOn(all(layer, '[data-scroller]')[0] ?? all(layer, '[role$="dialog"]')[0] ?? layer)
  }

  function remember({ target }: Event) {
    const layer = layerOf(target as Element)
    if (layer) lastFocus.set(layer, target as HTMLElement)
  }

  // Every masked popup holds a back hook while it is open.
  watch(() => [...overlays, stack.at(-1)?.frame.value, ...(stack.at(-1)?.hooks.back ?? [])], enter, {
    flush: 'post',
    immediate: true,
  })
  document.addEventListener('focusin', remember)
  document.addEventListener('keydown', pressed, true)
  onScopeDispose(() => {
    document.removeEventListener('focusin', remember)
    document.removeEventListener('keydown', pressed, true)
  })
}
