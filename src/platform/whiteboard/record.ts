/** The service that keeps each class's board. */
import { PlatformError } from '../basics'
import { http } from '../http'
import { settings } from '../settings'
import { type Change, type Contents, pagesOf } from './contents'
import type { Class } from './types'

const RETRY = 2000

/** Why the service turns something down. */
const REASONS = { signature: '白板服务鉴权失败', permission: '无操作权限', unreadable: '涂鸦丢失' }
export interface RecordAnswer {
  contents?: Contents
  refusal?: keyof typeof REASONS
}

async function ask({ classId, userId, signature }: Class, changes?: Change[]) {
  const form = { class_id: classId, user_id: userId, signature, changes: changes && JSON.stringify(changes) }
  const { status, body } = await http.send({ url: settings.whiteboard, form })
  if (status >= 500) throw new PlatformError('service', '')
  return (body ?? {}) as RecordAnswer
}

/** What the class has drawn so far. Rejects with words for the person. */
export async function openRecord(of: Class): Promise<Contents> {
  const { contents, refusal } = await ask(of).catch((): RecordAnswer => ({}))
  if (contents?.files && pagesOf(contents).length) return contents
  throw new PlatformError('record', (refusal && REASONS[refusal]) ?? '同步历史数据失败，请重试')
}

/** Sends the changes in their order, and again after a lost line: nothing is lost, and nothing doubled. */
export function keepRecord(of: Class, refused: (why: string) => unknown) {
  let waiting: Change[] = []
  let sending = false
  let closed = false

  async function send() {
    if (sending) return
    sending = true
    while (waiting.length) {
      const batch = waiting
      waiting = []
      try {
        const { refusal } = await ask(of, batch)
        if (refusal && !closed) refused(REASONS[refusal] ?? REASONS.unreadable)
      } catch {
        waiting = [...batch, ...waiting]
        await new Promise(passed => setTimeout(passed, RETRY))
      }
    }
    sending = false
  }

  return {
    add(change: Change) {
      waiting.push(change)
      void send()
    },
    /** Changes that still wait are sent all the same. */
    close: () => void (closed = true),
  }
}
