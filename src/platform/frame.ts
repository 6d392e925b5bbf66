/**
 * What a page in a frame is allowed. One of another site keeps its own storage, which its player may need; with that, one of
 * ours could take itself out of the sandbox.
 */
export function sandboxFor(address: string) {
  const isOurs = new URL(address, location.href).origin === location.origin
  return `allow-scripts allow-forms allow-popups${isOurs ? '' : ' allow-same-origin'}`
}
