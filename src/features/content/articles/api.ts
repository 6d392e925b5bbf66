import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface ContentBlock {
  type_title?: string
  informationText?: string
  imagelist?: string[]
  video_list?: string[]
  /** One address. */
  audio_list?: string
  /** The pictures' layout: 1 one to a row, 2 squares, 3 a tall one beside two, from 4 a flat grid. */
  thumb_type?: Numeric
}

/** The kinds of `ArticleBlock`. */
export const BlockType = { title: 0, text: 1, picture: 2, video: 3, link: 5 } as const

/** What an article is written in; a post has `ContentBlock`s. */
export interface ArticleBlock {
  type: Numeric
  /** Of a title. */
  title?: string
  /** A text, the address of a picture or a video, or a link's text. */
  content?: string
  /** A link's address. */
  link?: string
}

export const Media = { none: 0, pictures: 1, video: 2, audio: 3 } as const

/** Enough to name an article and to open it. */
export interface ArticleHead {
  id: Numeric
  /** 1 a post, told by `json`; otherwise an article, told by `title`, `content2` and `thumb1`. */
  new?: Numeric
  json?: (ContentBlock & Partial<ArticleBlock>)[]
  /** The `Media` that the blocks carry. */
  json_type?: Numeric
  title?: string
  content2?: string
  thumb1?: string
}

/** The content of an article, as an editor writes it and a forwarded copy repeats it. */
export interface ArticleContent extends ArticleHead {
  /** The body as markup. */
  info?: string
  /** 1: the body has a picture. */
  thumb_type?: Numeric
  /** The topic. */
  article_type?: Numeric
  class_id?: Numeric
  /** Of a forwarded copy, the article that it goes back to; otherwise 0. */
  forward_id?: Numeric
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

/** What articles have brought their author. `tip` is in fen, from `tipnum` people. */
export type Reach = Partial<Record<'views' | 'forward' | 'tip' | 'tipnum' | 'private' | 'order_num', Numeric>>

/** The lists behind the figures of `Reach`. */
export const Brought = { tips: 1, contacts: 2, orders: 3 } as const

export interface ArticleDetail extends ArticleContent, Reach {
  member_id?: Numeric
  /** `is_live` is the address of a badge. */
  member?: { member_id?: Numeric; head_img?: string; nickname?: string; is_live?: string; verify_types?: Numeric[] }
  type_title?: string
  forward_info?: { nickname?: string; json?: ContentBlock[] }
  postscript?: { id?: Numeric; title?: string; content?: string }
  card?: { id?: Numeric; title?: string; name?: string; mobile?: string; thumb?: string; ewm?: string }
  zan?: Numeric
  is_zan?: Numeric
  collection?: Numeric
  is_collection?: Numeric
  created_time?: string
  update_time?: string
  /** 1: the viewer follows the author. */
  is_attention?: Numeric
  /** 0: the viewer is no Miravel member. */
  isvip?: Numeric
}

/** `sin`: for how many seconds the banner of the free trial shows. */
export const articleInfo = main<{ id: Numeric }, { response_data: ArticleDetail; sin: Numeric }>('/Article/article_info')

export const ARTICLE_GONE = '该文章已删除或下架！'

/** A share is counted; a like and a favourite are switched. */
export const ArticleAction = { share: 2, like: 3, favourite: 4 } as const
export const actOnArticle = main<{ id: Numeric; mode: number }>('/Article/article_history_operation', { once: 'untilHeard' })

/** Counts a chat that was begun from an article. */
export const countContact = main<{ article_id: Numeric }>('/Article/privateNum')

export interface Vote {
  activity_id?: Numeric
  participant_id?: Numeric
}
/** `is_live` 1: the article takes part in a vote that is running. */
export const runningVote = main<{ article_id: Numeric }, { is_live: Numeric; data: Vote }>('/Vote/getNewActivity')
/** A member has one vote a day for each entry: a repeat that was refused would pass for a failure. */
export const executeVote = main<Vote>('/Vote/executeVote', { once: 'untilHeard' })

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

/** A row of the mixed feed. Its other fields depend on its `type`, which whoever shows the feed tells apart. */
export interface MixedRow {
  type: Numeric
}

/**
 * The mixed feed in pages; or, with `tuijian`, a few articles: 1 the popular ones, 2 those for relaxing.
 * With `aaa` 1, `data` is the rows themselves.
 */
export const articleFeed = main<
  Partial<PageFields> & { keywords?: string; adverts?: ''; tuijian?: 1 | 2; aaa?: 1 },
  { data: { data: MixedRow[]; count: Numeric } | (MixedRow[] & { data?: undefined; count?: undefined }) }
>('/Article/article_list_new_new')
