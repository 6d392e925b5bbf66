/** A login that still waits for its mobile number or its face check doesn't outlast the run of the app that began it. */
import { logout } from '@/core/session'
import { LOGIN_PENDING } from '@/platform/login'
import { storage } from '@/platform/storage'

const THIS_RUN = String(Math.random())

/** Ends the login, unless it was kept or another has followed it. */
export function dropPendingLogin() {
  if (storage.get(LOGIN_PENDING)) logout()
}

export function dropAbandonedLogin() {
  if (storage.get(LOGIN_PENDING) !== THIS_RUN) dropPendingLogin()
}

export function holdLogin() {
  // After a reload a page may stand before the app object has run.
  dropAbandonedLogin()
  storage.set(LOGIN_PENDING, THIS_RUN)
}

export const keepLogin = () => storage.remove(LOGIN_PENDING)
