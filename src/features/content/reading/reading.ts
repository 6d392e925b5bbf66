import { computed, reactive, ref, watch } from 'vue'
import { quietly, SILENT } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { noticeLater } from '@/core/reports'
import { currentMember, signedIn } from '@/core/session'
import { ARTICLE_GONE, type ArticleDetail, articleInfo, countContact, runningVote } from '@/features/content/articles/api'
import { useOwnAttachments } from '@/features/content/attachments/own'
import { useArticleComments } from '@/features/content/comments/discussion'
import { followWords, switchFollow } from '@/features/kit/people/following'
import { openProfile } from '@/features/kit/routes/openProfile'
import { openChat } from '@/features/kit/sending/openChat'
import { toMember } from '@/features/kit/sending/targets'
import { type Off, same } from '@/platform/basics'
import { events } from '@/platform/events'
import { pages, usePage } from '@/platform/pages'

/** Posts are read as blocks, articles as rich text; each has its page. */
export type Body = 'blocks' | 'richText'

export const firstAuthorOf = ({ forward_id, forward_info }: ArticleDetail) =>
  Number(forward_id) && forward_info ? (forward_info.nickname ?? '') : undefined

export const openTopic = ({ article_type, type_title }: ArticleDetail) =>
  pages.open('/pages/home/miravelList', { type: article_type, title: type_title })

/** The pictures of this topic are made for passing on: a tap makes a poster of one. */
export const sharesPictures = (article: ArticleDetail) => same(article.article_type, 1)

function useTrialBanner() {
  const page = usePage()
  const shown = ref(false)
  let stop: Off | undefined
  function restart(seconds: number) {
    stop?.()
    shown.value = seconds > 0
    if (shown.value) stop = page.later(seconds * 1000, () => (shown.value = false))
  }
  return reactive({ shown, restart })
}

/** An article with its comments, as its page shows them. `earned` hears of the points for a comment. */
export function useReading(body: Body, earned: (points: number) => unknown) {
  const page = usePage()
  const id = page.query.ids ?? ''
  const editing = page.query.type === 'edit'
  const trial = useTrialBanner()
  const attachments = useOwnAttachments()
  const comments = useArticleComments(id, body === 'richText' ? earned : undefined)

  const article = useLoading(
    () => articleInfo({ id }),
    ({ response_data, sin }) => {
      // Whoever is refused the members' functions sees no banner that offers to try them.
      trial.restart(same(response_data?.isvip, 0) ? 0 : Number(sin))
      return response_data || undefined
    },
  )
  watch(
    () => body === 'blocks' && article.failure === ARTICLE_GONE,
    gone => gone && page.later(3000, page.close),
  )
  const vote = useLoading(
    () => runningVote({ article_id: id }),
    ({ is_live, data }) => (same(is_live, 1) ? data : undefined),
    { loggedOut: SILENT.loggedOut },
  )

  const isAuthor = computed(() => !!currentMember() && same(article.value?.member_id, currentMember()?.id))
  /** Whether the article is the reader's own: they see its figures, and can change its card and its postscript. */
  const isOwn = computed(() => isAuthor.value && (body === 'richText' || firstAuthorOf(article.value!) !== undefined))
  const attaching = computed(() => editing || isOwn.value)

  const refresh = () => Promise.all([article.again(), editing || comments.list.refresh()])
  page.onLoad(vote.again)
  keepCurrent(article.again)
  if (!editing) keepCurrent(comments.list.again)
  noticeLater()
  watch(
    () => article.value,
    () => attaching.value && currentMember() && attachments.load(),
  )
  watch(
    () => comments.list.page,
    (now, before) => before && now > before && article.again(),
  )

  page.onHide(() => {
    if (!article.value || !comments.list.page) return
    const [zan, is_zan] = [Number(article.value.zan) || 0, Number(same(article.value.is_zan, 1))]
    events.emit('article_update', { type: 'comment_num', article_id: id, num: comments.list.count, zan, is_zan })
  })

  function liked(is_zan: number) {
    Object.assign(article.value!, { is_zan, zan: (Number(article.value!.zan) || 0) + (is_zan ? 1 : -1) })
  }

  async function follow() {
    if (await switchFollow(article.value!.member_id ?? 0, true, { busy: '加载中', done: followWords(true) }))
      article.value!.is_attention = 1
  }

  function contact() {
    if (!signedIn()) return
    const { member_id = '' } = article.value!
    void quietly(countContact({ article_id: id }))
    if (isAuthor.value) openProfile(member_id)
    else openChat(toMember(member_id))
  }

  return { id, editing, article, comments, vote, trial, attachments, isAuthor, isOwn, attaching, refresh, liked, follow, contact }
}
