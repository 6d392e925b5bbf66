import { emitter, type LocalFile, localFile, PlatformError, same } from './basics'
import { device } from './device'
import { endLogin } from './login'
import { hearTime } from './serverClock'
import { settings } from './settings'
import { getTokenStorage, storage } from './storage'

const PATIENCE = 60_000
const FORM = { 'content-type': 'application/x-www-form-urlencoded' }

export const noAnswer = () => new PlatformError('transport', '网络连接失败')

/** Lists go joined by commas, records as `name[key]`, `null` as empty; `undefined` is left out. */
function encodeForm(fields: object) {
  const form = new URLSearchParams()
  const isRecord = (value: unknown): value is object => !!value && typeof value === 'object'
  function add(name: string, value: unknown) {
    if (value === undefined) return
    if (Array.isArray(value) && !value.some(isRecord)) form.append(name, value.join(','))
    else if (isRecord(value)) for (const [key, inner] of Object.entries(value)) add(`${name}[${key}]`, inner)
    else form.append(name, value === null ? '' : String(value))
  }
  for (const [name, value] of Object.entries(fields)) add(name, value)
  return form.toString()
}

const postOf = (form: object) => ({ method: 'POST', headers: FORM, body: encodeForm(form) })

/** Hands the answer's parts to `heard` as they come, and gives up after a minute of silence. */
async function exchange(url: string, init: RequestInit, heard: (part: Uint8Array<ArrayBuffer>, reply: Response) => void) {
  const silence = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const waitOn = () => {
    clearTimeout(timer)
    timer = setTimeout(() => silence.abort(), PATIENCE)
  }
  init.signal?.addEventListener('abort', () => silence.abort())
  try {
    waitOn()
    const askedAt = Date.now()
    // Some addresses carry a token: no copy of them stays in a cache or goes on as a referrer.
    const reply = await fetch(url, { ...init, cache: 'no-store', referrerPolicy: 'no-referrer', signal: silence.signal })
    if (init.method === 'POST') hearTime(reply.headers.get('date'), askedAt)
    const reader = reply.body?.getReader()
    for (let part = await reader?.read(); part && !part.done; part = await reader?.read()) {
      waitOn()
      heard(part.value, reply)
    }
    return reply
  } catch {
    throw noAnswer()
  } finally {
    clearTimeout(timer)
  }
}

function readText(url: string, init: RequestInit, onText: (part: string) => void) {
  const decoder = new TextDecoder()
  return exchange(url, init, part => onText(decoder.decode(part, { stream: true })))
}

export function parseBody(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

export const http = {
  /** Adds no fields of its own. Every answer resolves, whatever its status: JSON as a value, anything else as text. */
  async send(o: { method?: 'GET' | 'POST' | 'DELETE'; url: string; query?: object; form?: object }) {
    const url = o.query ? `${o.url}${o.url.includes('?') ? '&' : '?'}${encodeForm(o.query)}` : o.url
    const init = { method: o.method ?? 'POST', ...(o.form && { headers: FORM, body: encodeForm(o.form) }) }
    let text = ''
    const { status } = await readText(url, init, part => (text += part))
    return { status, body: parseBody(text) }
  },

  /** With a `form` it is asked for by POST: for a file that needs the token, which belongs in no address. */
  async download(
    url: string,
    onProgress?: (percent: number) => void,
    form?: object,
  ): Promise<{ status: number; file: LocalFile }> {
    const parts: Uint8Array<ArrayBuffer>[] = []
    let size = 0
    const { status, headers } = await exchange(url, form ? postOf(form) : {}, (part, reply) => {
      parts.push(part)
      size += part.length
      const whole = Number(reply.headers.get('content-length'))
      if (whole) onProgress?.(Math.min(100, Math.floor((size / whole) * 100)))
    })
    const name = url.split(/[?#]/)[0]?.split('/').pop() || 'file'
    return { status, file: localFile(new Blob(parts, { type: headers.get('content-type') ?? '' }), name) }
  },

  /** An event stream. Ending it through `signal` is no failure. */
  async stream(o: { url: string; form: object; onText(part: string): void; signal?: AbortSignal }) {
    const headers = { ...FORM, accept: 'text/event-stream' }
    try {
      await readText(o.url, { ...postOf(o.form), headers, signal: o.signal }, o.onText)
    } catch (error) {
      if (!o.signal?.aborted) throw error
    }
  },

  /** What is sent before the line is open waits for it. */
  socket(url: string) {
    const line = new WebSocket(new URL(url, location.href).href.replace(/^http/, 'ws'))
    const { on, emit } = emitter<{ open: []; text: [string]; close: [] }>()
    let waiting: string[] | null = []
    line.onopen = () => {
      waiting?.forEach(text => line.send(text))
      waiting = null
      emit('open')
    }
    line.onmessage = ({ data }) => emit('text', String(data))
    line.onclose = () => emit('close')
    return {
      send: (text: string) => void (waiting ? waiting.push(text) : line.send(text)),
      close: () => line.close(),
      onOpen: (fn: () => void) => on('open', fn),
      onText: (fn: (text: string) => void) => on('text', fn),
      onClose: (fn: () => void) => on('close', fn),
    }
  },
}

const bases = {
  main: 'apihost_somnara',
  rest: 'apihost',
  live: 'apihost_somnara_Live',
  mirror: 'apihost_somnara_uniapp',
  sister: 'apihost_rozavod',
} as const
export type RoadName = keyof typeof bases

export const addressOf = (road: RoadName, path: string) => settings[bases[road]] + path

/** One form-encoded request on a road. The common fields go into a copy: a token never lands in the caller's record. */
export async function post(road: RoadName, path: string, fields: object = {}) {
  const url = addressOf(road, path)
  if (road === 'sister') return http.send({ url, form: fields })

  const ownServer = road === 'main' || road === 'rest'
  const access_token = getTokenStorage()
  const common = { access_token, version_number: device.version, device: device.platform }
  const area = ownServer && { areaid: storage.get('area_id') ?? '' }
  const reply = await http.send({ url, form: { ...fields, ...common, ...area } })

  // A late word about an earlier login must not end the one that followed it.
  if (ownServer && same((reply.body as { code?: unknown } | null)?.code, -9) && access_token === getTokenStorage()) endLogin()
  return reply
}
