import { emitter } from './basics'

/** What pages tell each other. Remove only your own handlers; `clear` is for the app object. */
interface AppEvents {
  /** By a logout, a kick-out or the server's word. */
  login_ended: []
  online_pay_success: [order?: unknown]
  room_update: [room?: unknown]
  update: [change?: unknown]
}

export const events = emitter<AppEvents>()
