/** Articles and cases as the rows of their lists. */
import { formatTime } from '@/core/time'
import {
  type ArticleBlock,
  type ArticleListItem,
  BlockType,
  type CaseListItem,
  type ContentBlock,
} from '@/features/content/articles/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { timesKept } from '../account/favourites'
import { isFollowing } from '../account/follows'
import { memberById, type Member } from '../account/members'
import { counsellorById } from '../counselling/counsellors'
import { daysAgo, state } from '../state'
import { ARTICLE_CLASSES, type Article, type Case } from './articles'
import { commentsOn } from './comments'

/** "member:article", and since when; Unix seconds. */
export const likes = state(
  () =>
    new Map([
      ['201:1', daysAgo(0.1)],
      ['204:21', daysAgo(0.6)],
      ['202:19', daysAgo(0.9)],
      ['205:13', daysAgo(2.2)],
    ]),
)

/** An article or a post as the one block of a post. */
export const asPost = ({ title, paragraphs, pictures, video, audio }: Article): ContentBlock => ({
  type_title: title,
  informationText: paragraphs.join('\n'),
  imagelist: pictures,
  video_list: video ? [video] : [],
  audio_list: audio,
  thumb_type: pictures.length,
})

/** An article or a post as the article editor takes it. */
export const asArticle = ({ title, paragraphs, pictures, video }: Article): ArticleBlock[] => [
  { type: BlockType.title, title },
  ...pictures.map(content => ({ type: BlockType.picture, content })),
  ...paragraphs.map(content => ({ type: BlockType.text, content })),
  ...(video ? [{ type: BlockType.video, content: video }] : []),
]

export function contentOf(article: Article) {
  const { kind, title, paragraphs, picture, pictures, video, audio, written } = article
  return {
    new: kind === 'post' ? '1' : '2',
    json_type: [pictures[0], video, audio].findIndex(Boolean) + 1,
    json: written?.json.length ? written.json : kind === 'post' ? [asPost(article)] : asArticle(article),
    title,
    content2: paragraphs[0],
    thumb1: picture,
  }
}

export function articleRow(article: Article, viewer?: Member): ArticleListItem {
  const author = memberById(article.authorId)!
  const follows = isFollowing(viewer?.id, author.id)
  return {
    id: article.id,
    ...contentOf(article),
    member_id: author.id,
    head_img: author.head_img,
    nickname: author.nickname,
    follow: Number(follows),
    is_attention: Number(follows && isFollowing(author.id, viewer!.id)),
    del: 0,
    views: article.views,
    forward: article.forwards,
    comment: commentsOn(article.id).length,
    zan: article.likes,
    is_zan: Number(likes().has(`${viewer?.id}:${article.id}`)),
  }
}

export function caseRow(one: Case): CaseListItem {
  const { head_img, nickname } = memberById(one.authorId)!
  return {
    case_id: one.id,
    member: { head_img, nickname, grade: counsellorById(one.authorId)?.grade, ajia: '', is_live: '' },
    addtime: formatTime(one.published),
    case_title: one.title,
    tagsarr: ARTICLE_CLASSES.filter(({ id }) => one.tagIds.includes(id)),
    case_img: one.pictures,
    flips: one.views,
    likes: one.likes,
    talks: commentsOn(one.id).length,
    saves: timesKept({ kind: FavouriteKind.case, id: one.id }),
  }
}
