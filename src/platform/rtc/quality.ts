/** The share of lost packets from which a line has the grade 2, 3, 4 and 5. */
const LOSSES = [0.02, 0.05, 0.1, 0.3]
const WORST = LOSSES.length + 1

const gradeOf = (loss: number) => 1 + LOSSES.filter(least => loss >= least).length

/** Gives a function that grades a connection's two directions, each time for the span since its last call. */
export function createGrader(connection: RTCPeerConnection) {
  let before = { lost: 0, received: 0 }

  return async () => {
    if (connection.connectionState !== 'connected') return { up: WORST, down: WORST }
    const now = { lost: 0, received: 0 }
    let lostUp = 0
    const stats = await connection.getStats()
    stats.forEach(({ type, fractionLost = 0, packetsLost = 0, packetsReceived = 0 }) => {
      if (type === 'remote-inbound-rtp') lostUp = Math.max(lostUp, fractionLost)
      if (type !== 'inbound-rtp') return
      now.lost += packetsLost
      now.received += packetsReceived
    })
    const [lost, received] = [now.lost - before.lost, now.received - before.received]
    before = now
    return { up: gradeOf(lostUp), down: gradeOf(lost > 0 ? lost / (lost + received) : 0) }
  }
}
