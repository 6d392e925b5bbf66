/** What differs from one installation to the next; the values stand in public/settings.js. */
export interface Settings {
  /** The browser edition's address, with which share links begin. Empty: where the app runs. */
  baseurl: string
  /** The REST host's root, base of the share sheet's default link. Empty: where the app runs. */
  shareUrl: string
  /** REST API */
  apihost: string
  /** Main API */
  apihost_somnara: string
  /** Live API */
  apihost_somnara_Live: string
  /** IM mirror API */
  apihost_somnara_uniapp: string
  /** The sister service's API */
  apihost_rozavod: string
  /** The API host's WebSocket */
  websocket: string

  device: 'android' | 'ios'
  /** The installed version's name and build number. */
  version: string
  build: number

  loginBanner: string
}

const given = globalThis as unknown as { settings: Settings; localServer?: true }
const origin = globalThis.location?.origin ?? ''

export const settings: Settings = {
  ...given.settings,
  baseurl: given.settings.baseurl || origin,
  shareUrl: given.settings.shareUrl || origin,
}

/**
 * Only the local server announces itself, and it counts only while every road leads there:
 * no settings file can bring the test sheets to real servers.
 */
export const onLocalServer = () =>
  given.localServer === true &&
  Object.entries(settings).every(([name, value]) => !name.startsWith('apihost') || /^\/\w/.test(String(value)))
