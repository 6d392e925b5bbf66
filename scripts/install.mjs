import { execSync, spawnSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'

const run = command => execSync(command, { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } })

export function installPackages() {
  const installed = 'node_modules/.package-lock.json'
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return
  run('npm ci --include=dev --no-audit --no-fund --loglevel=error')
}

/** The command that installs the missing packages; empty if none is missing, and anywhere but as root on Debian. */
function installing(...packages) {
  if (process.getuid?.() !== 0 || !existsSync('/etc/debian_version')) return ''
  const status = name => spawnSync('dpkg-query', ['-W', '-f=${Status}', name], { encoding: 'utf8' }).stdout
  const missing = packages.filter(name => status(name) !== 'install ok installed')
  return missing.length ? `apt-get update -qq && apt-get install -y -qq --no-install-recommends ${missing.join(' ')}` : ''
}

/** Elsewhere the journeys use the Chromium on PATH, or the one that CHROMIUM names. */
export function installBrowser() {
  const command = installing('chromium', 'chromium-headless-shell', 'fonts-noto-cjk')
  if (command) run(command)
}

/** The engine of iPhones. Without it its journey is left out. */
export const installingWebKit = () => installing('webkit2gtk-driver', 'xvfb')
