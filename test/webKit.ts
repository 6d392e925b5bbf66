/** The engine of every iPhone, driven over WebDriver: Debian's WebKitGTK, on a display of its own. */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { createServer } from 'node:net'
import { delimiter, join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'

const PATIENCE = 30_000
const onPath = (name: string) => (process.env.PATH ?? '').split(delimiter).some(folder => existsSync(join(folder, name)))

export const hasWebKit = ['WebKitWebDriver', 'Xvfb'].every(onPath)

async function freePort() {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as { port: number }
  server.close()
  return port
}

/** By exact text, label or placeholder, once the short animations are over: a tap on what still moves would miss it. */
const FIND = `{
  const [text, selector] = arguments
  if (document.getAnimations().some(one => one.playState === 'running' && one.effect.getComputedTiming().endTime < 1000)) return []
  const named = element => [element.getAttribute('aria-label'), element.getAttribute('placeholder'), element.textContent.trim()]
  const seen = element => !element.closest('[inert]') && element.checkVisibility({ visibilityProperty: true })
  const all = [...document.querySelectorAll(selector)].filter(element => named(element).includes(text) && seen(element))
  return all.filter(element => !all.some(other => other !== element && element.contains(other)))
}`

export async function startWebKit() {
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '600x1000x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const [display] = await once(screen.stdio[3]!, 'data')
  const port = await freePort()
  const driver = spawn('WebKitWebDriver', [`--port=${port}`], {
    stdio: 'ignore',
    env: { ...process.env, DISPLAY: `:${String(display).trim()}` },
  })
  const stop = () => [driver, screen].forEach(program => program.kill())
  process.on('exit', stop)

  async function ask<T>(method: string, path: string, fields?: object) {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, { method, body: fields && JSON.stringify(fields) })
    const { value } = (await answer.json()) as { value: T }
    if (!answer.ok) throw Error(`WebKit: ${Object.values(value as object).join(' ')}`)
    return value
  }

  /** Repeats `given` until it gives something. */
  async function until<T>(what: string, given: () => Promise<T | undefined>) {
    for (const end = Date.now() + PATIENCE; Date.now() < end; await pause(100)) {
      const found = await given()
      if (found) return found
    }
    throw Error(`WebKit waited in vain: ${what}`)
  }

  await until('the driver', () => ask<object>('GET', '/status').catch(() => undefined))
  const { sessionId } = await ask<{ sessionId: string }>('POST', '/session', { capabilities: {} })
  const session = <T>(method: string, path: string, fields?: object) => ask<T>(method, `/session/${sessionId}${path}`, fields)
  await session('POST', '/window/rect', { width: 400, height: 850 })

  const run = <T>(script: string, ...args: unknown[]) => session<T>('POST', '/execute/sync', { script, args })
  /** Of several the last, which is in the topmost layer. */
  const find = (text: string, selector = '*') =>
    until(text, async () => {
      const element = (await run<object[]>(FIND, text, selector)).at(-1)
      return element && `/element/${Object.values(element)[0]}`
    })

  return {
    run,
    open: (url: string) => session('POST', '/url', { url }),
    /** Again where something lies over it, such as the mask of a request. */
    tap: (text: string, selector?: string) =>
      until(`${text} to tap`, async () => {
        const element = await find(text, selector)
        return session('POST', `${element}/click`, {})
          .then(() => true)
          .catch(() => false)
      }),
    type: async (field: string, text: string) => session('POST', `${await find(field, 'input, textarea')}/value`, { text }),
    sees: (text: string) =>
      until(text, () => run<boolean>('return document.querySelector("#app").innerText.includes(arguments[0])', text)),
    async picture(name: string) {
      await writeFile(`scratch/${name}.png`, Buffer.from(await session<string>('GET', '/screenshot'), 'base64'))
    },
    async close() {
      await session('DELETE', '').catch(() => {})
      stop()
    },
  }
}
