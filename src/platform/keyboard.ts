/**
 * Keeps the whole app above the keyboard. Other browsers make the page shorter for it, as index.html asks them to; Safari
 * pushes the page up, and with it the bar out of sight.
 */
import { onScopeDispose } from 'vue'

/** In px: less than this is a toolbar that comes or goes. */
const LOWEST_KEYBOARD = 100

function fit() {
  const { height, scale, pageTop } = window.visualViewport!
  // Whoever has zoomed in moves about freely, so the app keeps its size then.
  const isUp = scale < 1.01 && innerHeight - height > LOWEST_KEYBOARD
  const app = document.getElementById('app')!
  const wasUp = !!app.style.height
  Object.assign(app.style, isUp ? { height: `${height}px`, top: `${pageTop}px` } : { height: '', top: '' })
  // The keyboard covers the home bar too.
  app.style.setProperty('--safe-bottom', isUp ? '0px' : '')
  if (isUp && !wasUp) document.activeElement?.scrollIntoView({ block: 'nearest' })
}

/** Ends with the calling scope. */
export function stayAboveKeyboard() {
  // Only iPhones have `standalone`. They zoom into a field with small letters, unless told not to; people can still zoom.
  if ('standalone' in navigator) document.querySelector<HTMLMetaElement>('meta[name=viewport]')!.content += ', maximum-scale=1'
  const view = window.visualViewport
  for (const event of ['resize', 'scroll']) view?.addEventListener(event, fit)
  onScopeDispose(() => {
    for (const event of ['resize', 'scroll']) view?.removeEventListener(event, fit)
  })
}
