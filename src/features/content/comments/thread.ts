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
  /** The author of the article or case, as told by the page that has opened the comment's thread. */
  author_id?: Numeric
  /** The author of the first comment of the thread, to which all its replies belong. */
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
