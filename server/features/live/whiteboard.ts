/** The whiteboard service: it keeps the board of each class, which goes by the number of its live room. */
import { readJson } from '@/platform/routes'
import { settings } from '@/platform/settings'
import { changed, type Contents, emptyBoard, isChange } from '@/platform/whiteboard/contents'
import type { RecordAnswer } from '@/platform/whiteboard/record'
import { app } from '@server/frame'
import { signatureOf } from '@server/messaging/accounts'
import { isLetIn, roomByNumber } from '@server/world/live/lives'
import { state } from '@server/world/state'

/** The most that is kept of one class's board, in characters. */
const MOST_KEPT = 2 ** 24

/** `size` also counts what was erased: it is measured exactly only when the limit is near. */
const boards = state(() => new Map<string, { contents: Contents; size: number }>())

function respond(sent: Partial<Record<string, string>>): RecordAnswer {
  const { class_id: classId = '', user_id: userId = '', signature, changes: text } = sent
  if (signature !== signatureOf(userId)) return { refusal: 'signature' }
  const room = roomByNumber(classId)
  if (!room || !isLetIn(room, userId)) return { refusal: 'permission' }
  const { contents, size } = boards().get(classId) ?? { contents: emptyBoard(), size: 0 }
  if (text === undefined) return { contents }

  if (String(room.anchorId) !== userId) return { refusal: 'permission' }
  const changes = readJson<unknown[]>(text)
  if (!Array.isArray(changes) || !changes.every(isChange)) return { refusal: 'unreadable' }
  const before = size + text.length > MOST_KEPT ? JSON.stringify(contents).length : size
  if (before + text.length > MOST_KEPT) return { refusal: 'unreadable' }
  boards().set(classId, { contents: changes.reduce(changed, contents), size: before + text.length })
  return {}
}

app.post(settings.whiteboard, async context =>
  context.json(respond(Object.fromEntries(new URLSearchParams(await context.req.text())))),
)
