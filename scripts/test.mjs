import { spawn } from 'node:child_process'
import { installBrowser, installingWebKit, installPackages } from './install.mjs'

/** Steps that run side by side keep their output until they end, so that it stays readable. */
function step(name, command, env = {}) {
  const began = Date.now()
  const child = spawn(command, { shell: true, env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive', ...env } })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream.on('data', part => (output += part))
  return new Promise(done =>
    child.on('close', code => {
      console.log(`\n── ${name}: ${code === 0 ? 'ok' : 'FAILED'} (${Math.round((Date.now() - began) / 1000)} s)\n${output}`)
      done(code === 0)
    }),
  )
}

installPackages()
installBrowser()
const toInstall = installingWebKit()
const WALK = 'test/journeys/everyScreen.journey.ts'
const IN_WEBKIT = 'test/journeys/webKit.journey.ts'

const building = step('build', 'npx vite build --logLevel error')
// A failure is only told: the journey that wants WebKit is skipped then.
const webKit = toInstall ? step('installing WebKit', toInstall) : Promise.resolve()
const inBrowser = (name, command) => building.then(built => built && step(name, command, { BUILT: '1' }))
const journeys = (name, files) => inBrowser(name, `npx vitest run --project journeys ${files}`)

/** A failure is told, and what follows runs all the same. */
async function inTurn(...steps) {
  const passed = []
  for (const next of steps) passed.push(await next())
  return passed.every(Boolean)
}

// Three lanes are as much as eight cores carry: four page tests, four journeys, of which much is waiting, and a checker, then
// the walk. With more at once, the same work costs up to twice the processor time.
const done = await Promise.all([
  building,
  step('pages and rules', 'npx vitest run --project pages'),
  inTurn(
    () => journeys('journeys', `--exclude ${WALK} --exclude ${IN_WEBKIT}`),
    () => webKit.then(() => journeys('in WebKit', IN_WEBKIT)),
  ),
  inTurn(
    () => step('lint', 'npm run --silent lint'),
    () => step('types', 'npm run --silent types'),
    () => journeys('every screen', WALK),
  ),
])
// Figures measure the app, so nothing else of ours may run beside them.
const fast = await inBrowser('figures', 'npx vitest run --project figures')
process.exit(fast && done.every(Boolean) ? 0 : 1)
