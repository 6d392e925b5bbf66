import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ContentBlock } from '@/features/content/articles/api'

/** What the member has said, and what others have done with the member's content. */
export const InteractionMode = { ownComments: 1, likes: 2, favourites: 3, forwards: 4, replies: 5 } as const

export interface Interaction {
  /** Of a comment, its id. */
  id?: Numeric
  /** 1 an article or post, 2 a video, 3 a course; anything else has no page. */
  type?: Numeric
  /** 0: the newer article page. */
  is_old?: Numeric
  article_id?: Numeric
  title?: string
  /** The other member; of the member's own comments, the author of what they are about. */
  member_id?: Numeric
  head_img?: string
  nickname?: string
  /** Who has answered the member, or commented; 0 for somebody who hides their name. */
  comment_member_id?: Numeric
  comment_head_img?: string
  comment_nickname?: string
  /** What has happened, in words. */
  type_txt?: string
  content?: string
  /** The member's comment that was answered; `to_id` is above 0 then. */
  to_id?: Numeric
  to_content?: string
  created_time?: string
}
/** `type` is an `InteractionMode`. The answer holds no total. */
export const interactions = main<{ page: number; type: Numeric }, { response_data: { lists: Interaction[] } }>(
  '/Article/my_dynamic_list',
)

/** Something that happened to one of the member's posts. */
export interface Dynamic {
  article_id?: Numeric
  /** The other member; 0 for none. */
  member_id?: Numeric
  head_img?: string
  nickname?: string
  /** 1 a reply, told by `content_json`; 2 a like */
  type_id?: Numeric
  content_json?: ContentBlock[]
  /** The post itself; `json_type` 1: it has pictures. */
  json?: ContentBlock[]
  json_type?: Numeric
  created_time?: string
}
/** By its `type`, the same list gives the books that the member has bought: rows without a post of their own. */
export const BOOKS_BOUGHT = 9
export const dynamics = main<PageFields & { keywords: ''; type?: typeof BOOKS_BOUGHT }, { data: Dynamic[]; count: Numeric }>(
  '/Article/my_dynamic',
)
