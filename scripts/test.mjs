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

// Side by side: four workers of the page tests, four lanes of the walk, four journeys. Much of a journey is waiting.
const building = step('build', 'npx vite build --logLevel error')
// A failure is only told: the journey that wants WebKit is skipped then.
const webKit = toInstall ? step('installing WebKit', toInstall) : Promise.resolve()
const inBrowser = (name, command) => building.then(built => built && step(name, command, { BUILT: '1' }))
const done = await Promise.all([
  building,
  step('lint', 'npm run --silent lint'),
  step('types', 'npm run --silent types'),
  step('pages and rules', 'npx vitest run --project pages'),
  inBrowser('every screen', `npx vitest run --project journeys ${WALK}`),
  inBrowser('journeys', `npx vitest run --project journeys --exclude ${WALK} --exclude ${IN_WEBKIT}`),
  webKit.then(() => inBrowser('in WebKit', `npx vitest run --project journeys ${IN_WEBKIT}`)),
])
// Figures measure the app, so nothing else of ours may run beside them.
const fast = await inBrowser('figures', 'npx vitest run --project figures')
process.exit(fast && done.every(Boolean) ? 0 : 1)
