import { reactive, ref } from 'vue'
import { succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { addCourseComment, type Remark } from './api'

/** A comment that is being written; `target` is what it answers. */
export function useCommentDraft(project_id: Numeric | undefined, sent: () => unknown) {
  const text = ref('')
  const target = ref<Remark>()

  const send = oneAtATime(async () => {
    const answersOwn = target.value && same(target.value.member_id, currentMember()?.id)
    if (!passes([!answersOwn, '禁止自我评论'], [text.value, '评论内容不能为空'])) return
    if (!succeeded(await addCourseComment({ project_id, content: text.value, comment_pid: target.value?.id ?? 0 }))) return
    void toast('评论成功')
    text.value = ''
    target.value = undefined
    await sent()
  })

  return reactive({ text, target, send })
}
