import { spawn } from 'node:child_process'
import { installBrowser, installPackages } from './install.mjs'

/** Steps that run side by side keep their output until they end, so that it stays readable. */
function step(name, command, env = {}) {
  const began = Date.now()
  const child = spawn(command, { shell: true, env: { ...process.env, ...env } })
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
const [built, ...checks] = await Promise.all([
  step('build', 'npx vite build --logLevel error'),
  step('lint', 'npm run --silent lint'),
  step('types', 'npm run --silent types'),
  step('pages and rules', 'npx vitest run --project pages'),
])
const walked = built && (await step('journeys', 'npx vitest run --project journeys', { BUILT: '1' }))
const fast = built && (await step('figures', 'npx vitest run --project figures', { BUILT: '1' }))
process.exit(walked && fast && checks.every(Boolean) ? 0 : 1)
