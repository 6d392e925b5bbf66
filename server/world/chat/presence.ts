import type { Line } from '../../frame'
import { accountOf } from '../../messaging/accounts'
import { state } from '../state'

/** By member and chat, with the lines that the member had when it opened: a tab that is closed says no goodbye. */
export const present = state(() => new Map<string, Line[]>())

export const isPresent = (userId: string, position: string) =>
  present()
    .get(`${userId} ${position}`)
    ?.some(line => accountOf(userId).lines.has(line))
