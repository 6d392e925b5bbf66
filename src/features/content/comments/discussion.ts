/** The comments under an article, and the talks under a case. */
import { reactive, ref } from 'vue'
import { succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Answer, Numeric } from '@/core/endpoints'
import { type Paging, usePaging } from '@/core/paging'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { agrees, toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { addArticleComment, addCaseTalk, articleComments, CASE, caseTalks, deleteArticleComment } from './api'
import { asBlocks, type Author, type Comment } from './thread'

export const confirmsDeletion = async () => await agrees({ title: '提示', text: '是否删除该评论？' })

/** Tells that a comment was sent: at the bottom where news of points takes the middle of the screen. */
export function tellCommented({ integral }: { integral?: Numeric }, earned?: (points: number) => unknown) {
  const showsPoints = earned && Number(integral) > 0
  if (showsPoints) earned(Number(integral))
  void toast('评论成功', { at: showsPoints ? 'bottom' : 'center' })
}

export async function deleteComment(list: Paging<Comment>, row: Comment) {
  if (!succeeded(await deleteArticleComment({ id: row.id }))) return
  list.drop(row)
  list.count--
  void toast('删除成功')
}

/** A row that was just sent has no id yet, and so no thread. */
export function openThread(row: Comment, ofCase: boolean, author_id?: Numeric) {
  if (!(ofCase ? row.talks_id : row.id)) return void toast('暂不能评论')
  pages.open('/pages/home/course/moreComment', ofCase ? { type: CASE } : {}, { note: { data: { ...row, author_id } } })
}

interface Writing {
  post(said: string): Promise<Answer<{ integral: Numeric }>>
  /** The row that stands for a new comment until the list is loaded again. */
  rowOf(said: string, me: Author): Comment
  earned?(points: number): unknown
}

function useDiscussion(list: Paging<Comment>, { post, rowOf, earned }: Writing) {
  const text = ref('')

  const send = oneAtATime(async (said: string) => {
    if (!passes([said.trim(), '评论内容不能为空'])) return
    const answer = await post(said)
    if (!succeeded(answer)) return
    tellCommented(answer, earned)
    text.value = ''
    const { id, nickname, head_img } = currentMember() ?? {}
    list.add({ ...rowOf(said, { nickname, head_img }), member_id: id })
    list.count++
  })

  return reactive({ list, text, send })
}

/** With `earned`, a comment's length is sent along: points are given by it. */
export const useArticleComments = (id: Numeric, earned?: Writing['earned']) =>
  useDiscussion(
    usePaging(paging => articleComments({ ...paging, id, new_id: 0, to_id: 0 }), { num: 10 }),
    {
      post: said => addArticleComment({ article_id: id, content: asBlocks(said), is_none: 0, length: earned && said.length }),
      rowOf: (content, me) => ({ ...me, content }),
      earned,
    },
  )

export const useCaseTalks = (case_id: Numeric, new_id: Numeric) =>
  useDiscussion(
    usePaging(page => caseTalks({ ...page, case_id, new_id })),
    {
      post: talks_info => addCaseTalk({ case_id, talks_info, is_none: 0 }),
      rowOf: (talks_info, member) => ({ member, talks_info, addtime: '刚刚' }),
    },
  )
