import { emitter, PlatformError } from '../basics'
import { createAwayPicture } from './away'
import type { LineEvents } from './line'
import { mayPass, openSession, type Session } from './session'

const KINDS = ['audio', 'video'] as const
const CHECKED_EVERY = 2000
const GIVEN_UP_AFTER = 20_000
/** Two pages that both push one stream take it from each other: the one that loses it again so soon lets it go. */
const TAKEN_AGAIN_WITHIN = 30_000

/** Puts H.264 first: it is the only codec that browsers send and from which servers make FLV and HLS. */
function preferH264(way: RTCRtpTransceiver) {
  const codecs = RTCRtpSender.getCapabilities('video')?.codecs ?? []
  const place = ({ mimeType }: { mimeType: string }) => (/h264/i.test(mimeType) ? 0 : 1)
  way.setCodecPreferences?.(codecs.sort((one, other) => place(one) - place(other)))
}

/** Sends to a media server, and tells of its line as a room does. */
export function createPublisher(outgoing: (kind: (typeof KINDS)[number]) => MediaStreamTrack | null) {
  const { on, emit } = emitter<LineEvents>()
  let session: Session | undefined
  let clock: ReturnType<typeof setInterval> | undefined
  let turn = 0
  let away: ReturnType<typeof createAwayPicture> | undefined

  const trackFor = (kind: (typeof KINDS)[number]) => (kind === 'video' && away?.track) || outgoing(kind)
  const sendTracks = (connection: RTCPeerConnection) =>
    Promise.all(connection.getTransceivers().map(({ sender }, place) => sender.replaceTrack(trackFor(KINDS[place]!))))
  const tracksChanged = () => void (session && sendTracks(session.connection))

  async function open(address: string) {
    const mine = turn
    const opened = await openSession(address, connection => {
      for (const kind of KINDS) connection.addTransceiver(kind, { direction: 'sendonly' })
      preferH264(connection.getTransceivers()[1]!)
      return sendTracks(connection)
    })
    if (mine !== turn) {
      opened.close()
      throw new PlatformError('left', '已停止推流')
    }
    session = opened
    await sendTracks(opened.connection)
  }

  function stop() {
    turn++
    clearInterval(clock)
    session?.close()
    session = undefined
    away = void away?.stop()
  }

  function end(how: 'lost' | 'kickedOut' | 'closed') {
    stop()
    emit(how)
  }

  /** A session that ends is followed by the next, for as long as that may help. */
  function keepUp(address: string) {
    let troubledSince = 0
    let takenAt = -Infinity
    let mending = false

    async function mend() {
      const mine = turn
      mending = true
      try {
        session?.close()
        session = undefined
        await open(address)
      } catch (error) {
        if (mine !== turn) return
        const failure = error as PlatformError
        if (!mayPass(failure)) end('closed')
        else if (Date.now() - troubledSince > GIVEN_UP_AFTER) end(failure.code === 409 ? 'kickedOut' : 'lost')
      } finally {
        mending = false
      }
    }

    return async () => {
      if (mending) return
      const state = session?.state()
      if (state === 'on') {
        troubledSince = 0
        return emit('quality', await session!.grade())
      }
      const isNew = !troubledSince
      troubledSince ||= Date.now()
      if (isNew) emit('reconnecting')
      if (state === 'ended') {
        if (Date.now() - takenAt < TAKEN_AGAIN_WITHIN) return end('kickedOut')
        takenAt = Date.now()
      }
      // A broken connection may come back by itself, so it is replaced only at the next check.
      else if (isNew) return
      await mend()
    }
  }

  return {
    on,
    stop,
    tracksChanged,

    pause(on: boolean) {
      away?.stop()
      away = on && session ? createAwayPicture() : undefined
      tracksChanged()
    },

    /** Rejects with words for the person. */
    async push(address: string) {
      stop()
      await open(address)
      clock = setInterval(keepUp(address), CHECKED_EVERY)
    },
  }
}
