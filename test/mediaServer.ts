/** A media server on this machine, and somebody who pushes a recorded stream to it, over and over. */
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { request } from 'node:http'
import { createRequire } from 'node:module'
import { type AddressInfo, createServer } from 'node:net'

const load = createRequire(import.meta.url)
const HEADER = 13
const SCRIPT = 18

export async function freePort() {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  probe.close()
  await once(probe, 'close')
  return port
}

/** The parts of an FLV file, each with the time, in ms, at which it is due. */
function partsOf(file: Buffer) {
  const parts: { at: number; bytes: Buffer; isSetUp: boolean }[] = []
  for (let start = HEADER; start < file.length;) {
    const end = start + 11 + file.readUIntBE(start + 1, 3) + 4
    const isSetUp = file[start] === SCRIPT || file[start + 12] === 0
    parts.push({ at: file.readUIntBE(start + 4, 3), bytes: file.subarray(start, end), isSetUp })
    start = end
  }
  return parts
}

const at = (bytes: Buffer, ms: number) => {
  const copy = Buffer.from(bytes)
  copy.writeUIntBE(ms, 4, 3)
  return copy
}

export async function startMediaServer() {
  const port = await freePort()
  load('node-media-server/src/core/logger.js').log = () => {}
  const server = new (load('node-media-server'))({ bind: '127.0.0.1', http: { port }, webadmin: { enable: false } })
  server.httpServer.run()

  return {
    addressOf: (stream: string) => `http://127.0.0.1:${port}/live/${stream}.flv`,
    stop: () => server.stop(),

    /** Sends the recorded stream, until the function that it returns is called. */
    push(stream: string) {
      const file = readFileSync(new URL('journeys/stream.flv', import.meta.url))
      const parts = partsOf(file)
      const length = parts.at(-1)!.at + 40
      const line = request(`http://127.0.0.1:${port}/live/${stream}.flv`, { method: 'POST' }).on('error', () => {})
      line.write(file.subarray(0, HEADER))
      const began = Date.now()
      let next = 0
      const clock = setInterval(() => {
        for (;;) {
          const [round, place] = [Math.floor(next / parts.length), next % parts.length]
          const { at: due, bytes, isSetUp } = parts[place]!
          const time = round * length + due
          if (time > Date.now() - began) return
          if (!round || !isSetUp) line.write(at(bytes, time))
          next++
        }
      }, 40)
      return () => {
        clearInterval(clock)
        line.destroy()
      }
    },
  }
}
