import { usePage } from '@/platform/pages'

const DOUBLE_WITHIN = 250
const SINGLE_AFTER = 300

interface Taps {
  like(): void
  /** Runs once it is certain that no second tap follows. */
  single(): void
  /** A single tap is a like too, not only the second of two. */
  everyTapLikes?: boolean
}

/** Gives the handler for a tap on the picture. */
export function useTapRule({ like, single, everyTapLikes }: Taps) {
  const page = usePage()
  let lastTap = -Infinity
  let cancelSingle = () => {}

  return () => {
    const isDouble = Date.now() - lastTap < DOUBLE_WITHIN
    lastTap = Date.now()
    if (isDouble) cancelSingle()
    else cancelSingle = page.later(SINGLE_AFTER, single)
    if (isDouble || everyTapLikes) like()
  }
}
