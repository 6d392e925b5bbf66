/** The browser's WebRTC in a page test. It carries nothing, but knows which connections have found each other and what each sends. */
import { vi } from 'vitest'

class Track {
  enabled = true
  live = true
  kind: string
  constructor(kind: string) {
    this.kind = kind
  }
  stop = () => (this.live = false)
}

let captured: Track[] = []
let connections: Connection[] = []

export function capture(kind: 'audio' | 'video') {
  const track = new Track(kind)
  captured.push(track)
  return { getTracks: () => [track] }
}

function transceiver(kind: string) {
  const sender = { track: null as Track | null, replaceTrack: async (track: Track | null) => void (sender.track = track) }
  return { sender, receiver: { track: new Track(kind) } }
}

/** A description names the connection that made it. */
class Connection {
  connectionState = 'new'
  localDescription?: { type: string; sdp: string }
  other?: Connection
  private transceivers: ReturnType<typeof transceiver>[] = []

  constructor() {
    connections.push(this)
  }
  getTransceivers = () => this.transceivers
  addTransceiver = (kind: string) => this.transceivers.push(transceiver(kind))
  getReceivers = () => []
  getStats = async () => []
  restartIce() {}
  close = () => (this.connectionState = 'closed')

  async setLocalDescription() {
    this.localDescription = { type: this.other ? 'answer' : 'offer', sdp: String(connections.indexOf(this)) }
  }
  async setRemoteDescription({ type, sdp }: { type: string; sdp: string }) {
    this.other = connections[Number(sdp)]!
    if (type === 'offer') this.transceivers = this.other.transceivers.map(({ receiver }) => transceiver(receiver.track.kind))
    else this.connectionState = this.other.connectionState = 'connected'
  }
}

const standing = () => connections.filter(one => [one, one.other].every(end => end?.connectionState === 'connected'))

export const webRtc = {
  /** The kinds of the devices that are open, everybody's together. */
  devices: () => captured.filter(track => track.live).map(track => track.kind),
  /** Between how many pairs a connection stands. */
  pairs: () => standing().length / 2,
  /** From one member to another, in how many directions this kind really flows. */
  flows: (kind: 'audio' | 'video') =>
    standing()
      .flatMap(one => one.getTransceivers())
      .filter(({ sender: { track } }) => track?.kind === kind && track.live && track.enabled).length,
}

/** Gives the spy, for restoring. */
export function stubWebRtc() {
  captured = []
  connections = []
  vi.stubGlobal('RTCPeerConnection', Connection)
  vi.stubGlobal('MediaStream', class {})
  return vi.spyOn(HTMLMediaElement.prototype, 'srcObject', 'set').mockImplementation(() => {})
}
