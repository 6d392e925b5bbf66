/** The whiteboard service: it keeps the board of each class, which goes by the number of its live room. */
import { readJson } from '@/platform/routes'
import { settings } from '@/platform/settings'
import { changed, type Contents, emptyBoard, isChange } from '@/platform/whiteboard/contents'
import type { RecordAnswer } from '@/platform/whiteboard/record'
import { app } from '@server/frame'
import { signatureOf } from '@server/messaging/accounts'
import { isLetIn, roomByNumber } from '@server/world/live/lives'
import { state } from '@server/world/state'

/** Of all that a class has drawn, in characters. */
const MOST_KEPT = 2 ** 24

const boards = state(() => new Map<string, Contents>())

function respond(sent: Record<string, unknown>): RecordAnswer {
  const [classId, userId] = [String(sent.class_id), String(sent.user_id)]
  if (sent.signature !== signatureOf(userId)) return { refusal: 'signature' }
  const room = roomByNumber(classId)
  if (!room || !isLetIn(room, userId)) return { refusal: 'permission' }
  const contents = boards().get(classId) ?? emptyBoard()
  if (sent.changes === undefined) return { contents }

  if (String(room.anchorId) !== userId) return { refusal: 'permission' }
  const text = String(sent.changes)
  const changes = readJson<unknown[]>(text)
  if (!Array.isArray(changes) || !changes.every(isChange)) return { refusal: 'unreadable' }
  if (JSON.stringify(contents).length + text.length > MOST_KEPT) return { refusal: 'unreadable' }
  boards().set(classId, changes.reduce(changed, contents))
  return {}
}

app.post(settings.whiteboard, async context => context.json(respond(await context.req.parseBody())))
