// A feature uses those of its own area and of the areas below it, and never in a circle. Nor do the local server's files.
import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'

/** From the ground up. What stands too high for its users moves down, to `kit` at last. */
const AREAS = [
  'kit',
  'help',
  'account',
  'stores',
  'money',
  'orders',
  'content',
  'assessments',
  'counselling',
  'points',
  'courses',
  'chat',
  'promotion',
  'memberships',
  'live',
  'calls',
  'mine',
  'home',
  'website',
]

function complain(...lines) {
  console.error(lines.join('\n  '))
  process.exitCode = 1
}

const uses = new Map()
for (const path of readdirSync('src/features', { recursive: true })) {
  const file = path.replaceAll('\\', '/')
  if (!/\.(ts|vue)$/.test(file) || file.endsWith('.test.ts')) continue
  const [area, name] = file.split('/')
  const feature = `${area}/${name}`
  if (!AREAS.includes(area)) complain(`${file} stands in an area that scripts/circles.mjs doesn't place.`)
  if (!uses.has(feature)) uses.set(feature, new Map())
  for (const [, other] of readFileSync(`src/features/${file}`, 'utf8').matchAll(/['"]@\/features\/([^/'"]+\/[^/'"]+)/g)) {
    if (other === feature) continue
    uses.get(feature).set(other, file)
    const below = other.split('/')[0]
    if (AREAS.indexOf(below) > AREAS.indexOf(area)) complain(`${file} uses ${other}, but ${below} stands above ${area}.`)
  }
}

for (const path of readdirSync('server/features', { recursive: true })) {
  const file = path.replaceAll('\\', '/')
  if (!file.endsWith('.ts') || file.endsWith('.test.ts')) continue
  const area = file.split('/')[0]
  for (const [, other] of readFileSync(`server/features/${file}`, 'utf8').matchAll(/['"]@server\/features\/([^/'"]+)/g))
    if (other !== area) complain(`${file} uses the endpoints of ${other}: what both need is world code (server/world).`)
}

// A file that loads before what it imports would find that undefined. Types alone do no harm.
for (const path of readdirSync('server', { recursive: true })) {
  const file = posix.join('server', path.replaceAll('\\', '/'))
  if (!file.endsWith('.ts') || file.endsWith('.test.ts')) continue
  const imports = readFileSync(file, 'utf8').matchAll(
    /^(?:import|export(?= [{*])) (?!type )([^'"]*?)(?: from )?['"](@server|\.\.?)(\/[^'"]+)['"]/gm,
  )
  uses.set(file, new Map())
  for (const [, names, from, rest] of imports) {
    const onlyTypes = names && names.match(/[^\s{},][^{},]*/g).every(name => name.startsWith('type '))
    const other = `${from === '@server' ? `server${rest}` : posix.join(posix.dirname(file), from + rest)}.ts`
    if (!onlyTypes) uses.get(file).set(other, file)
  }
}

const clean = new Set()
function walk(feature, path) {
  if (clean.has(feature)) return
  if (path.includes(feature)) {
    const circle = [...path.slice(path.indexOf(feature)), feature]
    complain(
      'These use each other in a circle:',
      ...circle.slice(1).map((next, i) => `${uses.get(circle[i]).get(next)} uses ${next}`),
    )
    return
  }
  for (const next of uses.get(feature)?.keys() ?? []) walk(next, [...path, feature])
  clean.add(feature)
}
for (const feature of uses.keys()) walk(feature, [])
