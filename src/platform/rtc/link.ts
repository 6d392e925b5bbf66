import { settings } from '../settings'
import { createPicture, play } from './playback'
import type { Signal } from './protocol'
import { createGrader } from './quality'

const CHECKED_EVERY = 5000
/** A level older than this, in ms, is of sound that has stopped arriving. */
const LEVEL_LASTS = 1000

/** What a connection carries, in the order of its transceivers. */
const WAYS = ['audio', 'video', 'screen'] as const
export type Way = (typeof WAYS)[number]

interface Ends {
  /** Whether this end proposes the connection. Exactly one of the two ends does. */
  offers: boolean
  outgoing(way: Way): MediaStreamTrack | null
  signal(signal: Signal): void
  /** Nothing gets through, and another way is being looked for. */
  broken(isNew: boolean): void
  soundBlocked(): void
}

/**
 * The connection between two members. It carries sound and picture in both directions from the start, so that
 * switching a device only swaps a track and is never negotiated.
 */
export function openLink({ offers, outgoing, signal, broken, soundBlocked }: Ends) {
  const connection = new RTCPeerConnection({ iceServers: settings.iceServers })
  const sound = document.createElement('audio')
  const picture = createPicture()
  const screen = createPicture('contain')
  let steps: Promise<unknown> = Promise.resolve()
  let isBroken = false

  /** A step fails when it comes too late for its connection; the regular check makes up for it. */
  const inTurn = (step: () => Promise<unknown>) => void (steps = steps.then(step).catch(() => {}))

  const sendTracks = () =>
    Promise.all(
      connection.getTransceivers().map((transceiver, place) => {
        transceiver.direction = 'sendrecv'
        return transceiver.sender.replaceTrack(outgoing(WAYS[place]!))
      }),
    )

  /** An offer, or the answer to the one that has come. */
  async function describe() {
    await sendTracks()
    await connection.setLocalDescription()
    signal({ description: connection.localDescription! })
  }

  async function heard({ description, candidate }: Signal) {
    if (!description) return connection.addIceCandidate(candidate)
    await connection.setRemoteDescription(description)
    if (description.type === 'offer') await describe()
  }

  const check = setInterval(() => {
    const wasBroken = isBroken
    isBroken = connection.connectionState !== 'connected'
    if (!isBroken) return
    broken(!wasBroken)
    if (!offers || connection.connectionState === 'connecting') return
    connection.restartIce()
    inTurn(describe)
  }, CHECKED_EVERY)

  connection.onicecandidate = ({ candidate }) => candidate && signal({ candidate })
  connection.ontrack = ({ track, transceiver }) => {
    const way = WAYS[connection.getTransceivers().indexOf(transceiver)]
    if (way === 'audio') play(sound, track, soundBlocked)
    else play(way === 'screen' ? screen : picture, track)
  }
  if (offers) {
    for (const way of WAYS) connection.addTransceiver(way === 'audio' ? way : 'video')
    inTurn(describe)
  }

  return {
    sound,
    picture,
    screen,
    grade: createGrader(connection),
    isUp: () => connection.connectionState === 'connected',
    /** From 0 to 100; none while no sound arrives. */
    level() {
      const receiver = connection.getReceivers().find(({ track }) => track.kind === 'audio')
      const [{ audioLevel = 0, timestamp = 0 } = {}] = receiver?.getSynchronizationSources() ?? []
      return performance.timeOrigin + performance.now() - timestamp < LEVEL_LASTS ? Math.round(audioLevel * 100) : undefined
    },
    heard: (said: Signal) => inTurn(() => heard(said)),
    tracksChanged: () => inTurn(sendTracks),
    close() {
      clearInterval(check)
      connection.close()
      play(sound, null)
      picture.remove()
      screen.remove()
    },
  }
}

export type Link = ReturnType<typeof openLink>
