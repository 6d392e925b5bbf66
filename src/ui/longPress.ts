import { type ThisPage, usePage } from '@/platform/pages'

const HOLD = 500
/** In ms: the click follows the lifted finger within this time. */
const CLICK_WITHIN = 100

/** Ignores the tap that ends a long press: it would hit what was held, or a sheet that has opened under the finger. */
function ignoreLifting(page: ThisPage) {
  const over = new AbortController()
  const o = { capture: true, signal: over.signal }
  const ignore = (event: Event) => (event.stopPropagation(), event.preventDefault())
  const lifted = () => {
    document.addEventListener('click', ignore, o)
    page.later(CLICK_WITHIN, () => over.abort())
  }
  document.addEventListener('pointerup', lifted, o)
  document.addEventListener('pointerdown', () => over.abort(), o)
}

/** Gives, for each row, the listeners for its `v-on`. A finger that starts to scroll cancels the press. */
export function useLongPress<Row>(pressed: (row: Row) => unknown) {
  const page = usePage()
  let stop = () => {}
  const cancel = () => stop()
  return (row: Row) => ({
    pointerdown() {
      stop()
      stop = page.later(HOLD, () => {
        ignoreLifting(page)
        return pressed(row)
      })
    },
    pointerup: cancel,
    pointerleave: cancel,
    pointercancel: cancel,
    contextmenu: (event: Event) => event.preventDefault(),
  })
}
