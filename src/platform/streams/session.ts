import { PlatformError } from '../basics'
import { noAnswer } from '../http'
import { createGrader } from '../rtc/quality'
import { settings } from '../settings'
import { invalidAddress } from './address'

/** Addresses that a STUN or TURN server hasn't told by then are left out of the offer. */
const GATHERED_WITHIN = 1500
const CONNECTED_WITHIN = 10_000
const ANSWERED_WITHIN = 10_000

/** What a media server's status means; its number is the error's code. */
export function refusal(status: number) {
  if (status === 401 || status === 403) return new PlatformError(status, '直播地址已失效')
  if (status === 409) return new PlatformError(status, '该直播正在其他页面进行')
  if (status === 429 || status >= 500) return new PlatformError(status, '直播服务器繁忙，请稍后再试')
  return new PlatformError(status, invalidAddress().message)
}

/** Whether the same address may do later: no stream there yet, a server that is busy or being started, a line that is down. */
export const mayPass = ({ code }: PlatformError) => code === 'transport' || [404, 409, 429].includes(+code) || +code >= 500

/** The address goes out as it stands, with the token in it, and is left in no cache, log or referrer. */
function ask(url: string, init: RequestInit) {
  const patience = new AbortController()
  setTimeout(() => patience.abort(), ANSWERED_WITHIN)
  const o: RequestInit = { ...init, signal: patience.signal, cache: 'no-store', referrerPolicy: 'no-referrer' }
  return fetch(url, o).catch(() => Promise.reject(noAnswer()))
}

function until(connection: RTCPeerConnection, event: 'icegatheringstate' | 'connectionstate', ms: number, holds: () => boolean) {
  return new Promise<void>(done => {
    const timer = setTimeout(done, ms)
    const look = () => {
      if (!holds()) return
      clearTimeout(timer)
      done()
    }
    connection[`on${event}change`] = look
    look()
  })
}

/**
 * A connection to a media server, over WHIP or WHEP: one POST with the offer, and one DELETE at the end. `prepare` says
 * what it carries. Rejects with words for the person.
 */
export async function openSession(address: string, prepare: (connection: RTCPeerConnection) => unknown) {
  if (!globalThis.RTCPeerConnection) throw new PlatformError('unavailable', '当前环境不支持直播')
  const connection = new RTCPeerConnection({ iceServers: settings.iceServers })
  let resource: string | undefined

  function close() {
    connection.close()
    if (resource) void ask(resource, { method: 'DELETE', keepalive: true }).catch(() => {})
    resource = undefined
  }

  try {
    await prepare(connection)
    await connection.setLocalDescription()
    await until(connection, 'icegatheringstate', GATHERED_WITHIN, () => connection.iceGatheringState === 'complete')
    const { sdp } = connection.localDescription!
    const reply = await ask(address, { method: 'POST', headers: { 'content-type': 'application/sdp' }, body: sdp })
    if (!reply.ok) throw refusal(reply.status)
    const location = reply.headers.get('location')
    if (location) resource = new URL(location, reply.url || address).href
    const answer = await reply.text().catch(() => Promise.reject(noAnswer()))
    await connection.setRemoteDescription({ type: 'answer', sdp: answer }).catch(() => Promise.reject(invalidAddress()))
    await until(connection, 'connectionstate', CONNECTED_WITHIN, () => connection.connectionState === 'connected')
    if (connection.connectionState !== 'connected') throw noAnswer()
  } catch (error) {
    close()
    throw error
  }

  return {
    connection,
    close,
    grade: createGrader(connection),
    /** `ended`: the server has said goodbye. `broken`: nothing gets through. */
    state() {
      if (connection.getTransceivers()[0]?.sender.transport?.state === 'closed') return 'ended'
      return connection.connectionState === 'connected' ? 'on' : 'broken'
    },
  }
}

export type Session = Awaited<ReturnType<typeof openSession>>
