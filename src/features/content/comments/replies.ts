import { computed, reactive, ref } from 'vue'
import { succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Answer, Numeric, PageFields } from '@/core/endpoints'
import { usePaging } from '@/core/paging'
import { oneAtATime } from '@/core/taps'
import { addArticleComment, addCaseTalk, articleComments, talkReplies } from './api'
import { deleteComment, tellCommented } from './discussion'
import { asBlocks, type Comment } from './thread'

/** The replies under an article's comment or a case's talk, and the one that is being written. */
export function useReplies(opened: Comment, ofCase: boolean, earned: (points: Numeric) => void) {
  const { id, article_id, case_id, talks_id = 0 } = opened
  const text = ref('')
  const target = ref<Comment>()
  const placeholder = computed(() => target.value && `@${(ofCase ? target.value.member : target.value)?.nickname ?? ''}:`)

  function ask(paging: PageFields<'num'>): Promise<Answer<{ data: Comment[]; response_data: { lists: Comment[] } }>> {
    const fields = { ...paging, id: article_id, to_id: id, talks_id }
    return ofCase ? talkReplies(fields) : articleComments(fields)
  }
  const list = usePaging(ask, { num: 10 })

  const post = (said: string): Promise<Answer<{ integral: Numeric }>> =>
    ofCase
      ? addCaseTalk({ case_id, talks_info: said, is_none: 0, talks_id })
      : addArticleComment({ article_id, content: asBlocks(said), is_none: 0, to_id: target.value?.id ?? id, length: said.length })

  const send = oneAtATime(async (said: string) => {
    if (!passes([said, '评论内容不能为空'])) return
    const answer = await post(said)
    if (!succeeded(answer)) return
    tellCommented(answer, earned)
    text.value = ''
    target.value = undefined
    await list.refresh()
  })

  const remove = (row: Comment) => deleteComment(list, row)

  return reactive({ list, text, target, placeholder, send, remove })
}
