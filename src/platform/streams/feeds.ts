/** The ways from a media server into a picture. Each player's code loads with the first stream that needs it. */
import { type Off, PlatformError } from '../basics'
import { noAnswer } from '../http'
import { invalidAddress } from './address'
import { openSession, refusal, type Session } from './session'

export interface Feed {
  /** Rises while sound or picture arrives. */
  arrived(): number | Promise<number>
  close(): void
}

export interface Tells {
  /** The picture has its source, and may start. */
  ready(): void
  /** Nothing more comes this way. */
  over(why: PlatformError): void
}

export type OpenFeed = (address: string, picture: HTMLVideoElement, tells: Tells, recorded?: boolean) => Feed

const unplayable = () => new PlatformError('unavailable', '当前浏览器无法播放该视频')

/** A viewer who has fallen a little behind catches up unnoticed; one who was away jumps. In seconds. */
const NEAR_THE_EDGE = {
  enableStashBuffer: false,
  lazyLoad: false,
  liveSync: true,
  liveSyncMaxLatency: 3,
  liveSyncTargetLatency: 1.5,
  liveSyncPlaybackRate: 1.1,
  liveBufferLatencyChasing: true,
  liveBufferLatencyMaxLatency: 8,
  liveBufferLatencyMinRemain: 1.5,
}

/** `load` fetches a player's code, and gives what starts the player; that gives what ends it. */
function through(picture: HTMLVideoElement, { ready, over }: Tells, load: () => Promise<() => Off>): Feed {
  let end: Off | undefined
  let closed = false

  async function open() {
    const start = await load()
    if (closed) return
    end = start()
    ready()
  }
  // What can't be loaded now may be there later.
  open().catch(error => over(error instanceof PlatformError ? error : noAnswer()))

  return {
    arrived: () => picture.currentTime,
    close() {
      closed = true
      end?.()
    },
  }
}

export const openFlv: OpenFeed = (url, picture, tells, recorded) =>
  through(picture, tells, async () => {
    const { default: mpegts } = await import('mpegts.js')
    if (!mpegts.isSupported()) throw unplayable()
    // It would write addresses, and with them tokens, into the console.
    mpegts.LoggingControl.enableAll = false
    return () => {
      const player = mpegts.createPlayer(
        { type: 'flv', url, isLive: !recorded },
        { referrerPolicy: 'no-referrer', autoCleanupSourceBuffer: true, ...(!recorded && NEAR_THE_EDGE) },
      )
      if (!recorded) player.on(mpegts.Events.LOADING_COMPLETE, () => tells.over(noAnswer()))
      player.on(mpegts.Events.ERROR, (type: string, _: string, { code }: { code: number }) =>
        tells.over(type === mpegts.ErrorTypes.MEDIA_ERROR ? unplayable() : code >= 400 ? refusal(code) : noAnswer()),
      )
      player.attachMediaElement(picture)
      player.load()
      return () => player.destroy()
    }
  })

/** Safari plays it by itself, and so do phones and newer browsers. */
function playHls(address: string, picture: HTMLVideoElement, over: (() => void) | null): Off {
  Object.assign(picture, { src: address, onerror: over, onended: over })
  return () => Object.assign(picture, { onerror: null, onended: null }).removeAttribute('src')
}

export const openHls: OpenFeed = (address, picture, tells, recorded) =>
  through(picture, tells, async () => {
    if (picture.canPlayType('application/vnd.apple.mpegurl'))
      return () => playHls(address, picture, recorded ? null : () => tells.over(noAnswer()))
    const { default: Hls } = await import('hls.js/light')
    if (!Hls.isSupported()) throw unplayable()
    return () => {
      const player = new Hls()
      player.on(Hls.Events.ERROR, (_, { fatal, type, response }) => {
        if (!fatal) return
        tells.over(type === Hls.ErrorTypes.MEDIA_ERROR ? unplayable() : response?.code ? refusal(response.code) : noAnswer())
      })
      player.loadSource(address)
      player.attachMedia(picture)
      return () => player.destroy()
    }
  })

const openWhep: OpenFeed = (address, picture, { ready, over }) => {
  let session: Session | undefined
  let closed = false

  const opening = openSession(address, connection => {
    const ways = ['audio', 'video'].map(kind => connection.addTransceiver(kind, { direction: 'recvonly' }))
    picture.srcObject = new MediaStream(ways.map(({ receiver }) => receiver.track))
    ready()
  })
  opening.then(opened => (closed ? opened.close() : (session = opened)), over)

  return {
    async arrived() {
      if (!session) return 0
      if (session.state() !== 'on') over(noAnswer())
      let packets = 0
      const stats = await session.connection.getStats()
      stats.forEach(({ type, packetsReceived = 0 }) => (packets += type === 'inbound-rtp' ? packetsReceived : 0))
      return packets
    },
    close() {
      closed = true
      session?.close()
    },
  }
}

export function feedOf(address: string): OpenFeed {
  const path = address.replace(/[?#].*/, '').toLowerCase()
  if (/^(http|ws)s?:/.test(address) && path.endsWith('.flv')) return openFlv
  if (!/^https?:/.test(address)) throw invalidAddress()
  return path.endsWith('.m3u8') ? openHls : openWhep
}
