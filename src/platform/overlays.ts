import { type Component, markRaw, shallowReactive } from 'vue'

interface Overlay {
  id: number
  view: Component
  props: object
  answer(value: unknown): void
}

/** What lies above every page: questions, sheets, previews. The back key closes the newest. */
export const overlays = shallowReactive<Overlay[]>([])
let last = 0

/** Shows `view` until it emits `answer`. Left by the back key, it gives null. */
export function overlay<T>(view: Component, props: object = {}) {
  return new Promise<T | null>(done => {
    const shown: Overlay = {
      id: ++last,
      view: markRaw(view),
      props,
      answer(value) {
        if (overlays.includes(shown)) overlays.splice(overlays.indexOf(shown), 1)
        done(value as T | null)
      },
    }
    overlays.push(shown)
  })
}
