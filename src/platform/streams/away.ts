/** What viewers read while the anchor's phone shows something else. */
export const AWAY = '主播暂时离开，马上回来'

export function createAwayNotice() {
  const notice = Object.assign(document.createElement('div'), { textContent: AWAY })
  notice.style.cssText = 'display:grid;place-items:center;height:100%;color:#fff;background:#111'
  return notice
}

/** The same notice as a video track: a media server passes on nothing else. */
export function createAwayPicture() {
  const canvas = Object.assign(document.createElement('canvas'), { width: 480, height: 640 })
  const brush = canvas.getContext('2d')!
  const track = canvas.captureStream().getTracks()[0]!

  function paint() {
    brush.fillStyle = '#111'
    brush.fillRect(0, 0, canvas.width, canvas.height)
    Object.assign(brush, { fillStyle: '#fff', font: '20px sans-serif', textAlign: 'center' })
    brush.fillText(AWAY, canvas.width / 2, canvas.height / 2)
  }

  paint()
  // Painted again every second, since viewers who come later need a picture too.
  const clock = setInterval(paint, 1000)
  return {
    track,
    stop() {
      clearInterval(clock)
      track.stop()
    },
  }
}
