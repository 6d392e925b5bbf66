/** Tells how loud a microphone is. It listens to a copy of the track, so that it hears a muted one too. */
export function createMeter(microphone: MediaStreamTrack) {
  const heard = Object.assign(microphone.clone(), { enabled: true })
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  const wave = new Float32Array(1024)
  context.createMediaStreamSource(new MediaStream([heard])).connect(analyser)

  return {
    of: microphone,

    /** From 0 to 100: loud speech comes near the upper end. */
    level() {
      analyser.getFloatTimeDomainData(wave)
      const power = Math.sqrt(wave.reduce((sum, value) => sum + value * value, 0) / wave.length)
      return Math.min(100, Math.round(power * 300))
    },

    stop() {
      heard.stop()
      void context.close()
    },
  }
}
