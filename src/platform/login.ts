import { hasToken, storage, type Store } from './storage'

/** The storage key that marks a login whose checks aren't over. */
export const LOGIN_PENDING = 'login_pending'
const EXPIRED = 'login_expired'
/** The list of these keys is stored too: the tab that ends the login may not have loaded the code that wrote them. */
const BOUND_KEYS = 'login_keys'
const boundKeys = () => storage.get<string[]>(BOUND_KEYS) ?? []

/** The storage for what tells of the member: a key written here goes with the login. A visitor's stays through a sign-in. */
export const loginStorage: Store = {
  ...storage,
  set(key, value) {
    if (!boundKeys().includes(key)) storage.set(BOUND_KEYS, [...boundKeys(), key])
    storage.set(key, value)
  },
}

/** Where a page that a browser opens by itself keeps its login: in the tab's storage, and no longer than the app has it. */
export const TAB_LOGIN = { token: 'access_token', member: 'userInfo' }

/**
 * The one place that ends a login: the record goes with the token. Pages, messaging and the stores follow the token,
 * in this tab and in every other (app/logins.ts).
 */
export function endLogin({ expired = false } = {}) {
  // Another tab may have ended this login already, and taken the record.
  storage.set(EXPIRED, expired ? (storage.get<{ id?: number }>('userInfo')?.id ?? expiredMember()) : null)
  storage.remove('userInfo')
  storage.remove(LOGIN_PENDING)
  if (hasToken()) [...boundKeys(), BOUND_KEYS].forEach(storage.remove)
  storage.set('access_token', '')
}

/** The id of the member whose login ended last, if it merely ran out. */
export const expiredMember = () => storage.get<number>(EXPIRED)
