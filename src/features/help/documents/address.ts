/** An address from a link or a server, if it is an http(s) one or one of the app's own. */
export const viewable = (address = '') => (/^(https?:\/\/|\/(?![/\\]))/i.test(address) ? address : undefined)

/** The same file under an address that no cache knows. Another host's address with arguments may be signed, and stays. */
export function uncached(address: string) {
  const [path = ''] = address.split('#')
  if (!path.includes('?')) return `${path}?at=${Date.now()}`
  return path.startsWith('/') ? `${path}&at=${Date.now()}` : path
}
