import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface ContentBlock {
  type_title?: string
  informationText?: string
  imagelist?: string[]
  video_list?: string[]
}

export const Media = { none: 0, pictures: 1, video: 2, audio: 3 } as const

/** Enough to name an article and to open it. */
export interface ArticleHead {
  id: Numeric
  /** 1 a post, told by `json`; otherwise an article, told by `title`, `content2` and `thumb1`. */
  new?: Numeric
  json?: ContentBlock[]
  /** The `Media` that the blocks carry. */
  json_type?: Numeric
  title?: string
  content2?: string
  thumb1?: string
}

export interface ArticleListItem extends ArticleHead {
  /** 0: by the platform itself. */
  member_id?: Numeric
  head_img?: string
  nickname?: string
  /** 1: the viewer follows the author. */
  follow?: Numeric
  /** 1: they follow each other. */
  is_attention?: Numeric
  /** Anything but 0 hides the card. */
  del?: Numeric
  isplay?: boolean
  views?: Numeric
  forward?: Numeric
  zan?: Numeric
  is_zan?: Numeric
  comment?: Numeric
  /** Of an entry in a vote; `paiming` is its rank in words. */
  votenum?: Numeric
  paiming?: string
  activity_id?: Numeric
  participant_id?: Numeric
}

/** Among the favourites a case has `id`, `adtime` and `thumb1` for `case_id`, `addtime` and `case_img`, and no counters. */
export interface CaseListItem {
  case_id?: Numeric
  addtime?: string
  case_img?: string[]
  id?: Numeric
  adtime?: string
  thumb1?: string | string[]
  /** `is_live` is the address of a badge. */
  member?: { head_img?: string; nickname?: string; grade?: Numeric; ajia?: string; is_live?: string }
  case_title?: string
  tagsarr?: { title: string }[]
  flips?: Numeric
  likes?: Numeric
  talks?: Numeric
  saves?: Numeric
}

/** A share is counted; a like and a favourite are switched. */
export const ArticleAction = { share: 2, like: 3, favourite: 4 } as const
export const actOnArticle = main<{ id: Numeric; mode: number }>('/Article/article_history_operation')

export const executeVote = main<{ activity_id?: Numeric; participant_id?: Numeric }>('/Vote/executeVote')

/** The case library; `type` is a category. */
export const caseLibrary = main<PageFields & { type?: Numeric }, { data: CaseListItem[]; count: Numeric }>(
  '/Case/getCaseListDataV1',
)

export interface SubCategory {
  id: Numeric
  title: string
  /** Carries the title in the picture. */
  img?: string
}

export interface ArticleCategory {
  id: Numeric
  title: string
  thumb?: string
  class?: SubCategory[]
}

export const articleCategories = main<
  Partial<PageFields & { keywords: string }>,
  { count: Numeric; data: ArticleCategory[]; list: ArticleCategory[] }
>('/Article/article_type')

export const categoryArticles = main<
  PageFields & { keywords: string; article_type?: Numeric; class_id?: Numeric },
  { data: { count: Numeric; data: ArticleListItem[] } }
>('/Article/article_list_new_new2')
