// A feature may use another one, but never in a circle.
import { readdirSync, readFileSync } from 'node:fs'

const uses = new Map()
for (const file of readdirSync('src/features', { recursive: true })) {
  if (!/\.(ts|vue)$/.test(file) || file.endsWith('.test.ts')) continue
  const feature = file.split(/[\\/]/).slice(0, 2).join('/')
  if (!uses.has(feature)) uses.set(feature, new Map())
  for (const [, other] of readFileSync(`src/features/${file}`, 'utf8').matchAll(/['"]@\/features\/([^/'"]+\/[^/'"]+)/g)) {
    if (other !== feature) uses.get(feature).set(other, file)
  }
}

const clean = new Set()
function walk(feature, path) {
  if (clean.has(feature)) return
  if (path.includes(feature)) {
    const circle = [...path.slice(path.indexOf(feature)), feature]
    console.error('Features use each other in a circle:')
    circle.slice(1).forEach((next, i) => console.error(`  ${uses.get(circle[i]).get(next)} uses ${next}`))
    process.exitCode = 1
    return
  }
  for (const next of uses.get(feature)?.keys() ?? []) walk(next, [...path, feature])
  clean.add(feature)
}
for (const feature of uses.keys()) walk(feature, [])
