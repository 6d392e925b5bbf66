// Serves the app and the local server on one port.
// `--built` serves the production build; `--still` serves the sources without following their changes.
import { installPackages } from './scripts/install.mjs'

// A server that a test has started ends with that test, however it ends.
process.once('disconnect', () => process.exit())
installPackages()
const { createServer, preview } = await import('vite')
const at = { port: Number(process.env.PORT || 5173), strictPort: true, host: process.env.HOST || 'localhost' }
const still = process.argv.includes('--still') && { watch: null, ws: false }
const server = process.argv.includes('--built')
  ? await preview({ preview: at })
  : await (await createServer({ server: { ...at, ...still } })).listen()

const address = `http://${at.host}:${server.httpServer.address().port}`
const answer = await fetch(`${address}/routes`)
if (!answer.ok) throw Error(`The local server answers ${answer.status}`)
if (process.send) process.send(address)
else console.log(`Quarnivox: ${address}/index.html\nEvery screen: ${address}/routes`)
