/** Where the pages of each kind of conversation come from, and how what was read is reported. */
import { listOf, quietly, reasonOf, SILENT, signInAgain, succeeded } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { PlatformError } from '@/platform/basics'
import { im, type ImMessage, SYSTEM_CONVERSATION } from '@/platform/im'
import { editRecord, groupHistory, type MirrorRow, pairHistory, readingHistory, reportGroupRead } from './api'
import { fromPairHistory, isRecordShaped, isSignal, PAGE_SIZE } from './rows'

export interface HistoryPage {
  /** Oldest first. */
  rows: MirrorRow[]
  /** Asks for the page before this one. */
  cursor: Numeric
  isCompleted: boolean
}

export interface Source {
  /** An empty cursor gives the newest page; older ones are numbered from 2. Rejects with the reason when there is none to be had. */
  page(cursor: Numeric, number?: number): Promise<HistoryPage>
  /** Reports a page as read, which the reader has in view. */
  pageRead(rows: MirrorRow[], isNewest: boolean): unknown
  /** Reports messages as read that have arrived in view of the reader. */
  arrivalsRead(messages: ImMessage[]): unknown
  shows(arrival: ImMessage): boolean
}

const RECEIPTS_AT_ONCE = 30

function pageOf(answer: Answer<{ data: MirrorRow[] }>, asShown = (row: MirrorRow) => row): HistoryPage {
  if (!succeeded(answer, { ...SILENT, loggedOut: signInAgain })) throw new PlatformError('refused', reasonOf(answer))
  const rows = listOf(answer.data)
  return {
    rows: rows.filter(row => !row.isDeleted && !isSignal(row)).map(asShown),
    cursor: rows[0]?.record_id ?? '',
    isCompleted: rows.length < PAGE_SIZE,
  }
}

const reportRead = ({ ID }: MirrorRow) => quietly(editRecord({ id: ID, param: JSON.stringify({ isPeerRead: true }) }))

export function pairSource(to_account: string): Source {
  const asShown = (row: MirrorRow) => fromPairHistory(row, currentMember()?.nickname ?? '')
  return {
    async page(record_id, page) {
      const given = pageOf(await pairHistory({ to_account, record_id, page, limit: PAGE_SIZE }), asShown)
      // A page of nothing but signals would end the scrolling.
      return given.rows.length || given.isCompleted ? given : this.page(given.cursor, (page ?? 1) + 1)
    },
    pageRead: rows => rows.filter(row => row.flow === 'in' && !row.isPeerRead).map(reportRead),
    arrivalsRead: messages => messages.map(reportRead),
    shows: arrival => !isRecordShaped(arrival),
  }
}

export function groupSource(group_id: string, ask: typeof groupHistory = groupHistory): Source {
  // Messaging counts its pages in its own way: the mirror's `record_id` means nothing to it.
  let receiptCursor = ''

  async function sendReceipts(isNewest: boolean) {
    const { messageList, nextReqMessageID } = await im.history(
      `GROUP${group_id}`,
      isNewest ? '' : receiptCursor,
      RECEIPTS_AT_ONCE,
    )
    receiptCursor = nextReqMessageID
    await im.sendReceipts(messageList)
  }

  return {
    page: async record_id => pageOf(await ask({ group_id, record_id, limit: PAGE_SIZE })),
    pageRead(rows, isNewest) {
      if (!rows.length) return
      void quietly(sendReceipts(isNewest))
      void quietly(reportGroupRead({ group_id, record_id: rows.at(-1)?.record_id ?? '' }))
    },
    arrivalsRead: messages => [quietly(im.sendReceipts(messages)), ...messages.map(reportRead)],
    shows: () => true,
  }
}

/** In the group of a card reading the client hears everybody, and each reader only the client. */
export const readingSource = (group_id: string, hears: (sender: string) => boolean): Source => ({
  ...groupSource(group_id, readingHistory),
  arrivalsRead: messages => [
    quietly(im.sendReceipts(messages)),
    ...messages.map(({ ID }) => quietly(reportGroupRead({ group_id, record_id: '', id: ID }))),
  ],
  shows: arrival => hears(arrival.from),
})

export const systemSource = (): Source => ({
  async page(cursor) {
    const { messageList, nextReqMessageID, isCompleted } = await im.history(SYSTEM_CONVERSATION, String(cursor), PAGE_SIZE)
    return { rows: messageList, cursor: nextReqMessageID, isCompleted }
  },
  pageRead: rows => quietly(im.sendReceipts(rows as ImMessage[])),
  arrivalsRead() {},
  shows: () => true,
})
