import { PlatformError } from '../basics'
import { type Entry, type Role, streamRoom } from '../rtc/protocol'

/** The local server's streams are real-time rooms. Their addresses name no host that could be reached. */
export const isLocal = (address: string) => /^\w+:\/\/local\//.test(address)

export const invalidAddress = () => new PlatformError('address', '直播地址无效')

/** Whatever its scheme, a local address ends in `NAME?user=…&key=…`, or `NAME.flv?…`. */
export function entryAt(address: string, role: Role): Entry {
  const [, name, query] = /\/(\w+)(?:\.flv)?\?(.*)$/.exec(address) ?? []
  const { user, key } = Object.fromEntries(new URLSearchParams(query))
  if (!name || !user || !key) throw invalidAddress()
  return { roomId: streamRoom(name), userId: user, signature: key, role }
}
