// An ESLint rule: the app uses nothing that the build's oldest browsers lack, unless it asks for it first, by `?.`.
import typescript from 'typescript'
import { features } from 'web-features'

const support = new Map()
for (const { status } of Object.values(features))
  for (const [key, browsers] of Object.entries(status?.by_compat_key ?? {})) support.set(key.replace(/_static$/, ''), browsers.support)

export default function browsers(oldest) {
  const lacking = key => {
    const since = support.get(key)
    return since && oldest.filter(([name, version]) => !(parseFloat(since[name]) <= version)).map(([name]) => name)
  }

  /** The interface, or the class, of the language's own declarations that a name comes from. */
  function ownerOf(symbol) {
    const declaration = symbol?.declarations?.[0]
    if (!/\/lib\.[^/]*\.d\.ts$/.test(declaration?.getSourceFile().fileName ?? '')) return
    let { parent } = declaration
    while (parent && !parent.name) parent = parent.parent
    return parent?.name?.text ?? ''
  }

  return {
    create(context) {
      const { program, esTreeNodeToTSNodeMap: nodes } = context.sourceCode.parserServices
      const checker = program.getTypeChecker()
      return {
        MemberExpression(node) {
          if (node.computed || node.optional) return
          const symbol = checker.getSymbolAtLocation(nodes.get(node.property))
          const owner = ownerOf(symbol)
          if (!owner) return
          const missing = lacking(`api.${owner}.${symbol.name}`) ?? lacking(`javascript.builtins.${owner}.${symbol.name}`)
          if (missing?.length) context.report({ node, message: `${owner}.${symbol.name} is missing in ${missing}` })
        },
      }
    },
  }
}
