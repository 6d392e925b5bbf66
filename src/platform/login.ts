import { storage } from './storage'

/** The storage key that marks a login whose checks aren't over. */
export const LOGIN_PENDING = 'login_pending'
const EXPIRED = 'login_expired'
/** What pages hand each other through the storage and that tells of the member's orders. */
const HANDED_OVER = ['online_counsel_detail', 'offline_counsel_detail', 'all_time_range', 'select_time_range']

/**
 * The one place that ends a login: the record goes with the token. Pages, messaging and the stores follow the token,
 * in this tab and in every other (app/logins.ts).
 */
export function endLogin({ expired = false } = {}) {
  storage.set(EXPIRED, expired ? storage.get<{ id?: number }>('userInfo')?.id : null)
  storage.remove('userInfo')
  storage.remove(LOGIN_PENDING)
  HANDED_OVER.forEach(storage.remove)
  storage.set('access_token', '')
}

/** Whose token it was, if the last login merely ran out. */
export const expiredMember = () => storage.get<number>(EXPIRED)
