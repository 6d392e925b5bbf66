/** Mends the places where the page tests' DOM differs from a browser's. */

// In a browser the getter of `Node` answers for every kind of node.
const nodeName = Object.getOwnPropertyDescriptor(Node.prototype, 'nodeName')!
let asking = false
Object.defineProperty(Node.prototype, 'nodeName', {
  ...nodeName,
  get(this: Node) {
    if (asking) return ''
    asking = true
    const name = this.nodeName
    asking = false
    return name
  },
})

function following(node: Node, root: Node) {
  if (node.firstChild) return node.firstChild
  for (let at: Node | null = node; at && at !== root; at = at.parentNode) if (at.nextSibling) return at.nextSibling
  return null
}

// A browser's iterator goes on when the node that it stands on is removed.
Object.getPrototypeOf(document).createNodeIterator = Document.prototype.createNodeIterator = (root: Node) => {
  let visited: Node[] | undefined
  return {
    nextNode() {
      while (visited?.length && !root.contains(visited.at(-1)!)) visited.pop()
      const next = visited ? following(visited.at(-1)!, root) : root
      if (next) (visited ??= []).push(next)
      return next
    },
  } as NodeIterator
}

// Vue skips a click's second listener unless the click is younger than the listener, which it never is while the clock stands.
document.addEventListener('click', event => Object.assign(event, { _vts: Infinity }), true)
