/** What text fields need in one browser or another. */
import type { Directive } from 'vue'

/** Whether the key belongs to an input method, which ends a word with Enter. Safari ends the composition before it tells the key. */
export const composes = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229

/**
 * Makes a field as high as its text, and no lower than its `rows`: Safari knows `field-sizing` only from 26.2 on. A copy is
 * measured, since a field that is low for a moment moves what scrolls beside it.
 */
export function fitHeight(field: HTMLTextAreaElement) {
  const copy = field.cloneNode() as HTMLTextAreaElement
  copy.value = field.value
  Object.assign(copy.style, { position: 'absolute', visibility: 'hidden', height: 'auto', width: getComputedStyle(field).width })
  field.after(copy)
  const height = copy.scrollHeight
  copy.remove()
  if (height) field.style.height = `${height}px`
}

/** Makes a field as wide as its longest line, where lines don't wrap. */
export function fitWidth(field: HTMLTextAreaElement) {
  field.style.width = '0'
  field.style.width = `${field.scrollWidth}px`
}

/** On a text area that grows with its text. */
export const vGrows: Directive<HTMLTextAreaElement> = { mounted: fitHeight, updated: fitHeight }
