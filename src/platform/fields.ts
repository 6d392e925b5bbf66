/** What text fields need in one browser or another. */
import type { Directive } from 'vue'

/** Whether the key belongs to an input method, which ends a word with Enter. Safari ends the composition before it tells the key. */
export const composes = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229

/** As high as the text, and no lower than its `rows`: Safari knows `field-sizing` only from 26.2 on. */
export function fitHeight(field: HTMLTextAreaElement) {
  // For a moment the page gets shorter, and would lose its place.
  const scroller = field.closest('[data-scroller]')
  const place = scroller?.scrollTop
  field.style.height = 'auto'
  if (field.scrollHeight) field.style.height = `${field.scrollHeight}px`
  if (place) scroller!.scrollTop = place
}

/** As wide as its longest line, where lines don't wrap. */
export function fitWidth(field: HTMLTextAreaElement) {
  field.style.width = '0'
  field.style.width = `${field.scrollWidth}px`
}

/** On a text area that grows with its text. */
export const vGrows: Directive<HTMLTextAreaElement> = { mounted: fitHeight, updated: fitHeight }
