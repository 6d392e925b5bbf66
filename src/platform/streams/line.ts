import type { RtcRoom } from '../rtc'

const POOR = 4
/** A connection that is still being made is graded poor too, so one such grade says nothing. */
const POOR_GRADES_IN_A_ROW = 3

/** `poor` is called once for each spell of trouble in that direction. */
export function watchLine(
  room: RtcRoom,
  way: 'up' | 'down',
  tell: { poor(): void; gone(how: 'lost' | 'kickedOut' | 'closed'): void },
) {
  let poorGrades = 0
  room.on('quality', grades => {
    poorGrades = grades[way] >= POOR ? poorGrades + 1 : 0
    if (poorGrades === POOR_GRADES_IN_A_ROW) tell.poor()
  })
  room.on('reconnecting', tell.poor)
  for (const event of ['lost', 'kickedOut', 'closed'] as const) room.on(event, () => tell.gone(event))
}
