import { state } from '../state'

const blocks = state(() => new Map([[1, new Set([6, 7])]]))

/** The ids of those whom a member has blocked. */
export function blockedBy(id: number) {
  if (!blocks().has(id)) blocks().set(id, new Set())
  return blocks().get(id)!
}
