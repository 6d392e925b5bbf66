/** The browser's WebRTC in a page test. It carries nothing, but knows which connections have found each other and what each sends. */
import { vi } from 'vitest'

class Track {
  enabled = true
  live = true
  kind: string
  /** None where a canvas or an audio graph has made it. */
  device?: MediaTrackConstraints & { torch?: boolean }
  onended?: () => void
  constructor(kind: string, device?: MediaTrackConstraints) {
    this.kind = kind
    this.device = device
  }
  stop = () => (this.live = false)
  clone = () => streamOf(new Track(this.kind, this.device)).getTracks()[0]
  /** Only the back camera has a torch. */
  getSettings = () => ({ ...(this.device?.facingMode === 'environment' && { torch: false }), ...this.device })
  applyConstraints = async ({ advanced = [] }: MediaTrackConstraints) => void Object.assign(this.device!, ...advanced)
}

let tracks: Track[] = []
let connections: Connection[] = []
let barred = false

function streamOf(track: Track) {
  tracks.push(track)
  return { getTracks: () => [track] }
}

export const capture = (kind: 'audio' | 'video', wanted?: MediaTrackConstraints | boolean) =>
  streamOf(new Track(kind, typeof wanted === 'object' ? wanted : {}))

/** Any node of an audio graph, or any part of one: it takes every call and every value. */
const audioNode: unknown = new Proxy(function () {}, {
  get: (_, name) => (name === 'stream' ? streamOf(new Track('audio')) : audioNode),
  set: () => true,
  apply: () => audioNode,
  construct: () => audioNode as object,
})

function AudioContext() {
  return new Proxy({}, { get: (_, name) => (name === 'sampleRate' ? 100 : audioNode) })
}

function transceiver(kind: string, connection: Connection) {
  const sender = {
    track: null as Track | null,
    replaceTrack: async (track: Track | null) => void (sender.track = track),
    get transport() {
      return { state: connection.other?.connectionState }
    },
  }
  return { sender, receiver: { track: new Track(kind) }, setCodecPreferences() {} }
}

/** A description names the connection that made it. */
class Connection {
  connectionState = 'new'
  iceGatheringState = 'complete'
  localDescription?: { type: string; sdp: string }
  other?: Connection
  private transceivers: ReturnType<typeof transceiver>[] = []

  constructor() {
    connections.push(this)
  }
  getTransceivers = () => this.transceivers
  addTransceiver(kind: string) {
    const added = transceiver(kind, this)
    this.transceivers.push(added)
    return added
  }
  getReceivers = () => []
  /** Something has always just arrived, while the other end is there. */
  getStats = async () =>
    this.other?.connectionState === 'connected' ? [{ type: 'inbound-rtp', packetsReceived: Date.now() }] : []
  restartIce() {}
  close = () => (this.connectionState = 'closed')

  async setLocalDescription() {
    this.localDescription = { type: this.other ? 'answer' : 'offer', sdp: `connection=${connections.indexOf(this)}` }
  }
  async setRemoteDescription({ type, sdp }: { type: string; sdp: string }) {
    const other = connections[Number(sdp.split('=')[1])]
    if (!other) throw Error('This describes no connection')
    this.other = other
    if (type === 'offer') this.transceivers = other.transceivers.map(({ receiver }) => transceiver(receiver.track.kind, this))
    else if (!barred) this.connectionState = other.connectionState = 'connected'
  }
}

const standing = () => connections.filter(one => [one, one.other].every(end => end?.connectionState === 'connected'))

const open = () => tracks.filter(track => track.live && track.device)

const flowing = (kind: 'audio' | 'video') =>
  standing()
    .flatMap(one => one.getTransceivers())
    .flatMap(({ sender: { track } }) => (track?.kind === kind && track.live && track.enabled ? [track] : []))

export const webRtc = {
  /** The kinds of the devices that are open, everybody's together. */
  devices: () => open().map(track => track.kind),
  /** How the camera that was opened last is set. */
  camera: () => open().findLast(track => track.kind === 'video')?.device,
  /** The phone takes away the device of this kind that was opened last. */
  take(kind: 'audio' | 'video') {
    const track = open().findLast(one => one.kind === kind)!
    track.stop()
    track.onended?.()
  },
  /** The kinds of the canvases and audio graphs that are at work. */
  effects: () => tracks.filter(track => track.live && !track.device).map(track => track.kind),
  /** Breaks all connections between people and allows no new ones. Those to the server stay. */
  bar() {
    barred = true
    for (const connection of connections) connection.connectionState = 'failed'
  },
  /** Between how many pairs a connection stands. */
  pairs: () => standing().length / 2,
  /** How many tracks of this kind really flow, each direction between two members counted by itself. */
  flows: (kind: 'audio' | 'video') => flowing(kind).length,
  /** How many of those carry a repainted picture or a changed voice. */
  changed: (kind: 'audio' | 'video') => flowing(kind).filter(track => !track.device).length,
}

/** Gives the spy, which the caller restores. */
export function stubWebRtc() {
  tracks = []
  connections = []
  barred = false
  vi.stubGlobal('RTCPeerConnection', Connection)
  for (const end of ['RTCRtpSender', 'RTCRtpReceiver'])
    vi.stubGlobal(end, { getCapabilities: () => ({ codecs: [{ mimeType: 'video/H264' }] }) })
  vi.stubGlobal('MediaStream', class {})
  vi.stubGlobal('AudioContext', AudioContext)
  vi.stubGlobal('BiquadFilterNode', audioNode)
  HTMLCanvasElement.prototype.captureStream = () => streamOf(new Track('video')) as never
  return vi.spyOn(HTMLMediaElement.prototype, 'srcObject', 'set').mockImplementation(() => {})
}
