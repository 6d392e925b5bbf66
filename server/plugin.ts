import { readFileSync } from 'node:fs'
import type { Server } from 'node:http'
import { dirname, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { runInThisContext } from 'node:vm'
import { getRequestListener } from '@hono/node-server'
import { build, normalizePath, type Plugin, type PreviewServer, type ResolvedConfig } from 'vite'
import { type WebSocket, WebSocketServer } from 'ws'
import type { LocalServer } from './index.ts'

/** The local server that goes with the built app, as one file: to read its sources takes seconds of a core at every start. */
const BUNDLE = resolve('node_modules/.cache/local-server/index.js')
const OURS = /^\/(rest|admin|push|sister|sample|files|local|routes)(\/|$|\?)/i
/** The local server's hours are those of this machine. */
const ownZone = `settings.timeZone = '${Intl.DateTimeFormat().resolvedOptions().timeZone}'`
const settingsScript = () =>
  [...['public/settings.js', 'server/settings.js'].map(file => readFileSync(file, 'utf8')), ownZone].join('\n')

const PING_EVERY = 5000
/** Orders lapse and lives end on time also while no phone asks for anything. */
const CATCH_UP_EVERY = 5000

/** A phone that vanishes doesn't close its socket, so pings find out. A browser answers them even for a tab in the background. */
function noticeItsEnd(socket: WebSocket) {
  let unanswered = 0
  const pings = setInterval(() => {
    // One may be late on a poor line.
    if (unanswered === 2) return socket.terminate()
    unanswered++
    socket.ping()
  }, PING_EVERY)
  socket.on('pong', () => (unanswered = 0))
  socket.on('close', () => clearInterval(pings))
}

/** The local server answers on the app's own port, beside the development server and beside the built app. */
export function localServer(): Plugin {
  function join(
    { httpServer, middlewares }: Pick<PreviewServer, 'middlewares'> & { httpServer: unknown },
    load: () => Promise<unknown>,
  ) {
    runInThisContext(settingsScript())
    const loaded = async () => ((await load()) as { default: LocalServer }).default
    const answer = getRequestListener(async request => (await loaded()).fetch(request), { overrideGlobalObjects: false })

    middlewares.use((request, response, next) => {
      if (request.url?.startsWith('/settings.js')) response.setHeader('content-type', 'text/javascript').end(settingsScript())
      else if (OURS.test(request.url ?? '')) answer(request, response).catch(next)
      else next()
    })

    const sockets = new WebSocketServer({ noServer: true })
    const host = httpServer as Server | null
    // A mistake in the server's code shows up with the next request.
    const clock = setInterval(
      () =>
        loaded()
          .then(server => server.catchUp())
          .catch(() => {}),
      CATCH_UP_EVERY,
    )
    host?.on('close', () => clearInterval(clock))
    host?.on('upgrade', async (request, connection, head) => {
      if (!request.url?.startsWith('/socket/')) {
        // Vite's client calls even when Vite doesn't listen, and Chromium opens no socket behind a pending handshake.
        if (host.listenerCount('upgrade') === 1)
          sockets.handleUpgrade(request, connection, head, idle => idle.on('error', () => {}))
        return
      }
      // The handshake waits for the server's module, so no message can come before somebody listens.
      const server = await loaded().catch(() => undefined)
      if (!server) return void connection.destroy()
      sockets.handleUpgrade(request, connection, head, socket => {
        const listener = server.connect(request.url!, { send: text => socket.send(text), close: () => socket.close() })
        socket.on('message', text => listener?.heard(String(text)))
        socket.on('close', () => listener?.closed())
        socket.on('error', () => socket.terminate())
        noticeItsEnd(socket)
      })
    })
    return sockets
  }

  let config: ResolvedConfig
  return {
    name: 'local-server',
    apply: (_, { mode }) => mode !== 'test',
    configResolved: resolved => void (config = resolved),
    async writeBundle() {
      const { alias } = config.resolve
      const into = { ssr: 'server/index.ts', outDir: dirname(BUNDLE), copyPublicDir: false }
      await build({ configFile: false, logLevel: 'error', resolve: { alias }, build: into })
    },
    configureServer(vite) {
      const sockets = join(vite, () => vite.ssrLoadModule('/server/index.ts'))
      const { moduleGraph } = vite.environments.ssr
      // Routes can't be added to a running server, and half a world would be stale: an edit starts all of it anew.
      vite.watcher.on('all', (_, file) => {
        if (!file.startsWith(resolve('server')) && !moduleGraph.getModulesByFile(normalizePath(file))) return
        moduleGraph.invalidateAll()
        sockets.clients.forEach(socket => socket.close())
      })
    },
    configurePreviewServer(vite) {
      join(vite, () => import(pathToFileURL(BUNDLE).href))
    },
  }
}
