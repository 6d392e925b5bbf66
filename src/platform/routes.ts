import { pageTable, type Route, tabs } from './pageTable'

export type Query = Record<string, string | undefined>

export const isRoute = (path: string): path is Route => Object.hasOwn(pageTable, path)
export const isTab = (path: string) => tabs.some(tab => tab.route === path)

/** A route with its arguments, every value encoded once: records and lists as JSON, `null` and `undefined` left out. */
export function routeText(route: string, query: object = {}) {
  const pairs = Object.entries(query)
    .filter(([, value]) => value != null)
    .map(([name, value]) => `${encode(name)}=${encode(typeof value === 'object' ? JSON.stringify(value) : String(value))}`)
  return pairs.length ? `${route}?${pairs.join('&')}` : route
}

/** Reads a ready-made route leniently: `&amp;` counts as `&`, a broken `%` stays. */
export function readRoute(text: string): { path: string; query: Query } {
  const [path = '', search = ''] = text
    .trim()
    .replaceAll('&amp;', '&')
    .split(/\?(.*)/s)
  const pairs = search.split('&').filter(Boolean)
  const query = pairs.map(pair => pair.split(/=(.*)/s)).map(([name = '', value = '']) => [decode(name), decode(value)])
  return { path, query: Object.fromEntries(query) as Query }
}

// A text that was cut in the middle of an emoji can't be encoded as it is.
const encode = (text: string) => encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'))

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** The arguments that have a value: links that were put together from missing ones spell them out. */
export const givenIn = <Q extends Query>(query: Q) =>
  Object.fromEntries(Object.entries(query).filter(([, value = '']) => !['', 'null', 'undefined'].includes(value))) as Partial<Q>

/** A record or list that travelled as an argument; `undefined` for anything else. */
export function readJson<T extends object>(text: string | undefined): T | undefined {
  try {
    // A record with a `toString` of its own would make every `String()` and `Number()` of it throw.
    const value: unknown = JSON.parse(text ?? '', (name, inner) => (name === 'toString' ? undefined : inner))
    return value && typeof value === 'object' ? (value as T) : undefined
  } catch {
    return undefined
  }
}

/** A whole route as one value inside a card or another route. It hides nothing. */
export function encrypt(route: string) {
  const bytes = Array.from(new TextEncoder().encode(route), byte => String.fromCharCode(byte))
  return btoa(bytes.join('')).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')
}

/** The inverse of `encrypt`; null for a text that it can't have made. */
export function prase(text: string) {
  try {
    const bytes = Uint8Array.from(atob(text.replaceAll('-', '+').replaceAll('_', '/')), letter => letter.charCodeAt(0))
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return null
  }
}
