/** Documents that an anchor has made ready for the whiteboard. Only PDFs can be; their pages are found at the document's address. */
import * as api from '@/features/live/whiteboard/api'
import { same } from '@/platform/basics'
import { app, forMembers, Refusal, refuse } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { pagesOf } from '@server/world/courseware'
import { roomByNumber } from '@server/world/live/lives'
import { forAnchor, ONLY_THE_ANCHOR } from '@server/world/live/talk'
import { nextId, state } from '@server/world/state'

interface Document {
  id: number
  roomNumber: string
  name: string
  task: string
  status: number
  /** Pictures, one for each page. */
  pages: string[]
  /** A board that shows it still has its pages. */
  deleted?: true
}

const { TranscodeStatus } = api
const documents = state<Document[]>(() => [])
const GONE = refuse('课件不存在')

const addressOf = ({ task }: Document) => `/files/boards/${task}`
const rowOf = (document: Document): api.WhiteboardFileRecord => {
  const { id, name, task, status, pages } = document
  return {
    id,
    file_name: name,
    task_id: task,
    transcode_status: status,
    transcode_progress: status === TranscodeStatus.done ? 100 : 0,
    result_url: pages.length ? addressOf(document) : '',
    total_pages: pages.length,
  }
}

/** The document, if it is the member's own. */
function own(member: Member, fits: (document: Document) => boolean) {
  const document = documents().find(fits)
  if (!document) return GONE
  return roomByNumber(document.roomNumber)?.anchorId === member.id ? document : ONLY_THE_ANCHOR
}

forAnchor(api.boardDocuments, 'room_id', (_, room) => ({
  data: documents()
    .filter(({ roomNumber, deleted }) => roomNumber === room.number && !deleted)
    .map(rowOf),
}))

async function convert(document: Document, address: string) {
  const pages = /\.pdf$/i.test(document.name) && (await pagesOf(address).catch(() => undefined))
  if (!pages || pages instanceof Refusal) document.status = TranscodeStatus.failed
  else Object.assign(document, { status: TranscodeStatus.done, pages })
}

forAnchor(api.convertDocument, 'room_id', ({ file_url, file_name: name }, room) => {
  const task = crypto.randomUUID()
  const document = { id: nextId(), roomNumber: room.number, name, task, status: TranscodeStatus.running, pages: [] }
  documents().unshift(document)
  void convert(document, file_url)
  return { data: { task_id: task } }
})

forMembers(api.conversionOf, ({ task_id }, member) => {
  const document = own(member, ({ task }) => task === task_id)
  return document instanceof Refusal ? document : { data: rowOf(document) }
})

forMembers(api.deleteBoardDocument, ({ id }, member) => {
  const document = own(member, one => same(one.id, id))
  if (document instanceof Refusal) return document
  document.deleted = true
})

app.get('/files/boards/:task/:page', context => {
  const document = documents().find(({ task }) => task === context.req.param('task'))
  const picture = document?.pages[Number(context.req.param('page')) - 1]
  return picture ? context.redirect(picture) : context.notFound()
})
