/** Whatever members have uploaded, and what was made of it. */
import { getMimeType } from 'hono/utils/mime'
import { state } from './state'

const ROOM = 2 ** 30

const files = state(() => new Map<string, { type: string; bytes: ArrayBuffer }>())

export const hasRoomFor = (size: number) => [...files().values()].reduce((sum, { bytes }) => sum + bytes.byteLength, size) <= ROOM

/** Gives the file's address. Of its name only the extension is kept, and nobody can guess the rest. */
export function keepFile(name: string, bytes: ArrayBuffer, type = '') {
  const kept = crypto.randomUUID() + (/\.[a-z\d]{1,8}$/i.exec(name)?.[0].toLowerCase() ?? '')
  files().set(kept, { type: getMimeType(kept) ?? type, bytes })
  return `/files/${kept}`
}

export const fileAt = (address: string) =>
  address.startsWith('/files/') ? files().get(address.slice('/files/'.length)) : undefined
