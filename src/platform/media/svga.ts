import type { Off } from '../basics'

/** Plays an SVGA file once on the canvas. `ended` also comes for a file that can't be played, but not after the remover ran. */
export function playSvga(canvas: HTMLCanvasElement, address: string, ended: () => void): Off {
  let stopped = false
  let release = () => {}
  const end = () => stopped || ended()

  async function play() {
    const { Parser, Player } = await import('svga')
    // Parses in a worker. Only without one does the package use `eval`, to start its own parser.
    const parser = new Parser()
    const film = await parser.load(new URL(address, location.href).href).finally(() => parser.destroy())
    if (stopped) return
    const player = new Player({ container: canvas, loop: 1 })
    await player.mount(film)
    release = () => player.destroy()
    if (stopped) return release()
    player.onEnd = end
    player.start()
  }

  play().catch(end)
  return () => {
    stopped = true
    release()
  }
}
