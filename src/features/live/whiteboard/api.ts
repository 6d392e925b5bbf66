import { live, type Numeric } from '@/core/endpoints'

export const TranscodeStatus = { waiting: 0, running: 1, done: 2, failed: -1 } as const

/** A document that is made ready for the board. */
export interface WhiteboardFileRecord {
  id: Numeric
  file_name?: string
  title?: string
  task_id: string
  /** A `TranscodeStatus`; any other value counts as waiting. */
  transcode_status: Numeric
  /** In per cent. */
  transcode_progress?: Numeric
  /** Its pages are pictures at this address, `/1`, `/2` … */
  result_url?: string
  total_pages?: Numeric
  page_count?: Numeric
  resolution?: string
}

export const boardDocuments = live<{ room_id: string }, { data: WhiteboardFileRecord[] }>('/lives/Tiw/fileList')
export const convertDocument = live<{ file_url: string; file_name: string; room_id: string }, { data: { task_id: string } }>(
  '/lives/Tiw/transcodeCreate',
)
export const conversionOf = live<{ task_id: string }, { data: WhiteboardFileRecord }>('/lives/Tiw/transcodeDesc')
export const deleteBoardDocument = live<{ id: Numeric }>('/lives/Tiw/fileDelete')
