/** Card readings. Each has a group, in which several counsellors answer its client. */
import { ReadingKind } from '@/features/chat/messages/readings'
import { state } from './state'

export interface Reading {
  id: number
  groupID: string
  clientId: number
  /** A `ReadingKind`. */
  kind: number
  completed: boolean
}

export const REPLIES_PER_READER = 5

export const readings = state(() =>
  Object.values(ReadingKind).map((kind): Reading => ({
    id: 400 + kind,
    groupID: `reading-${kind}`,
    clientId: 1,
    kind,
    completed: false,
  })),
)

export const readingIn = (groupID: string) => readings().find(reading => reading.groupID === groupID)
