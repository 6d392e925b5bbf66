import { emitter } from './basics'
import type { ImMessage } from './im/types'

/** `comment` and `zhuan` count one more comment or forward; `comment_num` brings the figures of the article's page. */
export type ArticleUpdate = { article_id: number | string } & (
  | { type: 'comment' | 'zhuan' }
  | { type: 'comment_num'; num: number; zan: number; is_zan: number }
)

export const ROOM_ENDED = 369369

/** Exactly one of the two is there. */
export type ScanResult = [
  error?: { hsScanCode?: true; errMsg?: string } | null,
  scanned?: { hsScanCode?: true; result?: string; scanType?: string; charSet?: string; path?: string; errMsg?: string } | null,
]

/** What pages tell each other. Remove only your own handlers; `clear` is for the app object. */
interface AppEvents {
  article_update: [update: ArticleUpdate]
  /** The viewer has followed this member, or has stopped to. */
  follow_switched: [memberId: number | string]
  /** The viewer has blocked a member, or has lifted it: what lists show is no longer so. */
  block_switched: []
  /** The new member's registration has cut the price for the friend who invited them. */
  bargain_helped: []
  /** The viewer's vote for this entry was counted. */
  voted: [entryId: number | string]
  /** From the scanner page, under the name that its opener has chosen: an error, or a code. */
  [scan: `hs-scancode${string}`]: [outcome: ScanResult]
  /** By a logout, a kick-out, an expired token, the server's word or another sign-in; also in another tab. */
  login_ended: []
  /** What waits for a member goes: at once with `login_ended`, but after an expired login only when another one signs in. */
  member_left: []
  /** A purchase was refused: what is shown of the member's own records may be out of date. */
  own_records_stale: []
  /** Something begins to be heard in front, or a page that talks has opened. */
  sound_taken: []
  offline_pay_success: [paid: 1]
  online_pay_success: [order?: unknown]
  /** From a viewer who has left a live room: how many are online there, or `ROOM_ENDED`. */
  room_update: [room: { roomId: string; online_in: number | string }]
  update: [change?: unknown]
  /** A line that another page has sent into a chat; with `online_in` 369369 the open chat shows it. */
  updeta_datas: [sent: { message: ImMessage; online_in: number }]
}

export const events = emitter<AppEvents>()
