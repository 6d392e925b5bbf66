/** A login that still waits for its mobile number or its face check doesn't outlast the run of the app that began it. */
import { watch } from 'vue'
import { logout } from '@/core/session'
import { LOGIN_PENDING } from '@/platform/login'
import { pages } from '@/platform/pages'
import type { PageEntry } from '@/platform/stack'
import { storage } from '@/platform/storage'

const THIS_RUN = String(Math.random())

/** Ends the login, unless it was kept or another has followed it. */
export function dropPendingLogin() {
  if (storage.get(LOGIN_PENDING)) logout()
}

export function dropAbandonedLogin() {
  if (storage.get(LOGIN_PENDING) !== THIS_RUN) dropPendingLogin()
}

/** The screen on which the login waits for its checks. */
let gate: PageEntry | undefined

/** Makes the login wait on the screen on top. If another screen comes to the top before `keepLogin`, the login ends. */
export function holdLogin() {
  // After a reload a page may stand before the app object has run.
  dropAbandonedLogin()
  storage.set(LOGIN_PENDING, THIS_RUN)
  gate = pages.stack().at(-1)
  const off = watch(
    () => storage.get(LOGIN_PENDING) === THIS_RUN && pages.stack().at(-1),
    page => {
      if (page && page === gate) return
      off()
      dropPendingLogin()
    },
  )
}

export const keepLogin = () => storage.remove(LOGIN_PENDING)
