import { computed, reactive, ref } from 'vue'
import { listOf, SILENT, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { type ArticleBlock, articleCategories, type ArticleHead, BlockType } from '@/features/content/articles/api'
import type { ArticleForm } from '@/features/content/articles/articleForm'
import { type AttachmentType, CARD, POSTSCRIPT } from '@/features/content/attachments/kinds'
import { useOwnAttachments } from '@/features/content/attachments/own'
import { useAttachmentPrompt } from '@/features/content/attachments/prompting'
import { addArticle, ArticleStatus } from '@/features/content/forwarding/api'
import { recordOf } from '@/features/content/forwarding/forwarding'
import type IntegralBox from '@/features/kit/notices/IntegralBox.vue'
import type PublishedNotice from '@/features/kit/notices/PublishedNotice.vue'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { readJson } from '@/platform/routes'
import { settings } from '@/platform/settings'
import type { OwnArticle } from './api'
import { changes, mayBecomeDraft } from './editing'

/** The topic whose sub-topics an author chooses from, and its place in the list of topics. */
const DIVIDED = { id: 5, place: 4 }

const newArticle = (): ArticleBlock[] => [
  { type: BlockType.title, title: '' },
  { type: BlockType.picture, content: settings.articleCover },
]

/** Blocks come as a list, or as its text. */
function blocksIn(json: unknown) {
  const list = listOf((typeof json === 'string' ? readJson(json) : json) as ArticleBlock[]).filter(Boolean)
  return list.length ? list : newArticle()
}

export function useTopics(chosen?: Numeric) {
  const page = usePage()
  const list = useLoading(
    () => articleCategories({}),
    answer => listOf(answer.list),
    SILENT,
  )
  page.onShow(() => list.value ?? list.again())
  return reactive({ list: computed(() => list.value ?? []), chosen })
}

interface Setting {
  notices(): InstanceType<typeof IntegralBox> | null
  news(): InstanceType<typeof PublishedNotice> | null
  /** What was published, for its poster; the article's page follows. */
  share(article: ArticleHead): unknown
}

/** An article, or without `istype` 2 a shorter note, from its blocks to the poster. */
export function useArticleEditor({ notices, news, share }: Setting) {
  const page = usePage()
  const isArticle = same(page.query.istype, 2)
  const given: Partial<OwnArticle> = page.handed<OwnArticle>('infos') ?? {
    id: page.handedText('id'),
    article_type: page.handedText('article_type'),
    class_id: page.handedText('selected22'),
    json: page.handed('json'),
  }
  const blocks = ref(blocksIn(given.json))
  const topics = useTopics(given.article_type)
  const subTopics = reactive({
    list: computed(() => (same(topics.chosen, DIVIDED.id) ? listOf(topics.list[DIVIDED.place]?.class) : [])),
    chosen: Number(given.class_id) ? given.class_id : undefined,
  })

  const attachments = useOwnAttachments()
  page.onShow(attachments.load)
  for (const [type, id] of [
    [POSTSCRIPT, given.postscript_id],
    [CARD, given.card_id],
  ] satisfies [AttachmentType, Numeric?][])
    if (id) attachments.pick({ id, title: '' }, type)
  const prompt = useAttachmentPrompt(attachments, notices)

  /** From the first save on, later ones change that record. */
  let { id, status: savedStatus } = given
  let published: ArticleHead | undefined

  async function send(form: ArticleForm, status: number, attached: { card_id?: Numeric; postscript_id?: Numeric }) {
    const record = {
      ...form,
      thumb1: form.image,
      info: form.content,
      thumb_type: Number(blocks.value.some(block => same(block.type, BlockType.picture))),
      id,
      article_type: topics.chosen,
      class_id: subTopics.list.length ? subTopics.chosen : undefined,
      status,
      ...attached,
    }
    const answer = await withLoading('正在加载', addArticle(record))
    if (!succeeded(answer)) return
    id = answer.id ?? id
    savedStatus = status
    changes.emit('saved', { ...record, id })
    // After a publication the middle is left to news of points.
    void toast(answer.msg, { at: status === ArticleStatus.published ? 'bottom' : 'center' })
    return answer
  }
  changes.on('saved', record => {
    if (page.isOnTop() || !same(record.id, id)) return
    savedStatus = record.status
    blocks.value = blocksIn(record.json)
    topics.chosen = record.article_type
    subTopics.chosen = record.class_id
  })

  changes.on('deleted', deleted => {
    if (same(deleted, id)) id = savedStatus = undefined
  })

  const ids = () => ({ card_id: attachments.of[CARD].selected?.id, postscript_id: attachments.of[POSTSCRIPT].selected?.id })

  /** Only one of the two buttons works at a time: a second save needs the id that the first one gets. */
  const act = oneAtATime((run: () => Promise<unknown>) => run())
  const save = (form: ArticleForm) =>
    act(async () => {
      if (published) return share(published)
      return signedIn() && (await mayBecomeDraft(savedStatus)) && send(form, ArticleStatus.draft, ids())
    })

  let tried: ArticleForm
  const publish = (form: ArticleForm) =>
    act(async () => {
      tried = form
      if (published) return share(published)
      const holds = passes(
        [form.title.trim(), '请填写标题'],
        [form.content2.trim(), '请填写内容'],
        [!isArticle || !topics.list.length || topics.chosen, '请选择标签'],
        [!subTopics.list.length || subTopics.chosen, '请选择分类'],
      )
      const attached = holds && signedIn() && (await prompt.attached())
      const answer = attached && (await send(form, ArticleStatus.published, attached))
      if (!answer) return
      const record = recordOf({ id: id ?? '', title: form.title, content2: form.content2, thumb1: form.image })
      const read = news()?.tell(answer) ? (isArticle ? 1800 : 2000) : 1000
      published = await record
      page.later(read, () => page.whenOnTop(() => share(published!)))
    })

  return reactive({
    isArticle,
    blocks,
    topics,
    subTopics,
    attachments,
    wording: computed(() => prompt.wording),
    save,
    publish,
    pressed: (code: number) => prompt.pressed(code) && publish(tried),
  })
}
