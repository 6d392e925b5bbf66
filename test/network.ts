/** The network of a page test: its other end is the local server in the same process. */
import { resolveObjectURL } from 'node:buffer'
import { readFileSync } from 'node:fs'
import localServer from '@server/index'
import { vi } from 'vitest'
import { addressOf, type RoadName } from '@/platform/http'
import { sparse } from './sparse'

type Reply = (fields: Record<string, string>) => object | Promise<object>

export const moods = {
  normal: null,
  /** Normal, but records hold little more than their ids and names. */
  sparse: null,
  empty: () => ({ code: 1, data: [], response_data: [], count: 0 }),
  bare: () => ({ code: 1 }),
  refused: () => ({ code: 0, msg: '服务繁忙', error_code: 9, error_msg: '服务繁忙' }),
  loggedOut: () => ({ code: -1, msg: '未登录', error_code: 113602, error_msg: '未登录' }),
  garbage: () => new Response('<h1>502 Bad Gateway</h1>', { status: 502 }),
  offline: () => Promise.reject(new TypeError('fetch failed')),
} satisfies Record<string, Reply | null>
export type Mood = keyof typeof moods

/** By a path's end: a mood, a reply's body, or a function that gives one (late, if it likes). */
export type Replies = Record<string, Mood | Reply | object>

/** For a start: the servers answer, but no socket opens until the mood changes. */
export const WITHOUT_SOCKETS = { mood: 'offline', replies: { '': 'normal' } } as const

interface Address {
  road: RoadName
  path: string
}

function reach({ road, path }: Address, fields: Record<string, string>) {
  const body = String(new URLSearchParams(fields))
  return localServer.fetch(new Request(new URL(addressOf(road, path), location.href), { method: 'POST', body }))
}

/** The server does what it is asked, but its answer doesn't arrive. */
export const unheard =
  (to: Address, instead: 'offline' | 'garbage' = 'offline'): Reply =>
  async fields => {
    await reach(to, fields)
    return moods[instead]()
  }

/** The connection is reset when the server has acted: the browser sends the request again, and the app hears that answer. */
export const sentTwice =
  (to: Address): Reply =>
  async fields => {
    await reach(to, fields)
    return reach(to, fields)
  }

export function stubNetwork(o: { mood: Mood; replies: Replies }) {
  const sent: { method: string; path: string; fields: Record<string, string> }[] = []
  const unknownPaths = new Set<string>()
  const sockets = new Set<Socket>()
  const endsWith = (path: string, end: string) => path.toLowerCase().endsWith(end.toLowerCase())

  async function reply(address: string, { method = 'GET', body }: RequestInit) {
    const url = new URL(address, location.href)
    const fields = Object.fromEntries([...url.searchParams, ...new URLSearchParams(typeof body === 'string' ? body : '')])
    sent.push({ method, path: url.pathname, fields })

    const told = Object.entries(o.replies).find(([end]) => endsWith(url.pathname, end))?.[1] ?? o.mood
    const other = typeof told === 'string' ? moods[told] : told
    if (other) {
      const given = typeof other === 'function' ? await (other as Reply)(fields) : other
      return given instanceof Response ? given : Response.json(given)
    }
    // Served with the app, not by the server.
    if (url.pathname.startsWith('/node_modules/')) return new Response(readFileSync(`.${url.pathname}`))
    const response = await localServer.fetch(new Request(url, { method, body }))
    if (response.status === 404) unknownPaths.add(url.pathname)
    return told === 'sparse' ? sparse(url.pathname, response) : response
  }

  class Socket {
    onopen?: () => void
    onmessage?: (event: { data: string }) => void
    onclose?: () => void
    private listener?: ReturnType<typeof localServer.connect>

    constructor(url: string) {
      sockets.add(this)
      queueMicrotask(() => {
        if (o.mood === 'offline') return this.close()
        const send = (data: string) => queueMicrotask(() => this.onmessage?.({ data }))
        this.listener = localServer.connect(url, { send, close: () => queueMicrotask(() => this.close()) })
        if (this.listener) this.onopen?.()
      })
    }
    send(text: string) {
      if (sockets.has(this)) this.listener?.heard(text)
    }
    close() {
      if (!sockets.delete(this)) return
      this.listener?.closed()
      this.onclose?.()
    }
  }

  vi.stubGlobal('WebSocket', Socket)
  vi.stubGlobal('fetch', (address: string, init: RequestInit = {}) => {
    // A file on the phone needs no line.
    const file = resolveObjectURL(String(address))
    if (file) return Promise.resolve(new Response(file as Blob))
    const aborted = new Promise<never>((_, fail) => init.signal?.addEventListener('abort', fail))
    return Promise.race([reply(String(address), init), aborted])
  })

  return {
    unknownPaths,
    requests: (end = '') => sent.filter(request => endsWith(request.path, end)),
    cutSockets: () => [...sockets].forEach(socket => socket.close()),
  }
}
