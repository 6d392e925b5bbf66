/**
 * Checks that everybody hears of a request that concerns them. If it has changed a record about two members, each of them must
 * have made it or heard of it, by a notice, a push or a refresh of their open page.
 */
import { type Step, watching } from '@server/frame'
import { memberById } from '@server/world/account/members'
import { consultations } from '@server/world/counselling/consultations'
import { everything } from '@server/world/state'

/** The fields in which records name those whom they concern. */
const PARTY =
  /^(member|attendee|receiver|giver|sender|applicant|owner|(client|counsellor|teacher|sponsor|owner|author|payee|member|organiser)Id)$/

/** Steps of which nobody needs to hear, and why. */
const UNTOLD: Record<string, string> = {
  '/Myorder/add_diallog': 'the clock of a call runs at both ends',
  '/Myorder/order_hour_second': 'so does that of an older call',
  '/OrderTime/reduceTime': 'the clock of a chat runs at both ends',
  '/api/addGroupListDataNew': 'the clock of a room runs at both ends',
}

type Row = Record<string, unknown>
const isRow = (value: unknown): value is Row => typeof value === 'object' && value !== null && !Array.isArray(value)
const isPlain = (value: unknown) => typeof value !== 'object' && typeof value !== 'function'
const wholeOf = (row: Row) => (isRow(row.detail) ? { ...row.detail, ...row } : row)

const known = new Map<string, boolean>()
function namesParty(field: string) {
  if (!known.has(field)) known.set(field, PARTY.test(field))
  return known.get(field)
}

/** It goes through every field of the world twice for each request, so it copies nothing. */
function partiesOf(row: Row) {
  const parties = new Set<number>()
  const consider = (field: string, value: unknown) =>
    typeof value === 'number' && value && namesParty(field) && parties.add(value)
  for (const field in row) consider(field, row[field])
  if (isRow(row.detail)) for (const field in row.detail) if (!(field in row)) consider(field, row.detail[field])
  return [...parties]
}
const marksOf = (row: Row) => Object.values(wholeOf(row)).filter(isPlain).join('\u0000')

function rowsOf(piece: unknown): unknown[] {
  return piece instanceof Map
    ? [...piece.values()].flatMap(value => (Array.isArray(value) ? value : [value]))
    : Array.isArray(piece)
      ? piece
      : []
}

/** An order that isn't paid is its buyer's business alone. */
const isSettled = ({ status, paidAt }: Row) => status !== 'unpaid' && status !== 'cancelled' && paidAt !== 0

function recordsOfTwo(pieces: unknown[]) {
  const seen = new Map<Row, string>()
  for (const row of pieces.flatMap(rowsOf))
    if (isRow(row) && isSettled(row) && partiesOf(row).length > 1) seen.set(row, marksOf(row))
  return seen
}

/** Reports each request that leaves somebody out, until the function that it returns is called. */
export function watchWhoIsTold(fault: (text: string) => void) {
  const earlier = watching.step
  watching.step = ({ path, member, told }: Step) => {
    if (path in UNTOLD) return () => {}
    // Reading the consultations seeds them among the orders, too. Done here, this doesn't look like a change by the step.
    consultations()
    const pieces = [...everything()]
    const before = recordsOfTwo(pieces)
    return () => {
      const after = recordsOfTwo(pieces)
      const changed = [...new Set([...before.keys(), ...after.keys()])].filter(row => before.get(row) !== after.get(row))
      const forgotten = new Set(changed.flatMap(partiesOf).filter(id => id !== member?.id && !told.has(id) && memberById(id)))
      if (forgotten.size) fault(`${path} by ${member?.id} concerns ${[...forgotten].join(', ')}, who hears nothing`)
    }
  }
  return () => void (watching.step = earlier)
}
