import { video } from '../../samples/addresses'
import { NEIGHBOUR_IDS } from '../account/townsfolk'
import { daysAgo } from '../state'
import type { Recording, Show, Visit } from './lives'
import { roomNumberFor } from './seeds'

const ANCHOR = 3
const CLIENT = 1
const MINUTE = 60

/** Where the show cost something, every third viewer had a ticket. */
function stay(memberId: number, index: number, begunAt: number, minutes: number, fen: number): Visit {
  const cameAt = begunAt + index * 2 * MINUTE
  const payment = fen ? { paid: true, ...(index % 3 !== 2 && { fen }) } : {}
  return {
    id: 8000 + memberId,
    cameAt,
    signedInAt: cameAt,
    leftAt: begunAt + (minutes - index) * MINUTE,
    letIn: true,
    ...payment,
  }
}

/** It began `days` ago, at eight in the evening. */
function past(id: number, days: number, title: string, own: Partial<Recording> = {}, more: Partial<Show> = {}): Show {
  const begunAt = new Date(daysAgo(days) * 1000).setHours(20, 0, 0, 0) / 1000
  const minutes = 42 + id * 3
  const neighbours = NEIGHBOUR_IDS.slice(id % 5, (id % 5) + 5)
  const audience = own.fen ? neighbours : [CLIENT, ...neighbours]
  return {
    id,
    roomNumber: roomNumberFor(ANCHOR),
    kind: 'pushed',
    title,
    roomtype: 0,
    begunAt,
    endedAt: begunAt + minutes * MINUTE,
    figures: { likes: 310 + id * 17, visitors: 64 + id * 3, mostOnline: 28 + id },
    visits: new Map(audience.map((member, index) => [member, stay(member, index, begunAt, minutes, own.fen ?? 0)])),
    ticketHolders: new Set(),
    lines: [],
    wins: own.fen ? [] : [CLIENT, ...neighbours.slice(0, 2)].map(memberId => ({ memberId, coins: 5, at: begunAt + 25 * MINUTE })),
    recording: { id: 500 + id, fen: 0, password: '', groups: [], videos: [video(id)], viewings: [], ...own },
    ...more,
  }
}

/** The newest first. The client was at those that cost nothing. */
export const seededPast = () => [
  past(21, 3, '睡前十分钟：把肩膀放下来', { videos: [video(1), video(2)] }),
  past(22, 6, '催眠放松小班：第一课', { password: '246810' }),
  past(23, 10, '和焦虑做朋友', { fen: 990 }),
  past(24, 13, '设备调试', { hidden: true }),
  past(25, 17, '自我催眠答疑', {}, { kind: 'interactive', roomtype: 7 }),
]
