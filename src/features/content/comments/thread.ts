import type { Numeric } from '@/core/endpoints'

export interface Author {
  head_img?: string
  nickname?: string
}

/** A comment or a reply: of an article with its author's fields in it, of a case with them under `member`. */
export interface Comment extends Author {
  member_id?: Numeric
  content?: string
  to_member_id?: Numeric
  to_member_name?: string
  /** The comment that the thread hangs on. */
  to_info?: { member_id?: Numeric }

  member?: Author
  talks_info?: string
  /** Ready to show. */
  addtime?: string
  replyNumber?: Numeric
}
