/** A login that still waits for its mobile number or its face check doesn't outlast the run of the app that began it. */
import { logout } from '@/core/session'
import { getTokenStorage, storage } from '@/platform/storage'

const KEY = 'pending_token'
let begunInThisRun = ''

/** Ends the login unless it was kept. One that was made since is left alone. */
export function dropPendingLogin() {
  const token = storage.get<string>(KEY)
  keepLogin()
  if (token && token === getTokenStorage()) logout()
}

/** For the start of the app; after a reload a page may stand before that. */
export function dropAbandonedLogin() {
  if (storage.get(KEY) !== begunInThisRun) dropPendingLogin()
}

export function holdLogin() {
  dropAbandonedLogin()
  storage.set(KEY, (begunInThisRun = getTokenStorage()))
}

export function keepLogin() {
  begunInThisRun = ''
  storage.remove(KEY)
}
