import { type ThisPage, usePage } from '@/platform/pages'

const HOLD = 500
/** A click follows the lifted finger at once. */
const CLICK_WITHIN = 100

/** The finger that is lifted after a long press is no tap: neither on what it held, nor on a sheet that has opened under it. */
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
