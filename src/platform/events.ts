import { emitter } from './basics'
import type { ImMessage } from './im/types'

/** `comment` and `zhuan` count one more comment or forward; `comment_num` brings the figures of the article's page. */
export type ArticleUpdate = { article_id: number | string } & (
  | { type: 'comment' | 'zhuan' }
  | { type: 'comment_num'; num: number; zan: number; is_zan: number }
)

/** What pages tell each other. Remove only your own handlers; `clear` is for the app object. */
interface AppEvents {
  article_update: [update: ArticleUpdate]
  /** The viewer has followed this member, or has stopped to. */
  follow_switched: [memberId: number | string]
  /** From the scanner page: an error, or the code's text. */
  'hs-scancode': [outcome: [error?: { errMsg?: string } | null, scanned?: { result?: string } | null]]
  /** By a logout, a kick-out, an expired token, the server's word or another sign-in; also in another tab. */
  login_ended: []
  offline_pay_success: [paid: 1]
  online_pay_success: [order?: unknown]
  room_update: [room?: unknown]
  update: [change?: unknown]
  /** A line that another page has sent into a chat; with `online_in` 369369 the open chat shows it. */
  updeta_datas: [sent: { message: ImMessage; online_in: number }]
}

export const events = emitter<AppEvents>()
