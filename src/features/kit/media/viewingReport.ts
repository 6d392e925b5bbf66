import { isOk, quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { viewingLog, viewingPosition } from './api'

export interface Chapter {
  id?: Numeric
  project_id?: Numeric
}

export interface Position {
  currentTime: number
  duration: number
}

/** Gives the way to tell the server, on the side, what is being watched and how far. */
export function viewingReporter() {
  let look_id: Numeric = 0
  return async ({ id = '', project_id = '' }: Chapter = {}, position?: Position) => {
    const [answer] = await Promise.all([
      quietly(viewingLog({ project_id, project_class_id: id, look_id })),
      quietly(
        viewingPosition({
          project_id,
          class_id: id,
          currenttime: position?.currentTime ?? '',
          duration: position?.duration ?? '',
        }),
      ),
    ])
    if (answer && isOk(answer)) look_id = answer.look_id ?? 0
  }
}
