import { addressOf, http } from '@/platform/http'

export const VERSION_PATH = '/webset/webset/version'

export interface Release {
  /** Digits and dots. */
  edition?: string
  /** The notes; a line ends with the two characters backslash and n. */
  content?: string
  /** The address of the Android package. */
  url?: string
}

export interface Releases {
  response_data: { lists?: Release[]; is_force?: number | string }
}

/** Asks without a token. `type` 1 Android, 2 iOS. Undefined whenever no record comes, also without a connection. */
export async function latestRelease(query: { type: number; version_number?: string; device?: string }) {
  const reply = await http.send({ method: 'GET', url: addressOf('rest', VERSION_PATH), query }).catch(() => undefined)
  const data = reply?.status === 200 ? (reply.body as Partial<Releases> | null)?.response_data : undefined
  const release = data?.lists?.[0]
  return release && { ...release, is_force: data.is_force }
}
