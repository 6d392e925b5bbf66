import { usePage } from '@/platform/pages'

const HOLD = 500

/** Gives, for each row, the listeners for its `v-on`. A finger that starts to scroll cancels the press. */
export function useLongPress<Row>(pressed: (row: Row) => unknown) {
  const page = usePage()
  let stop = () => {}
  const cancel = () => stop()
  return (row: Row) => ({
    pointerdown() {
      stop()
      stop = page.later(HOLD, () => pressed(row))
    },
    pointerup: cancel,
    pointerleave: cancel,
    pointercancel: cancel,
    contextmenu: (event: Event) => event.preventDefault(),
  })
}
