import { computed, reactive, ref } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { NO_CONNECTION } from '@/core/loading'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { type ArticleContent, type ArticleDetail, articleInfo } from '@/features/content/articles/api'
import { type AttachmentType, CARD, manageAttachments, POSTSCRIPT } from '@/features/content/attachments/kinds'
import type { OwnAttachments } from '@/features/content/attachments/own'
import { Pressed } from '@/features/kit/notices/boxes'
import type IntegralBox from '@/features/kit/notices/IntegralBox.vue'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { addArticle, ArticleStatus, HeartConvert } from './api'

const MEMBERS_ONLY = { info_currency: '文章换名片是会员特权，开通会员可无限次更换' }
const MISSING = {
  [CARD]: {
    oNtest: '创建名片',
    oKtest: '直接发布',
    info_currency: '一张小小的名片，可以开启您的专业形象，能让您的每次分享都成为连接潜在客户的桥梁。',
  },
  [POSTSCRIPT]: {
    oNtest: '添加介绍',
    oKtest: '直接发布',
    info_currency: '为这篇文章附上个人介绍，可以让读者在阅读前了解您的背景，建立初步信任，提升内容说服力。',
  },
}

interface Setting {
  article(): ArticleDetail
  attachments: OwnAttachments
  /** The server turns the article into the editor's form first. */
  converts: boolean
  notices(): InstanceType<typeof IntegralBox> | null
  share(copy: ArticleContent): unknown
}

/** Republishing an article with the member's own card and postscript. The page binds `wording` and `pressed` to its notices. */
export function useForwarding({ article, attachments, converts, notices, share }: Setting) {
  const page = usePage()
  const missing = ref<AttachmentType>()
  const wording = computed(() => (missing.value ? MISSING[missing.value] : MEMBERS_ONLY))
  let asksFirst = true
  /** A second tap shares this again, unless the card or the postscript is another by then. */
  let made: { copy: ArticleContent; attached: string } | undefined

  function mayForward() {
    if (!signedIn()) return false
    if (!same(article().isvip, 0)) return true
    missing.value = undefined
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

  /** Without the server's record of the copy, the poster shows what was sent. */
  async function recordOf(copy: ArticleContent) {
    const answer = await quietly(articleInfo({ id: copy.id }))
    return (answer && succeeded(answer) && answer.response_data) || copy
  }

  const publish = oneAtATime(async () => {
    if (!mayForward()) return
    if (!attachments.areKnown()) await withLoading('加载中', attachments.load())
    if (!attachments.areKnown()) return toast(NO_CONNECTION)

    const [card, postscript] = [attachments.of[CARD].selected, attachments.of[POSTSCRIPT].selected]
    const lacking = !card?.thumb?.trim() ? CARD : !postscript?.title?.trim() ? POSTSCRIPT : undefined
    if (asksFirst && lacking) {
      missing.value = lacking
      return notices()?.onShowBox('user_massage_tong')
    }

    const attached = `${card?.id} ${postscript?.id}`
    if (made?.attached === attached) return share(made.copy)
    const copy = await withLoading('', makeCopy({ card_id: card?.id, postscript_id: postscript?.id }))
    if (!copy) return
    void toast('转发成功', { icon: 'success' })
    const toastRead = new Promise<void>(done => page.later(800, done))
    made = { copy: await recordOf(copy), attached }
    await toastRead
    share(made.copy)
  })

  async function pressed(code: number) {
    notices()?.onHideBox(missing.value ? 'user_massage_tong' : 'user_massage_currency')
    if (code === Pressed.ok) pages.open('/pages/home/miravelMember/miravelMember')
    if (code === Pressed.no && missing.value) manageAttachments(missing.value)
    if (code !== Pressed.yes) return
    asksFirst = false
    await publish()
  }

  return reactive({ wording, begin, publish, pressed })
}
