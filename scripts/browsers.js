// An ESLint rule against what the build's oldest browsers lack, unless the code asks for it by `?.` first.
import { readFileSync } from 'node:fs'
import { features } from 'web-features'

const PHONES = { chrome: 'chrome_android', firefox: 'firefox_android', safari: 'safari_ios' }
const [, targets] = /target: \[(.*)\]/.exec(readFileSync(`${import.meta.dirname}/../vite.config.ts`, 'utf8'))
const oldest = [...targets.matchAll(/([a-z]+)([\d.]+)/g)]

/** Styles without which a page is only a little less fine. The build writes `mask` in its older form too. */
const DISPENSABLE = [
  'contain-intrinsic-height',
  'content-visibility',
  'mask',
  'mask-image',
  'overflow-anchor',
  'paint-order',
  'scrollbar-width',
  'text-wrap-style',
]

/** The names of what is too new, each with the browsers that lack it. */
const tooNew = new Map()
for (const { status } of Object.values(features))
  for (const [key, { baseline, support }] of Object.entries(status?.by_compat_key ?? {})) {
    if (!baseline) continue
    const lacking = oldest
      .filter(([, name, version]) => !(parseFloat(support[PHONES[name]].replace('≤', '')) <= version))
      .map(([browser]) => browser)
    if (lacking.length) tooNew.set(key.replace(/_static$/, ''), lacking)
  }

/** The interface that a name belongs to, where the browser brings it. */
function ownerOf(symbol) {
  const declaration = symbol?.declarations?.[0]
  if (!/\/lib\.[^/]*\.d\.ts$/.test(declaration?.getSourceFile().fileName ?? '')) return
  let { parent } = declaration
  while (parent && !parent.name) parent = parent.parent
  return parent?.name?.text
}

const isAskedFor = ({ optional, parent }) => optional || parent.optional

export default {
  create({ report, sourceCode }) {
    const { program, esTreeNodeToTSNodeMap: nodes } = sourceCode.parserServices
    function check(node, ...keys) {
      const key = keys.find(one => tooNew.has(one))
      if (key) report({ node, message: `${key} is missing in ${tooNew.get(key).join(' and ')}.` })
    }
    return {
      MemberExpression(node) {
        if (node.computed || isAskedFor(node)) return
        const symbol = program.getTypeChecker().getSymbolAtLocation(nodes.get(node.property))
        const owner = ownerOf(symbol)
        if (owner) check(node, `api.${owner}.${symbol.name}`, `javascript.builtins.${owner}.${symbol.name}`)
      },
      Program(node) {
        for (const [style] of sourceCode.text.matchAll(/^<style.*?^<\/style>/gms))
          for (const [, name] of style.matchAll(/^\s*([a-z-]+): /gm))
            if (!DISPENSABLE.includes(name)) check(node, `css.properties.${name}`)
      },
    }
  },
}
