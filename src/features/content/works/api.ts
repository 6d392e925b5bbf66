import type { Numeric } from '@/core/endpoints'
import type { ArticleHead, Reach } from '@/features/content/articles/api'

/** A row of a creator's own list or of the favourites: an article, a case, a service, a package or a course. */
export interface Work extends ArticleHead, Reach {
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
  /** 1: a case or course shows its picture. */
  thumb_type?: Numeric
  case_id?: Numeric
  case_title?: string
  case_img?: string[]
  addtime?: string
  /** Fen. */
  price?: Numeric
  /** Of a service or a package: who it is with. */
  nickname?: string
  project_type?: Numeric
}

export interface ShortVideo {
  id: Numeric
  title?: string
  /** The video's file, and its poster. */
  thumb1?: string
  thumb2?: string
}

/** Asked without the common fields; the video is the one in `lists` of `response_data`. */
export const SHORT_VIDEO = '/Article/article_video_info'

export interface VideoWork {
  id: Numeric
  title?: string
  /** The video's file, where its own creator asks. */
  thumb1?: string
  thumb2?: string
  member_id?: Numeric
  member_head_img?: string
  member_nickname?: string
  zan?: Numeric
}

/** A video as its creator gets it, with all fields that the form needs to change it. */
export interface OwnVideo extends VideoWork {
  info?: string
  /** 2: about a course */
  z_type?: Numeric
  /** Why it was rejected. */
  remarks?: string
}
