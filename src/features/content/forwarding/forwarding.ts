import { computed, reactive } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { type ArticleContent, type ArticleDetail, articleInfo } from '@/features/content/articles/api'
import type { OwnAttachments } from '@/features/content/attachments/own'
import { useAttachmentPrompt } from '@/features/content/attachments/prompting'
import { Pressed } from '@/features/kit/notices/boxes'
import type IntegralBox from '@/features/kit/notices/IntegralBox.vue'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { addArticle, ArticleStatus, HeartConvert } from './api'

const MEMBERS_ONLY = { info_currency: '文章换名片是会员特权，开通会员可无限次更换' }

interface Setting {
  article(): ArticleDetail
  attachments: OwnAttachments
  /** The server turns the article into the editor's form first. */
  converts: boolean
  notices(): InstanceType<typeof IntegralBox> | null
  share(copy: ArticleContent): unknown
}

/** Without the server's record of what was just published, its poster shows what was sent. */
export async function recordOf(sent: ArticleContent) {
  const answer = await quietly(articleInfo({ id: sent.id }))
  return (answer && succeeded(answer) && answer.response_data) || sent
}

/** Republishing an article with the member's own card and postscript. The page binds `wording` and `pressed` to its notices. */
export function useForwarding({ article, attachments, converts, notices, share }: Setting) {
  const page = usePage()
  const prompt = useAttachmentPrompt(attachments, notices)
  const wording = computed(() => ({ ...MEMBERS_ONLY, ...prompt.wording }))
  /** A second tap shares this again, unless the card or the postscript is another by then. */
  let made: { copy: ArticleContent; attached: string } | undefined

  function mayForward() {
    if (!signedIn()) return false
    if (!same(article().isvip, 0)) return true
    prompt.missing = undefined
    notices()?.onShowBox('user_massage_currency')
    return false
  }

  const begin = () => mayForward() && pages.open(page.route, { ids: article().id, type: 'edit' })

  async function contentToCopy(): Promise<ArticleContent | undefined> {
    if (!converts) return article()
    const answer = await HeartConvert({ id: article().id })
    if (!succeeded(answer)) return
    if (!answer.data) void toast(UNREADABLE)
    return answer.data
  }

  async function makeCopy(attached: { card_id?: Numeric; postscript_id?: Numeric }) {
    const content = await contentToCopy()
    if (!content) return
    const { thumb_type, thumb1 = '', title, info, article_type, content2 } = content
    const answer = await addArticle({
      thumb_type,
      thumb1,
      title,
      info,
      article_type,
      content2,
      new: content.new,
      json: JSON.stringify(listOf(content.json)),
      forward_id: Number(content.forward_id) > 0 ? content.forward_id : content.id,
      status: ArticleStatus.published,
      ...attached,
    })
    return succeeded(answer) ? { ...content, id: answer.id ?? '' } : undefined
  }

  const publish = oneAtATime(async () => {
    if (!mayForward()) return
    const ids = await prompt.attached()
    if (!ids) return
    const attached = `${ids.card_id} ${ids.postscript_id}`
    if (made?.attached === attached) return share(made.copy)
    const copy = await withLoading('', makeCopy(ids))
    if (!copy) return
    void toast('转发成功', { icon: 'success' })
    const toastRead = new Promise<void>(done => page.later(800, done))
    made = { copy: await recordOf(copy), attached }
    await toastRead
    share(made.copy)
  })

  async function pressed(code: number) {
    notices()?.onHideBox('user_massage_currency')
    if (code === Pressed.ok) pages.open('/pages/home/miravelMember/miravelMember')
    else if (prompt.pressed(code)) await publish()
  }

  return reactive({ wording, begin, publish, pressed })
}
