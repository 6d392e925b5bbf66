/** Reads a reply while it arrives: lines that begin with "data: ", each with a piece of the text in one of three forms. */
import type { Numeric, Outcome } from '@/core/endpoints'
import { readJson } from '@/platform/routes'

interface AiStreamChunk extends Outcome {
  choices?: { delta?: { content?: string } }[]
  text?: string
  content?: string
}

export interface ReplyHearer {
  text(piece: string): void
  /** The server won't answer, or not any further. */
  refused(outcome: Outcome): void
}

const PREFIX = 'data: '
const END = '[DONE]'

const isRefusal = (code?: Numeric) => code != null && Number(code) <= 0
const textOf = ({ choices, text, content }: AiStreamChunk) => choices?.[0]?.delta?.content || text || content

/** Takes the response's text in whatever pieces it comes. `close` ends a last line that the server has left open. */
export function replyReader(hearer: ReplyHearer) {
  let open = ''
  let ended = false

  function readLine(line: string) {
    const isData = line.startsWith(PREFIX)
    const payload = (isData ? line.slice(PREFIX.length) : line).trim()
    if (isData && payload === END) return (ended = true)
    const chunk = readJson<AiStreamChunk>(payload)
    if (!chunk) return
    // A refusal may come as a plain answer, without a stream.
    if (isRefusal(chunk.code)) return hearer.refused(chunk)
    const piece = isData && textOf(chunk)
    if (piece) hearer.text(String(piece))
  }

  function read(part: string) {
    const lines = (open + part).split('\n')
    open = lines.pop()!
    for (const line of lines) if (!ended) readLine(line.trim())
  }

  return { read, close: () => read('\n') }
}
