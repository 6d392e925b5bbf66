import type { Numeric } from '@/core/endpoints'
import type { ArticleHead } from '@/features/content/articles/api'

/** A row of a creator's own list or of the favourites: an article, a case, a service, a package or a course. */
export interface Work extends ArticleHead {
  /** 1 an article or post, 2 an old article, 3 a service, 4 a package, 5 a course */
  type_id?: Numeric
  /** 0: the creator's own; else the article that was forwarded. */
  forward_id?: Numeric
  created_time?: string
  /** The price of viewing, in points. */
  integral?: Numeric
  /** 2 published, 3 rejected for the reason in `remarks` */
  status?: Numeric
  remarks?: string
  views?: Numeric
  forward?: Numeric
  /** Fen, from `tipnum` people. */
  tip?: Numeric
  tipnum?: Numeric
  private?: Numeric
  order_num?: Numeric
  /** 1: a case or course shows its picture. */
  thumb_type?: Numeric
  case_id?: Numeric
  case_title?: string
  case_img?: string[]
  addtime?: string
  /** Fen. */
  price?: Numeric
  project_type?: Numeric
}

export interface VideoWork {
  id: Numeric
  title?: string
  thumb2?: string
  member_id?: Numeric
  member_head_img?: string
  member_nickname?: string
  zan?: Numeric
}
