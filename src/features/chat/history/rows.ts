/** The rules of the list: how pages join, where a time stands, and what a withdrawn message turns into. */
import { formatTime, initDate } from '@/core/time'
import { signalName } from '@/features/kit/sending/cards'
import type { MessageRow, MirrorRow } from './api'

export const PAGE_SIZE = 15
const PAUSE_SECONDS = 300
const DAY = 86_400_000
/** In characters: a longer `data` isn't the name of a kind, but a call record, a call's order or a recommendation as JSON. */
const LONGEST_KIND = 20

export const isMessage = (row: MirrorRow): row is MessageRow => row.type !== 'TIMGroupMsgElem' && row.type !== 'TIMC2CTipElem'

/** The order of a starting call, or a recommended need: it is meant for the app, and no conversation shows it. */
export const isSignal = (row: MirrorRow) => row.type === 'TIMCustomElem' && !!signalName(row.payload)

export const isRecordShaped = (row: MirrorRow) => row.type === 'TIMCustomElem' && row.payload.data?.length > LONGEST_KIND

export const senderName = ({ nameCard, nick }: Pick<MirrorRow, 'nameCard' | 'nick'>) => nameCard || nick || '未知'

export const asWithdrawn = (row: MirrorRow, name: string): MirrorRow => ({
  ...row,
  isRevoked: true,
  type: row.conversationType === 'GROUP' ? 'TIMGroupMsgElem' : 'TIMC2CTipElem',
  MsgContent: `"${name}" 撤回了一条消息`,
})

/** A row of a one-to-one history, as the list shows it. */
export const fromPairHistory = (row: MirrorRow, ownName: string): MirrorRow =>
  row.isRevoked ? asWithdrawn(row, row.flow === 'out' ? ownName : senderName(row)) : row

export function notAmong(rows: MirrorRow[], known: MirrorRow[]) {
  const ids = new Set(known.map(row => row.ID))
  return rows.filter(row => !ids.has(row.ID))
}

/**
 * Puts the newest page among the rows that the list holds. Older rows stay where the page continues them, so that a
 * reader keeps their place; of the later rows, only those stay that the mirror can't know of yet.
 */
export function withNewest(held: MirrorRow[], page: MirrorRow[], isWhole: boolean, isNewer: (row: MirrorRow) => boolean) {
  const joint = isWhole ? -1 : held.findIndex(row => row.ID === page[0]?.ID)
  const older = notAmong(held.slice(0, Math.max(0, joint)), page)
  const later = notAmong(held.slice(Math.max(0, joint)), page).filter(isNewer)
  return { rows: [...older, ...page, ...later], keptOlder: older.length > 0 }
}

/**
 * Gives the function that tells which rows have a time above them: those after a pause. What it has said of a row holds
 * when an older page comes, else the rows in view would move.
 */
export function timeLabeller() {
  const said = new Map<string, boolean>()
  return (rows: MirrorRow[]) => {
    let labelled = rows[0]?.time ?? 0
    return rows.map(({ ID, time }, index) => {
      if (!index) return false
      if (!said.has(ID)) said.set(ID, time - labelled > PAUSE_SECONDS)
      if (said.get(ID)) labelled = time
      return said.get(ID)!
    })
  }
}

export function calculateTimestamp(seconds: number) {
  const at = new Date(seconds * 1000)
  const clock = formatTime(seconds, 'HH:MM')
  const beforeToday = initDate() - at.getTime()
  if (beforeToday <= 0) return clock
  if (beforeToday <= DAY) return `昨天 ${clock}`
  if (beforeToday <= 6 * DAY) return `星期${'日一二三四五六'[at.getDay()]} ${clock}`
  const year = at.getFullYear() === new Date().getFullYear() ? '' : `${at.getFullYear()}/`
  return `${year}${at.getMonth() + 1}/${at.getDate()} ${clock}`
}
