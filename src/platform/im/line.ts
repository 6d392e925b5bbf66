import { effectScope } from 'vue'
import { PlatformError } from '../basics'
import { http } from '../http'
import { readJson } from '../routes'
import { settings } from '../settings'
import type { News, Operation, Operations, Question, Reply, ResultOf } from './protocol'
import { ImCode } from './types'

export const PATIENCE = 15_000
const HEARTBEAT = 25_000
export const lineDown = () => new PlatformError(ImCode.lineDown, '网络连接失败')

/** One socket, with questions and their replies. A line that leaves one unanswered counts as cut; so it asks now and then. */
export function openLine(listener: { heard(news: News): void; cut(): void }) {
  const socket = http.socket(settings.imSocket)
  const waiting = new Map<number, (reply?: Reply) => void>()
  let lastId = 0
  const heartbeat = setInterval(() => void ask('ping').catch(() => {}), HEARTBEAT)

  // Detached: the line outlives the page in whose setup the login began.
  const life = effectScope(true)
  life.run(() => {
    socket.onClose(cut)
    socket.onText(text => {
      const said = readJson<Reply | News>(text)
      if (said && 'news' in said) listener.heard(said)
      else if (said) waiting.get(said.id)?.(said)
    })
  })

  function close() {
    life.stop()
    clearInterval(heartbeat)
    socket.close()
    waiting.forEach(settle => settle())
  }

  function cut() {
    close()
    listener.cut()
  }

  const ask = <Name extends Operation>(operation: Name, ...args: Parameters<Operations[Name]>) =>
    new Promise<ResultOf<Name>>((done, fail) => {
      if (!life.active) return fail(lineDown())
      const id = ++lastId
      const timer = setTimeout(cut, PATIENCE)
      waiting.set(id, reply => {
        clearTimeout(timer)
        waiting.delete(id)
        if (!reply) fail(lineDown())
        else if (reply.error) fail(new PlatformError(reply.error.code, reply.error.message))
        else done(reply.result as ResultOf<Name>)
      })
      socket.send(JSON.stringify({ id, operation, args } satisfies Question))
    })

  return { ask, close }
}

export type Line = ReturnType<typeof openLine>
