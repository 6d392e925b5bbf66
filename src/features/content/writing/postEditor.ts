import { reactive, ref } from 'vue'
import { listOf, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import { oneAtATime } from '@/core/taps'
import { isFull, newPostBlock, type PostBlock } from '@/features/content/articles/postBlocks'
import { CARD, POSTSCRIPT } from '@/features/content/attachments/kinds'
import { useOwnAttachments } from '@/features/content/attachments/own'
import { addArticleComment } from '@/features/content/comments/api'
import { ArticleStatus } from '@/features/content/forwarding/api'
import type PublishedNotice from '@/features/kit/notices/PublishedNotice.vue'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { savePost } from './api'
import { useTopics } from './articleEditor'
import { mayBecomeDraft } from './editing'

const TITLES = { post: '发布', edit: '编辑', comment: '评论' }
const modeOf = (istype?: string) => (same(istype, 3) ? 'comment' : same(istype, 2) ? 'edit' : 'post')

/** A post, or a comment on an article: text with pictures, and a post also with a video or a recording. */
export function usePostEditor(news: () => InstanceType<typeof PublishedNotice> | null) {
  const page = usePage<'/pages/min/yisuse/Twitter/Twitter'>()
  const { istype, art_id = 0, to_id = 0 } = page.query
  const mode = modeOf(istype)
  const isComment = mode === 'comment'

  const saved = mode === 'edit' ? listOf(page.handed<Partial<PostBlock>[]>('infos')).filter(Boolean) : []
  const blocks = ref((saved.length ? saved : [{ informationText: page.handedText('text') }]).map(newPostBlock))
  const topics = useTopics(mode === 'edit' && Number(page.query.article_type) ? page.query.article_type : undefined)
  const attachments = useOwnAttachments()
  if (!isComment) page.onShow(attachments.load)

  /** From the first save on, later ones change that post. */
  let id = mode === 'edit' ? art_id : 0
  let savedStatus: number | undefined
  const json = () => JSON.stringify(blocks.value.map(block => ({ ...block, isplay: false, isflag: isFull(block) })))

  function isComplete() {
    const first = blocks.value[0]!
    const [card, postscript] = [attachments.of[CARD].selected, attachments.of[POSTSCRIPT].selected]
    return passes(
      [first.informationText.trim() || first.imagelist.length, '请输入内容'],
      [isComment || first.type_title.trim(), '请输入标题'],
      [isComment || !topics.list.length || topics.chosen, '请选择标签'],
      [isComment || postscript?.title, '请添加个人介绍'],
      [isComment || card?.thumb, '请添加名片'],
    )
  }

  async function post(status: number) {
    const answer = await savePost({
      json: json(),
      id,
      article_type: topics.chosen ?? 0,
      postscript_id: attachments.of[POSTSCRIPT].selected?.id,
      card_id: attachments.of[CARD].selected?.id,
      status,
    })
    id = answer.id ?? id
    return answer
  }

  /** The comment has gone out, and its page leaves in a moment. */
  let commented = false
  const save = oneAtATime(async (status: number) => {
    if (commented) return
    const publishes = status === ArticleStatus.published
    if (publishes ? !isComplete() : !(await mayBecomeDraft(savedStatus))) return
    const request = isComment ? addArticleComment({ article_id: art_id, content: json(), is_none: 0, to_id }) : post(status)
    const answer = await withLoading(publishes ? '发布中' : '保存中', request)
    if (!succeeded(answer)) return
    savedStatus = status
    void toast(answer.msg)
    const hasNews = news()?.tell(answer)
    if (!isComment) return
    commented = true
    events.emit('article_update', { type: 'comment', article_id: art_id })
    page.later(hasNews ? 2000 : 1000, page.close)
  })

  return reactive({
    title: TITLES[mode],
    isComment,
    blocks,
    topics,
    attachments,
    publish: () => save(ArticleStatus.published),
    saveDraft: () => save(ArticleStatus.draft),
  })
}
