import { PlatformError } from '../basics'
import { type Entry, type Role, streamRoom } from '../rtc/protocol'

/** Whatever its scheme, an address ends in `NAME?user=…&key=…`, or `NAME.flv?…`. */
export function entryAt(address: string, role: Role): Entry {
  const [, name, query] = /\/(\w+)(?:\.flv)?\?(.*)$/.exec(address) ?? []
  const { user, key } = Object.fromEntries(new URLSearchParams(query))
  if (!name || !user || !key) throw new PlatformError('address', '直播地址无效')
  return { roomId: streamRoom(name), userId: user, signature: key, role }
}
