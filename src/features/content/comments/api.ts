import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { PointsAward } from '@/features/kit/notices/api'
import type { Comment } from './thread'

/** `istype` of the comment bar and the thread, and `type` of the thread's page: anything else is an article. */
export const CASE = 9

/** `id` is the article. `to_id` and `talks_id` name the comment or talk whose replies are wanted; 0 lists the comments. */
export interface ThreadFields {
  page: number
  num: number
  id?: Numeric
  to_id?: Numeric
  talks_id?: Numeric
  new_id?: 0
}

export const articleComments = main<ThreadFields, { response_data: { lists: Comment[]; count: Numeric } }>(
  '/Article/article_comment_list',
)
/** The talk that `new_id` names comes first. */
export const caseTalks = main<PageFields & { case_id: Numeric; new_id: Numeric }, { data: Comment[] }>('/Case/getTalksList')
export const talkReplies = main<ThreadFields, { data: Comment[] }>('/Case/getTalksInfo')

/** `content` is a list of blocks as JSON text; `is_none` 1 hides the author. `integral`: the points that it earned. */
export const addArticleComment = main<
  { article_id?: Numeric; content: string; is_none: 0 | 1; to_id?: Numeric; length?: number },
  { integral: Numeric; intdata: PointsAward }
>('/Article/article_comment_add', { once: 'untilHeard' })
export const addCaseTalk = main<{ case_id?: Numeric; talks_info: string; is_none: 0 | 1; talks_id?: Numeric }>(
  '/Case/caseTalksAdd',
  { once: 'untilHeard' },
)
export const deleteArticleComment = main<{ id?: Numeric }>('/Article/article_comment_del', { once: 'untilHeard' })

/** `type` 1 sets the mark, 2 takes it away. */
export const likeCase = main<{ case_id: Numeric; type: 1 | 2 }>('/Case/caseLikeAdd')
export const keepCase = main<{ case_id: Numeric; type: 1 | 2 }>('/Case/caseCollectAdd')
