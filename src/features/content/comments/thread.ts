import type { Numeric } from '@/core/endpoints'
import { newPostBlock } from '@/features/content/articles/postBlocks'

export interface Author {
  head_img?: string
  nickname?: string
}

/** A comment or a reply: of an article with its author's fields in it, of a case with them under `member`. */
export interface Comment extends Author {
  id?: Numeric
  article_id?: Numeric
  member_id?: Numeric
  created_time?: Numeric
  /** The number of its replies. */
  comment?: Numeric
  content?: string
  /** The pictures that it came with. */
  imagelist?: string[]
  to_member_id?: Numeric
  to_member_name?: string
  /** Whose text it stands under, as the page knows that has opened its thread. */
  author_id?: Numeric
  /** The comment that the thread hangs on. */
  to_info?: { member_id?: Numeric; nickname?: string }

  talks_id?: Numeric
  case_id?: Numeric
  member?: Author
  talks_info?: string
  /** Ready to show. */
  addtime?: string
  replyNumber?: Numeric
  /** The number of its replies, as the case's own list gives it. */
  countta?: Numeric
}

/** A comment on an article travels as a list of one block. */
export const asBlocks = (informationText: string) => JSON.stringify([newPostBlock({ informationText })])
