import type { Off } from '../basics'
import type { RtcEvents } from '../rtc'

export type LineEvents = Pick<RtcEvents, 'quality' | 'reconnecting' | 'lost' | 'kickedOut' | 'closed'>

/** A room, or a connection to a media server. */
interface Line {
  on<K extends keyof LineEvents>(event: K, fn: (...args: LineEvents[K]) => unknown): Off
}

const POOR = 4
/** A connection that is still being made is graded poor too, so one such grade says nothing. */
const POOR_GRADES_IN_A_ROW = 3

/** `poor` is called once for each spell of trouble in that direction. */
export function watchLine(
  line: Line,
  way: 'up' | 'down',
  tell: { poor(): void; gone(how: 'lost' | 'kickedOut' | 'closed'): void },
) {
  let poorGrades = 0
  line.on('quality', grades => {
    poorGrades = grades[way] >= POOR ? poorGrades + 1 : 0
    if (poorGrades === POOR_GRADES_IN_A_ROW) tell.poor()
  })
  line.on('reconnecting', tell.poor)
  for (const event of ['lost', 'kickedOut', 'closed'] as const) line.on(event, () => tell.gone(event))
}
